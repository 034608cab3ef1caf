#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Company.h"
#include "Rules/Social.h"
#include "Utils/TavroTime.h"
#include "Utils/Text.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

Hero &FindOther(Context &context, const std::string &id)
{
	Hero *other = context.Ledger.FindHero(id);
	if(!other)
		throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
	if(other == context.Hero)
		throw Refusal{ResponseInfo::ER_FRIEND_SAME_USER};
	return *other;
}

FriendInfo Describe(const Hero &hero, const DBSchema::DBFriend *record = nullptr)
{
	FriendInfo info;
	*info.MutableCharacter() = hero.State.Character();
	if(record)
		*info.MutableFriend() = *record;
	info.SetMaxChapterUid(hero.State.Adventure().MaxChapterUid());
	info.SetMaxDungeonUid(hero.State.Adventure().MaxDungeonUid());
	info.SetMaxStageUid(hero.State.Adventure().MaxStageUid());
	return info;
}

DBSchema::DBFriend *FindFriend(Hero &hero, const std::string &id)
{
	for(DBSchema::DBFriend &record : *hero.State.MutableFriends())
		if(record.FriendCharacterId() == id)
			return &record;
	return nullptr;
}

bool AreFriends(Hero &hero, const Hero &other)
{
	const DBSchema::DBFriend *record = FindFriend(hero, other.Id());
	return record && IsFriend(*record);
}

/// Gives presents to all friends, and accepts theirs.
void ExchangePresents(Context &context)
{
	uint32_t taken = 0, count = 0;
	for(DBSchema::DBFriend &record : *context.State().MutableFriends()) {
		Hero *other = IsFriend(record) ? context.Ledger.FindHero(record.FriendCharacterId()) : nullptr;
		DBSchema::DBFriend *theirs = other ? FindFriend(*other, context.Hero->Id()) : nullptr;
		if(!theirs)
			continue;
		BeginPresentDay(record);
		BeginPresentDay(*theirs);
		taken += HasPresent(record);
		count += record.ReceivePresent();
		record.SetReceiveAcceptPresent(record.ReceivePresent());
		record.SetGivePresent(true);
		theirs->SetReceivePresent(true);
	}
	context.Character().SetPresentReceiveCount(count);
	if(taken)
		context.Server.Gifts.AddItem(*context.Hero, UidOf("item.scroll.normal"), taken);
}

void RemoveFriend(Hero &hero, const std::string &id)
{
	RemoveIf(*hero.State.MutableFriends(), [&](const DBSchema::DBFriend &record) { return record.FriendCharacterId() == id; });
}

/// Ends a friendship or a request on both sides. The other character may have been deleted since the player saw it.
void Part(Context &context, const std::string &id)
{
	if(Hero *other = context.Ledger.FindHero(id))
		RemoveFriend(*other, context.Hero->Id());
	RemoveFriend(*context.Hero, id);
}

void List(Context &context, google::protobuf::RepeatedPtrField<FriendInfo> &list, const std::string &state)
{
	RemoveIf(*context.State().MutableFriends(), [&](const DBSchema::DBFriend &record) {
		if(record.State() != state)
			return false;
		FriendInfo &info = *list.Add();
		const Hero *other = context.Ledger.FindHero(record.FriendCharacterId());
		if(other) {
			info = Describe(*other, &record);
			return false;
		}
		// The character is deleted. The client keeps friends until it is told otherwise.
		info.MutableCharacter()->SetDbid(record.FriendCharacterId());
		*info.MutableFriend() = record;
		info.MutableFriend()->SetProc("delete");
		return true;
	});
}

} // namespace

DBSchema::DBFriend &SetFriend(Ledger &ledger, Hero &hero, const Hero &other, const std::string &state)
{
	DBSchema::DBFriend *record = FindFriend(hero, other.Id());
	if(!record) {
		record = hero.State.AddFriends();
		record->SetProc("load");
		record->SetDbid(ledger.NewId("F"));
		record->SetCharacterId(hero.Id());
		record->SetFriendCharacterId(other.Id());
	}
	record->SetState(state);
	return *record;
}

