#include "DevServer/Requests/Requests.h"

#include "Utils/TavroTime.h"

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

/// Both sides have a record of it: "request" for who asked, "requested" for who may accept, then "friend".
DBSchema::DBFriend &SetFriend(Visit &visit, Hero &hero, const Hero &other, const std::string &state)
{
	DBSchema::DBFriend *record = FindFriend(hero, other.Id());
	if(!record) {
		record = hero.State.AddFriends();
		record->SetProc("load");
		record->SetDbid(visit.Ledger.NewId("F"));
		record->SetCharacterId(hero.Id());
		record->SetFriendCharacterId(other.Id());
	}
	record->SetState(state);
	return *record;
}

void RemoveFriend(Hero &hero, const std::string &id)
{
	RemoveIf(*hero.State.MutableFriends(), [&](const DBSchema::DBFriend &record) { return record.FriendCharacterId() == id; });
}

void List(Visit &visit, google::protobuf::RepeatedPtrField<FriendInfo> &list, const std::string &state)
{
	for(const DBSchema::DBFriend &record : visit.State().Friends())
		if(const Hero *other = record.State() == state ? visit.Ledger.FindHero(record.FriendCharacterId()) : nullptr)
			*list.Add() = Describe(*other, &record);
}

} // namespace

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
		search(visit, answer,
		       [&](const Hero &other) { return other.State.Character().Nickname().find(request.Query()) != std::string::npos; });
	});
	server.On<ReqFriendSuggest>(
	    [=](Visit &visit, const auto &, ResFriendSuggest &answer) { search(visit, answer, [](const Hero &) { return true; }); });
	server.On<ReqFriendRequest>([](Visit &visit, const ReqFriendRequest &request, ResFriendRequest &answer) {
		Hero &other = FindOther(visit, request.RequestCharacterId());
		if(FindFriend(*visit.Hero, other.Id()))
			throw Refusal{ResponseInfo::ER_FRIEND_ALREADY_REQUEST};
		*answer.MutableFriend() = SetFriend(visit, *visit.Hero, other, "request");
		SetFriend(visit, other, *visit.Hero, "requested");
	});
	server.On<ReqFriendAccept>([](Visit &visit, const ReqFriendAccept &request, ResFriendAccept &answer) {
		for(const std::string &id : request.AcceptCharacterIds()) {
			Hero &other = FindOther(visit, id);
			SetFriend(visit, *visit.Hero, other, "friend");
			SetFriend(visit, other, *visit.Hero, "friend");
		}
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendDeny>([](Visit &visit, const ReqFriendDeny &request, ResFriendDeny &answer) {
		for(const std::string &id : request.DenyCharacterIds()) {
			RemoveFriend(FindOther(visit, id), visit.Hero->Id());
			RemoveFriend(*visit.Hero, id);
		}
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendDelete>([](Visit &visit, const ReqFriendDelete &request, ResFriendDelete &answer) {
		RemoveFriend(FindOther(visit, request.DeleteCharacterId()), visit.Hero->Id());
		RemoveFriend(*visit.Hero, request.DeleteCharacterId());
		List(visit, *answer.MutableFriendList(), "friend");
	});
	server.On<ReqFriendBlock>([](Visit &visit, const ReqFriendBlock &request, auto &) {
		const Hero &other = FindOther(visit, request.BlockCharacterId());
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

	server.On<ReqMailList>([](Visit &visit, const auto &, ResMailList &answer) { answer = visit.Hero->Mail; });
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
		const DBSchema::DBCharacter &sender = visit.Character(), &receiver = other.State.Character();
		DBSchema::DBNote note;
		note.SetProc("add");
		note.SetDbid(visit.Ledger.NewId("O"));
		note.SetSenderCharacterId(sender.Dbid());
		note.SetSenderNickname(sender.Nickname());
		note.SetSenderUid(sender.Uid());
		note.SetSenderGrade(sender.Grade());
		note.SetSenderLevel(sender.Level());
		note.SetReceiverCharacterId(receiver.Dbid());
		note.SetReceiverNickname(receiver.Nickname());
		note.SetReceiverUid(receiver.Uid());
		note.SetReceiverGrade(receiver.Grade());
		note.SetReceiverLevel(receiver.Level());
		note.SetSendTimestamp(TavroTime::UtcNowULong());
		note.SetMessage(request.Message());
		// Each side keeps a copy of its own.
		note.SetCharacterId(receiver.Dbid());
		*other.Mail.AddNotes() = note;
		note.SetCharacterId(sender.Dbid());
		note.SetRead(true);
		*visit.Hero->Mail.AddNotes() = note;
		*answer.MutableNote() = note;
	});
	server.On<ReqMailReadNote>([](Visit &visit, const ReqMailReadNote &request, ResMailReadNote &answer) {
		for(DBSchema::DBNote &note : *visit.Hero->Mail.MutableNotes())
			if(note.SenderCharacterId() == request.SenderCharacterId()) {
				note.SetRead(true);
				*answer.AddNotes() = note;
			}
	});
}

} // namespace Tavro::StandIn
