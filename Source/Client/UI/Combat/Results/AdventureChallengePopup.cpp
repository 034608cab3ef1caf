#include "AdventureChallengePopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/UI/CanvasGroup.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(AdventureChallengePopup, TavroPopup, BossInfo, ModelRenderer, OnChallengeButton)

void AdventureChallengePopup::OnCreate()
{
	TavroPopup::OnCreate();
	TavroSceneManager::Instance().SetActivePopupEnvironment(true);
}

void AdventureChallengePopup::OnEnable()
{
	UserManager::Instance()->OnPartyUpdate.Add({WhileEnabled(), [this](const auto &) { FollowParty(); }});
	FollowParty();
}

/// The party may lose its stage, or a companion beat the boss, while the player reads.
void AdventureChallengePopup::FollowParty()
{
	const uint64_t stageUid = UserManager::Instance()->PartyStageUid();
	if(!_stageUid || stageUid == _stageUid)
		return;
	CanvasGroup::AwaitSight(Owner());
	Invalidate(stageUid);
}

void AdventureChallengePopup::OnDestroy()
{
	TavroSceneManager::Instance().SetActivePopupEnvironment(false);
}

void AdventureChallengePopup::Invalidate(uint64_t stageUid)
{
	const auto *stage = GameDataManager::GetData<AdventureStageInfoSpec>(stageUid);
	if(!stage) {
		TavroLog::LogError("There no no stageSpec for uid {0}", stageUid);
		return Close();
	}
	_stageUid = stageUid;
	BossInfo.If([=](BossInfoUI &info) { info.Invalidate(stage); });
	if(stage->BossUids().empty())
		return;
	const uint64_t bossUid = stage->BossUids()[0];
	BossInfo.If([=](BossInfoUI &info) {
		info.InvalidateAttributeAdvantage(UserManager::Instance()->CharacterId, CombatSettingType::CoParty, bossUid, DCT_None,
		                                  stageUid, 1);
	});
	const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(bossUid);
	if(!boss)
		return;
	const auto *model = GameDataManager::GetData<ArtModelInfoSpec>(boss->ModelUid());
	if(!model)
		return TavroLog::LogError("invalid model info {0}", boss->ModelUid());
	ModelRenderer.If([=](MonsterModelRenderer &renderer) {
		renderer.SetMonster(model->ModelName(), RenderCameraAnchorType::Adventure);
		if(const auto *area = MonsterModelRenderer::GetAdventureAreaInfo(stageUid))
			renderer.SetBackground("Background_" + NamesOf<AreaType>().NameOf(area->AreaType()));
	});
}

void AdventureChallengePopup::InvalidateTest(const std::string &monsterModelKey, AreaType areaType)
{
	BossInfo.If([](BossInfoUI &info) { info.Clear(); });
	ModelRenderer.If([&](MonsterModelRenderer &renderer) {
		renderer.SetMonster(monsterModelKey, RenderCameraAnchorType::Adventure);
		renderer.SetBackground("Background_" + NamesOf<AreaType>().NameOf(areaType));
	});
}

void AdventureChallengePopup::OnChallengeButton()
{
	CombatSceneRoot::Instance.If([](CombatSceneRoot &root) { root.AdventureChallengeStart(); });
	Close();
}

} // namespace Tavro