void BeginPresentDay(DBSchema::DBFriend &record)
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(int64_t(now) < record.PresentResetTimestamp())
		return;
	record.SetGivePresent(false);
	record.SetReceivePresent(false);
	record.SetReceiveAcceptPresent(false);
	record.SetPresentResetTimestamp(int64_t(now / Day * Day + Day));
}

const DBSchema::DBNote &SendNote(Ledger &ledger, Hero &sender, Hero &receiver, const std::string &message)
{
	const DBSchema::DBCharacter &from = sender.State.Character(), &to = receiver.State.Character();
	DBSchema::DBNote note;
	note.SetProc("add");
	note.SetDbid(ledger.NewId("O"));
	note.SetSenderCharacterId(from.Dbid());
	note.SetSenderNickname(from.Nickname());
	note.SetSenderUid(from.Uid());
	note.SetSenderGrade(from.Grade());
	note.SetSenderLevel(from.Level());
	note.SetReceiverCharacterId(to.Dbid());
	note.SetReceiverNickname(to.Nickname());
	note.SetReceiverUid(to.Uid());
	note.SetReceiverGrade(to.Grade());
	note.SetReceiverLevel(to.Level());
	note.SetSendTimestamp(TavroTime::UtcNowULong());
	note.SetMessage(message);
	note.SetCharacterId(to.Dbid());
	*receiver.Mail.AddNotes() = note;
	note.SetCharacterId(from.Dbid());
	note.SetRead(true);
	return *sender.Mail.AddNotes() = note;
}

DBSchema::DBMail &Post(Ledger &ledger, Hero &hero, std::string_view letter, int number)
{
	const auto find = [letter](std::string_view language) {
		return GameDataManager::GetData<GameData::MailMessageInfoSpec>(UidOf("mail.", letter, ".", language));
	};
	DBSchema::DBMail &mail = *hero.Mail.AddMails();
	mail.SetProc("load");
	mail.SetDbid(ledger.NewId("M"));
	mail.SetCharacterId(hero.Id());
	mail.SetReceiveTimestamp(TavroTime::UtcNowULong());
	mail.SetDeleteTimestamp(mail.ReceiveTimestamp() + 30 * Day);
	const auto *own = find(ledger.LanguageOf(hero));
	if(const auto *text = own ? own : find("en")) {
		mail.SetSender(text->Sender());
		mail.SetTitle(text->Title());
		mail.SetMessage(TavroString::Format(text->Message(), number));
	}
	return mail;
}

