#include "WorldBossDungeon.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(WorldBossDungeon, MapNode, Title, BannerInactive, BannerActive, IslandInactive, IslandActive, ExpireTime, TicketTag,
         TicketCount, HpBar, BossHpSlider, BossHpCaption, OnClick)

WorldBossState WorldBossDungeon::GetStateForParty(const DBInstanceWorldBoss &worldBoss)
{
	const UserManager &user = *UserManager::Instance();
	const WorldBossState state = GetWorldBossState(worldBoss);
	const bool isBlocked = user.Party && !user.IsSoloParty && HasNewcomer(*user.Party, worldBoss);
	return state == WorldBossState::Active && isBlocked ? WorldBossState::Unavailable : state;
}

void WorldBossDungeon::Invalidate(const Record<DBInstanceWorldBoss> &worldBoss, uint64_t bestScore, uint64_t todayBestScore,
                                  OnEnter callback)
{
	_dungeon = worldBoss;
	_bestScore = bestScore;
	_todayBestScore = todayBestScore;
	_callback = std::move(callback);
	const auto &league = UserManager::Instance()->CurrentLeague;
	_state = league && !league->Dbid().empty() ? WorldBossState::League
	         : worldBoss                       ? GetStateForParty(*worldBoss)
	                                           : WorldBossState::None;
	const bool isThere = _state == WorldBossState::Active || _state == WorldBossState::Unavailable;
	for(const auto &part : {IslandActive, BannerActive, TicketTag, HpBar})
		SetActive(part, isThere);
	for(const auto &part : {IslandInactive, BannerInactive})
		SetActive(part, !isThere);
	SetLang(Title, "lang.common.worldboss");
	const bool hasTime = _state != WorldBossState::None && _state != WorldBossState::League;
	SetActive(ExpireTime, hasTime);
	if(hasTime && ExpireTime) {
		if(_state == WorldBossState::Expired)
			ExpireTime->InvalidateRespawn(worldBoss->StartTimestamp());
		else
			ExpireTime->InvalidateLeft(worldBoss->EndTimestamp());
	}
	if(isThere)
		ShowBoss();
}

void WorldBossDungeon::ShowBoss()
{
	if(BossHpSlider)
		BossHpSlider->Amount = GetHealthShare(_dungeon->CurrentHp(), _dungeon->MaxHp());
	SetText(BossHpCaption, GetWorldBossHealthText(*_dungeon));
	if(const auto *spec = GameDataManager::GetData<GameData::InstanceWorldBossSpec>(_dungeon->StageUid()))
		SetText(Title, spec->Name());
	const int left = GetWorldBossChances(UserManager::Instance()->GetDungeonProcess(_dungeon->Dbid()).get());
	SetActive(TicketTag, left > 0 && _state == WorldBossState::Active);
	SetText(TicketCount, std::to_string(left));
}

void WorldBossDungeon::OnFixedStep()
{
	if(_state != WorldBossState::Expired || _waitForUpdate)
		return;
	// The number of requests is limited for each start time.
	if(TavroTime::UtcNowULong() <= _dungeon->StartTimestamp())
		_refreshCount = 0;
	else if(_refreshCount < MostRefreshes) {
		++_refreshCount;
		_waitForUpdate = true;
		const auto keepScores = [this](const Protocol::ResInstanceCheck &answer) {
			_bestScore = answer.WorldBossBestScore();
			_todayBestScore = answer.WorldBossTodayBestScore();
		};
		CheckInstances({this, keepScores}, {this, [this](bool) { OnInstanceCheck(); }});
	}
}

void WorldBossDungeon::OnInstanceCheck()
{
	_waitForUpdate = false;
	const auto &bosses = UserManager::Instance()->InstanceWorldBossList;
	Invalidate(bosses.empty() ? _dungeon : bosses[0], _bestScore, _todayBestScore, _callback);
}

void WorldBossDungeon::OnClick()
{
	if(_state == WorldBossState::League)
		Toast("lang.toast.worldboss.mainserver");
	else
		_callback(_dungeon);
}

void WorldBossDungeon::Trigger()
{
	if(IsInteractable())
		OnClick();
}

} // namespace Tavro
