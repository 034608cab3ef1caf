#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Company.h"
#include "Rules/Social.h"
#include "Utils/TavroTime.h"
#include "Utils/Text.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

Hero &FindOther(Visit &visit, const std::string &id)
{
	Hero *other = visit.Ledger.FindHero(id);
	if(!other)
		throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
	if(other == visit.Hero)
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
void ExchangePresents(Visit &visit)
{
	uint32_t taken = 0, count = 0;
	for(DBSchema::DBFriend &record : *visit.State().MutableFriends()) {
		Hero *other = IsFriend(record) ? visit.Ledger.FindHero(record.FriendCharacterId()) : nullptr;
		DBSchema::DBFriend *theirs = other ? FindFriend(*other, visit.Hero->Id()) : nullptr;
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
	visit.Character().SetPresentReceiveCount(count);
	if(taken)
		visit.Server.Gifts.AddItem(*visit.Hero, UidOf("item.scroll.normal"), taken);
}

void RemoveFriend(Hero &hero, const std::string &id)
{
	RemoveIf(*hero.State.MutableFriends(), [&](const DBSchema::DBFriend &record) { return record.FriendCharacterId() == id; });
}

/// Ends a friendship or a request on both sides. The other character may have been deleted since the player saw it.
void Part(Visit &visit, const std::string &id)
{
	if(Hero *other = visit.Ledger.FindHero(id))
		RemoveFriend(*other, visit.Hero->Id());
	RemoveFriend(*visit.Hero, id);
}

void List(Visit &visit, google::protobuf::RepeatedPtrField<FriendInfo> &list, const std::string &state)
{
	RemoveIf(*visit.State().MutableFriends(), [&](const DBSchema::DBFriend &record) {
		if(record.State() != state)
			return false;
		FriendInfo &info = *list.Add();
		const Hero *other = visit.Ledger.FindHero(record.FriendCharacterId());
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
	constexpr int64_t Day = 24 * 3600 * 1000;
	const auto now = int64_t(TavroTime::UtcNowULong());
	if(now < record.PresentResetTimestamp())
		return;
	record.SetGivePresent(false);
	record.SetReceivePresent(false);
	record.SetReceiveAcceptPresent(false);
	record.SetPresentResetTimestamp(now / Day * Day + Day);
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

void AddSocialRequests(GameServer &server)
{
	server.On<ReqFriendList>([](Visit &visit, const auto &, ResFriendList &answer) {
		List(visit, *answer.MutableFriendList(), "friend");
		List(visit, *answer.MutableFriendRequestList(), "requested");
	});
	const auto search = [](Visit &visit, auto &answer, const auto &isWanted) {
		for(const auto &[id, other] : visit.Ledger.Heroes)
			if(&other != visit.Hero && isWanted(other) && !FindFriend(*visit.Hero, id))
				*answer.AddFriendList() = Describe(other);
	};
	server.On<ReqFriendSearch>([=](Visit &visit, const ReqFriendSearch &request, ResFriendSearch &answer) {
		search(visit, answer, [&](const Hero &other) {
			const std::string &name = other.State.Character().Nickname(), &query = request.Query();
			const auto isAlike = [](char a, char b) { return ToLower(a) == ToLower(b); };
			return std::search(name.begin(), name.end(), query.begin(), query.end(), isAlike) != name.end();
		});
	});
	server.On<ReqFriendSuggest>(
	    [=](Visit &visit, const auto &, ResFriendSuggest &answer) { search(visit, answer, [](const Hero &) { return true; }); });
	server.On<ReqFriendRequest>([](Visit &visit, const ReqFriendRequest &request, ResFriendRequest &answer) {
		Hero &other = FindOther(visit, request.RequestCharacterId());
		if(const DBSchema::DBFriend *record = FindFriend(*visit.Hero, other.Id()))
			throw Refusal{IsFriend(*record)    ? ResponseInfo::ER_FRIEND_ALREADY_FRIEND
			              : IsRequest(*record) ? ResponseInfo::ER_FRIEND_ALREADY_REQUESTED
			                                   : ResponseInfo::ER_FRIEND_ALREADY_REQUEST};
		*answer.MutableFriend() = SetFriend(visit.Ledger, *visit.Hero, other, "request");
		SetFriend(visit.Ledger, other, *visit.Hero, "requested");
	});
	server.On<ReqFriendAccept>([](Visit &visit, const ReqFriendAccept &request, ResFriendAccept &answer) {
		for(const std::string &id : request.AcceptCharacterIds()) {
			if(!visit.Ledger.FindHero(id)) {
				Part(visit, id);
				continue;
			}
			Hero &other = FindOther(visit, id);
			SetFriend(visit.Ledger, *visit.Hero, other, "friend");
			SetFriend(visit.Ledger, other, *visit.Hero, "friend");
		}
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendDeny>([](Visit &visit, const ReqFriendDeny &request, ResFriendDeny &answer) {
		for(const std::string &id : request.DenyCharacterIds())
			Part(visit, id);
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendDelete>([](Visit &visit, const ReqFriendDelete &request, ResFriendDelete &answer) {
		Part(visit, request.DeleteCharacterId());
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendPresent>([](Visit &visit, const auto &, auto &) { ExchangePresents(visit); });
	server.On<ReqFriendReport>([](Visit &visit, const ReqFriendReport &request, ResFriendReport &answer) {
		answer.SetReportCharacterId(FindOther(visit, request.ReportCharacterId()).Id());
	});
	server.On<ReqFriendBlock>([](Visit &visit, const ReqFriendBlock &request, auto &) {
		const Hero &other = FindOther(visit, request.BlockCharacterId());
		for(const DBSchema::DBBlock &block : visit.State().Blocks())
			if(block.BlockCharacterId() == other.Id())
				return;
		DBSchema::DBBlock &block = *visit.State().AddBlocks();
		block.SetProc("load");
		block.SetDbid(visit.Ledger.NewId("K"));
		block.SetCharacterId(visit.Hero->Id());
		block.SetBlockCharacterId(other.Id());
		block.SetBlockCharacterNickname(other.State.Character().Nickname());
		block.SetBlockCharacterUid(other.State.Character().Uid());
	});
	server.On<ReqFriendUnblock>([](Visit &visit, const ReqFriendUnblock &request, auto &) {
		RemoveIf(*visit.State().MutableBlocks(),
		         [&](const DBSchema::DBBlock &block) { return block.BlockCharacterId() == request.UnblockCharacterId(); });
	});
	server.On<ReqFriendBlockList>(
	    [](Visit &visit, const auto &, ResFriendBlockList &answer) { *answer.MutableBlocks() = visit.State().Blocks(); });

	server.On<ReqMailList>([](Visit &visit, const auto &, ResMailList &answer) {
		PostDailyRewards(visit);
		answer = visit.Hero->Mail;
	});
	server.On<ReqMailCheck>([](Visit &visit, const auto &, ResMailCheck &answer) {
		const auto count = [](const auto &letters) {
			return uint32_t(std::count_if(letters.begin(), letters.end(), [](const auto &letter) { return !letter.Read(); }));
		};
		answer.SetNewMailCount(count(visit.Hero->Mail.Mails()));
		answer.SetNewNoteCount(count(visit.Hero->Mail.Notes()));
	});
	server.On<ReqMailRead>([](Visit &visit, const ReqMailRead &request, ResMailRead &answer) {
		DBSchema::DBMail &mail = Find(*visit.Hero->Mail.MutableMails(), request.MailId());
		mail.SetRead(true);
		// A mail without items counts as already claimed.
		mail.SetReward(mail.Reward() || mail.RewardItems().empty());
		*answer.MutableMail() = mail;
	});
	server.On<ReqMailReward>([](Visit &visit, const ReqMailReward &request, ResMailReward &answer) {
		for(DBSchema::DBMail &mail : *visit.Hero->Mail.MutableMails()) {
			if(mail.Reward() || mail.RewardItems().empty() || (!request.RewardAll() && mail.Dbid() != request.MailId()))
				continue;
			for(const GameData::MailRewardType &reward : mail.RewardItems())
				if(reward.Type() == GameData::Reward_RedGem && !reward.RewardItemUid())
					AddMoney(visit.Character(), GameData::Currency_RedGem, reward.Value());
				else
					visit.Server.Gifts.AddReward(*visit.Hero, reward.RewardItemUid());
			mail.SetRead(true);
			mail.SetReward(true);
			*answer.AddMails() = mail;
		}
	});
	server.On<ReqMailDelete>([](Visit &visit, const ReqMailDelete &request, ResMailDelete &answer) {
		RemoveIf(*visit.Hero->Mail.MutableMails(), [&](DBSchema::DBMail &mail) {
			const bool isDone = mail.Read() && (mail.Reward() || mail.RewardItems().empty());
			if(request.DeleteAll() ? !isDone : mail.Dbid() != request.MailId())
				return false;
			mail.SetDelete(true);
			*answer.AddMails() = mail;
			return true;
		});
	});
	server.On<ReqMailSendNote>([](Visit &visit, const ReqMailSendNote &request, ResMailSendNote &answer) {
		Hero &other = FindOther(visit, request.ReceiverCharacterId());
		if(request.Message().empty() || (!AreFriends(*visit.Hero, other) && other.PartyId() != visit.Hero->PartyId()))
			throw Refusal{ResponseInfo::ER_NOTE_CANNOT_SENT};
		*answer.MutableNote() = SendNote(visit.Ledger, *visit.Hero, other, request.Message());
	});
	server.On<ReqMailReadNote>([](Visit &visit, const ReqMailReadNote &request, ResMailReadNote &answer) {
		for(DBSchema::DBNote &note : *visit.Hero->Mail.MutableNotes())
			if(GetPartner(note, visit.Hero->Id()).CharacterId == request.SenderCharacterId()) {
				note.SetRead(true);
				*answer.AddNotes() = note;
			}
	});
	server.On<ReqMailDeleteNote>([](Visit &visit, const ReqMailDeleteNote &request, ResMailDeleteNote &answer) {
		RemoveIf(*visit.Hero->Mail.MutableNotes(), [&](DBSchema::DBNote &note) {
			if(GetPartner(note, visit.Hero->Id()).CharacterId != request.SenderCharacterId())
				return false;
			note.SetProc("delete");
			note.SetDelete(true);
			*answer.AddNotes() = note;
			return true;
		});
	});
}

} // namespace Tavro::StandIn