void AddSocialRequests(GameServer &server)
{
	server.On<ReqFriendList>([](Context &context, const auto &, ResFriendList &answer) {
		List(context, *answer.MutableFriendList(), "friend");
		List(context, *answer.MutableFriendRequestList(), "requested");
	});
	const auto search = [](Context &context, auto &answer, const auto &isWanted) {
		for(const auto &[id, other] : context.Ledger.Heroes)
			if(&other != context.Hero && isWanted(other) && !FindFriend(*context.Hero, id))
				*answer.AddFriendList() = Describe(other);
	};
	server.On<ReqFriendSearch>([=](Context &context, const ReqFriendSearch &request, ResFriendSearch &answer) {
		search(context, answer, [&](const Hero &other) {
			const std::string &name = other.State.Character().Nickname(), &query = request.Query();
			const auto isAlike = [](char a, char b) { return ToLower(a) == ToLower(b); };
			return std::search(name.begin(), name.end(), query.begin(), query.end(), isAlike) != name.end();
		});
	});
	server.On<ReqFriendSuggest>([=](Context &context, const auto &, ResFriendSuggest &answer) {
		// Nobody befriends his own heroes.
		search(context, answer,
		       [&](const Hero &other) { return other.State.Character().UserId() != context.Character().UserId(); });
	});
	server.On<ReqFriendRequest>([](Context &context, const ReqFriendRequest &request, ResFriendRequest &answer) {
		Hero &other = FindOther(context, request.RequestCharacterId());
		const DBSchema::DBFriend *record = FindFriend(*context.Hero, other.Id());
		if(record && !IsRequest(*record))
			throw Refusal{IsFriend(*record) ? ResponseInfo::ER_FRIEND_ALREADY_FRIEND : ResponseInfo::ER_FRIEND_ALREADY_REQUEST};
		// The other has asked already. Asking back accepts his request.
		const bool isAccepted = record;
		*answer.MutableFriend() = SetFriend(context.Ledger, *context.Hero, other, isAccepted ? "friend" : "request");
		SetFriend(context.Ledger, other, *context.Hero, isAccepted ? "friend" : "requested");
	});
	server.On<ReqFriendAccept>([](Context &context, const ReqFriendAccept &request, ResFriendAccept &answer) {
		for(const std::string &id : request.AcceptCharacterIds()) {
			if(!context.Ledger.FindHero(id)) {
				Part(context, id);
				continue;
			}
			Hero &other = FindOther(context, id);
			SetFriend(context.Ledger, *context.Hero, other, "friend");
			SetFriend(context.Ledger, other, *context.Hero, "friend");
		}
		List(context, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendDeny>([](Context &context, const ReqFriendDeny &request, ResFriendDeny &answer) {
		for(const std::string &id : request.DenyCharacterIds())
			Part(context, id);
		List(context, *answer.MutableFriendList(), "friend");
		// Others may have ended their friendship meanwhile.
		TellAll(*answer.MutableFriends(), context.State().Friends(), context.Hero->Told.Friends());
	});
	server.On<ReqFriendDelete>([](Context &context, const ReqFriendDelete &request, ResFriendDelete &answer) {
		Part(context, request.DeleteCharacterId());
		List(context, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendPresent>([](Context &context, const auto &, auto &) { ExchangePresents(context); });
	server.On<ReqFriendReport>([](Context &context, const ReqFriendReport &request, ResFriendReport &answer) {
		answer.SetReportCharacterId(FindOther(context, request.ReportCharacterId()).Id());
	});
	server.On<ReqFriendBlock>([](Context &context, const ReqFriendBlock &request, auto &) {
		const Hero &other = FindOther(context, request.BlockCharacterId());
		for(const DBSchema::DBBlock &block : context.State().Blocks())
			if(block.BlockCharacterId() == other.Id())
				return;
		DBSchema::DBBlock &block = *context.State().AddBlocks();
		block.SetProc("load");
		block.SetDbid(context.Ledger.NewId("K"));
		block.SetCharacterId(context.Hero->Id());
		block.SetBlockCharacterId(other.Id());
		block.SetBlockCharacterNickname(other.State.Character().Nickname());
		block.SetBlockCharacterUid(other.State.Character().Uid());
	});
	server.On<ReqFriendUnblock>([](Context &context, const ReqFriendUnblock &request, auto &) {
		RemoveIf(*context.State().MutableBlocks(),
		         [&](const DBSchema::DBBlock &block) { return block.BlockCharacterId() == request.UnblockCharacterId(); });
	});
	server.On<ReqFriendBlockList>(
	    [](Context &context, const auto &, ResFriendBlockList &answer) { *answer.MutableBlocks() = context.State().Blocks(); });

	const auto dropExpiredMail = [](Hero &hero) {
		RemoveIf(*hero.Mail.MutableMails(), [](const DBSchema::DBMail &mail) {
			return !mail.IsProductMail() && mail.DeleteTimestamp() && mail.DeleteTimestamp() <= TavroTime::UtcNowULong();
		});
	};
	server.On<ReqMailList>([=](Context &context, const auto &, ResMailList &answer) {
		PostDailyRewards(context);
		dropExpiredMail(*context.Hero);
		answer = context.Hero->Mail;
		// The client shows the letters in this order: the newest first.
		std::ranges::stable_sort(*answer.MutableMails(), std::greater(), &DBSchema::DBMail::ReceiveTimestamp);
	});
	server.On<ReqMailCheck>([=](Context &context, const auto &, ResMailCheck &answer) {
		dropExpiredMail(*context.Hero);
		const auto count = [](const auto &letters) {
			return uint32_t(std::count_if(letters.begin(), letters.end(), [](const auto &letter) { return !letter.Read(); }));
		};
		answer.SetNewMailCount(count(context.Hero->Mail.Mails()));
		answer.SetNewNoteCount(count(context.Hero->Mail.Notes()));
	});
	server.On<ReqMailRead>([](Context &context, const ReqMailRead &request, ResMailRead &answer) {
		DBSchema::DBMail &mail = Find(*context.Hero->Mail.MutableMails(), request.MailId());
		mail.SetRead(true);
		// A mail without items counts as already claimed.
		mail.SetReward(mail.Reward() || mail.RewardItems().empty());
		*answer.MutableMail() = mail;
	});
	server.On<ReqMailReward>([](Context &context, const ReqMailReward &request, ResMailReward &answer) {
		for(DBSchema::DBMail &mail : *context.Hero->Mail.MutableMails()) {
			if(mail.Reward() || mail.RewardItems().empty() || (!request.RewardAll() && mail.Dbid() != request.MailId()))
				continue;
			for(const GameData::MailRewardType &reward : mail.RewardItems())
				if(reward.RewardItemUid())
					context.Server.Gifts.AddReward(*context.Hero, reward.RewardItemUid());
				else
					AddMoney(context.Character(), MoneyOf(reward.Type()), reward.Value());
			mail.SetRead(true);
			mail.SetReward(true);
			*answer.AddMails() = mail;
		}
	});
	server.On<ReqMailDelete>([](Context &context, const ReqMailDelete &request, ResMailDelete &answer) {
		RemoveIf(*context.Hero->Mail.MutableMails(), [&](DBSchema::DBMail &mail) {
			const bool isDone = mail.Read() && (mail.Reward() || mail.RewardItems().empty());
			if(request.DeleteAll() ? !isDone : mail.Dbid() != request.MailId())
				return false;
			mail.SetDelete(true);
			*answer.AddMails() = mail;
			return true;
		});
	});
	server.On<ReqMailSendNote>([](Context &context, const ReqMailSendNote &request, ResMailSendNote &answer) {
		Hero &other = FindOther(context, request.ReceiverCharacterId());
		if(request.Message().empty() || (!AreFriends(*context.Hero, other) && other.PartyId() != context.Hero->PartyId()))
			throw Refusal{ResponseInfo::ER_NOTE_CANNOT_SENT};
		*answer.MutableNote() = SendNote(context.Ledger, *context.Hero, other, request.Message());
	});
	server.On<ReqMailReadNote>([](Context &context, const ReqMailReadNote &request, ResMailReadNote &answer) {
		for(DBSchema::DBNote &note : *context.Hero->Mail.MutableNotes())
			if(GetPartner(note, context.Hero->Id()).CharacterId == request.SenderCharacterId()) {
				note.SetRead(true);
				*answer.AddNotes() = note;
			}
	});
	server.On<ReqMailDeleteNote>([](Context &context, const ReqMailDeleteNote &request, ResMailDeleteNote &answer) {
		RemoveIf(*context.Hero->Mail.MutableNotes(), [&](DBSchema::DBNote &note) {
			if(GetPartner(note, context.Hero->Id()).CharacterId != request.SenderCharacterId())
				return false;
			note.SetProc("delete");
			note.SetDelete(true);
			*answer.AddNotes() = note;
			return true;
		});
	});
}

} // namespace Tavro::StandIn
