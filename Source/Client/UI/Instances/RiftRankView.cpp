#include "RiftRankView.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Time/Tween.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(DungeonPartyRankElem, Component, Emblem, Ranking, Title, TryCount, Point, Percentage, Fighting, RankUpEffect)
DESCRIBE(RiftRankView, TavroView, PartyRankElements)
DESCRIBE(DynamicRiftRankView, RiftRankView, RowDistance)

const SharedRift *GetRiftSnapshot(const DBInstanceRift &rift)
{
	// The last snapshot may be of an earlier rift.
	const SharedRift *snapshot = UserManager::Instance()->RiftBossHpInfo().get();
	return snapshot && (snapshot->dungeonId == rift.Dbid() || snapshot->startTimestamp == rift.StartTimestamp()) ? snapshot
	                                                                                                             : nullptr;
}

static int64_t GetMaxHp()
{
	const auto &snapshot = UserManager::Instance()->RiftBossHpInfo();
	return snapshot ? snapshot->maxHp : 0;
}

RiftMemberRank::RiftMemberRank(const GameData::RiftMemberInfo &member, const SharedRift *rift)
    : CharacterId(member.CharacterId()), TryCount(member.TryCount())
{
	if(const auto character = UserManager::Instance()->GetPartyCharacter(CharacterId))
		Nickname = character->Nickname();
	if(!rift)
		return;
	for(const SharedRiftCharacter &fighter : rift->characters)
		if(fighter.characterId == CharacterId) {
			Damage = fighter.damage;
			TryCount = fighter.tryCount;
			IsChallenging = fighter.isChallenging;
			if(Nickname.empty())
				Nickname = fighter.nickname;
			return;
		}
}

std::vector<RiftMemberRank> RiftMemberRank::GenerateRiftMemberRanks(const DBInstanceRift &rift, Who who)
{
	std::vector<RiftMemberRank> members;
	for(const auto &member : rift.MemberInfo())
		if(!who.PartyOnly || UserManager::Instance()->IsMyPartyMember(member.CharacterId()))
			members.emplace_back(member, GetRiftSnapshot(rift));
	std::ranges::stable_sort(members, std::greater(), &RiftMemberRank::Damage);
	uint32_t rank = 0;
	for(RiftMemberRank &member : members)
		if(member.Damage && (member.TryCount || !who.NeedsTry))
			member.Rank = ++rank;
	return members;
}

// ---- A line

void DungeonPartyRankElem::Invalidate(const RiftMemberRank *member, int64_t maxHp)
{
	Owner().SetActive(member);
	if(!member)
		return;
	Title.If([=](TavroText &name) {
		// Names are players' text: no markup.
		name.Rich = false;
		name.Color = UserManager::Instance()->IsMe(member->CharacterId) ? Color{0xff, 0xe2, 0x43} : Color();
		name.SetText(member->Nickname);
	});
	SetText(Point, TavroString::Format("{0:N0}", member->Damage));
	// The last hit's overkill and what the boss has healed count, too, so the shares may add up to more than 100 %.
	const float share = maxHp ? float(member->Damage) * 100 / float(maxHp) : 0;
	SetText(Percentage, TavroString::Format("{0:f1}%", share));
	SetLang(TryCount, "lang.rift.challenge.time", member->TryCount);
	ShowRank(member->Rank);
	SetActive(Fighting, member->IsChallenging);
}

void DungeonPartyRankElem::ShowRank(uint32_t rank)
{
	static constexpr const char *medals[] = {"icon_rank1st", "icon_rank2nd", "icon_rank3rd"};
	const bool hasMedal = rank >= 1 && rank <= std::size(medals);
	SetActive(Emblem, hasMedal);
	SetActive(Ranking, !hasMedal);
	if(hasMedal)
		SetIcon(Emblem, medals[rank - 1]);
	else
		SetText(Ranking, rank ? std::to_string(rank) : "-");
}

void DungeonPartyRankElem::ShowRankUpEffect()
{
	RankUpEffect.If([](ClipPlayer &effect) { effect.Play(); });
}

void DungeonPartyRankElem::FillAll(const std::vector<Ref<DungeonPartyRankElem>> &rows, const std::vector<RiftMemberRank> &members)
{
	for(size_t i = 0; i < rows.size(); ++i)
		Fill(rows[i], i < members.size() ? &members[i] : nullptr, GetMaxHp());
}

// ---- The rankings

void RiftRankView::Init()
{
	DungeonPartyRankElem::FillAll(PartyRankElements, {});
}

const DBInstanceRift *RiftRankView::GetRift()
{
	// Of two rifts with one boss, the later is the one that stands open.
	const DBInstanceRift *found = nullptr;
	if(const auto stage = DungeonManager::Instance().SharedStage())
		for(const auto &rift : UserManager::Instance()->InstanceRiftList)
			if(rift->StageUid() == stage->uid)
				found = rift.get();
	return found;
}

void RiftRankView::Invalidate()
{
	const DBInstanceRift *rift = GetRift();
	Show(rift);
	if(rift)
		SetPartyInfo(*rift);
}

void RiftRankView::SetPartyInfo(const DBInstanceRift &rift)
{
	auto members = RiftMemberRank::GenerateRiftMemberRanks(rift, {});
	// The last snapshot may be from before the end: of the player's own fight, or of the boss.
	for(RiftMemberRank &member : members)
		if(rift.Complete() || UserManager::Instance()->IsMe(member.CharacterId))
			member.IsChallenging = false;
	DungeonPartyRankElem::FillAll(PartyRankElements, members);
}

void DynamicRiftRankView::SetPartyInfo(const DBInstanceRift &rift)
{
	if(!GetRiftSnapshot(rift))
		return;
	auto members = RiftMemberRank::GenerateRiftMemberRanks(rift, {.PartyOnly = true});
	members.resize(std::min(members.size(), PartyRankElements.size()));
	std::erase_if(_seats, [&](const auto &seat) {
		const bool hasLeft = std::ranges::find(members, seat.first, &RiftMemberRank::CharacterId) == members.end();
		if(hasLeft)
			SetActive(seat.second.Row, false);
		return hasLeft;
	});
	for(size_t place = 0; place < members.size(); ++place) {
		Seat &seat = _seats[members[place].CharacterId];
		if(!seat.Row && (seat = {GetPartyRankElement(), place}).Row) {
			Tween::Cancel(seat.Row->Owner());
			seat.Row->Owner().Offset = GetElemPositionY(place);
		}
		Fill(seat.Row, &members[place], GetMaxHp());
		MoveToPosition(seat, place);
	}
}

Ref<DungeonPartyRankElem> DynamicRiftRankView::GetPartyRankElement() const
{
	for(const auto &row : PartyRankElements)
		if(std::ranges::none_of(_seats, [&](const auto &seat) { return seat.second.Row == row; }))
			return row;
	return {};
}

void DynamicRiftRankView::MoveToPosition(Seat &seat, size_t place)
{
	if(!seat.Row || place == seat.Place)
		return;
	if(place < std::exchange(seat.Place, place))
		seat.Row->ShowRankUpEffect();
	Tween::Cancel(seat.Row->Owner());
	Tween::Offset(seat.Row->Owner(), GetElemPositionY(place), .5f).SetEase(Ease::OutQuad);
}

} // namespace Tavro
