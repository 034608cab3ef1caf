#include "CombatSettingPopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Combat/UnitBaseView.h"
#include "Client/UI/Models/UnitModelRenderer.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CombatSettingPopup, TavroPopup, BossInfo, CharacterTabBar, ActiveSkillSection, ModelRenderer, OnClickOk)
DESCRIBE(ArenaCombatSettingPopup, CombatSettingPopup, OnClickHelpButton)

void CombatSettingPopup::OnCreate()
{
	TavroPopup::OnCreate();
	if(CharacterTabBar)
		CharacterTabBar->OnToggled = {this, [this](int, TavroToggle &) { OnCharacterToggle(); }};
	if(ActiveSkillSection) {
		ActiveSkillSection->OnSkillChangeCallback = {this, [this] { OnSkillChange(); }};
		SkillMasterButton = ActiveSkillSection->MasteryButton;
	}
	SetTitleLangKey("lang.party.partysetting");
	_around.EnterEnvironment();
}

void CombatSettingPopup::OnEnable()
{
	UserManager &user = *UserManager::Instance();
	user.OnPartyUpdate.Add({WhileEnabled(), [this](const auto &) { FollowParty(); }});
	user.OnMemberInfoUpdated.Add({WhileEnabled(), [this](const auto &, const auto &) { FollowMembers(); }});
	FollowParty();
	FollowMembers();
}

void CombatSettingPopup::OnStart()
{
	InvokeAfter(&CombatSettingPopup::InvalidateBindings, 1);
}

void CombatSettingPopup::InvalidateBindings()
{
	ActiveSkillSection.If([](Tavro::ActiveSkillSection &section) { section.InvalidateBindings(); });
}

/// Every way of closing ends here, the back key too.
void CombatSettingPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	ActiveSkillSection.If([](Tavro::ActiveSkillSection &section) { section.OnExit(); });
	TavroPopup::OnHide(callback);
}

/// The player comes first. Whoever stays in the party keeps his tab, and newcomers take the free ones. When the chosen member
/// leaves, the player's own loadout takes the place, with all unsaved changes.
void CombatSettingPopup::FollowMembers()
{
	if(!CharacterTabBar)
		return;
	const std::string chosen = SelectedCharacterId(), own = UserManager::Instance()->CharacterId;
	std::vector<std::string> party = {own};
	for(const auto &member : CombatSettingManager::Instance().PartyInfos)
		if(member->Character && member->CharacterId != own)
			party.push_back(member->CharacterId);
	CharacterTabBar->Init();
	for(const Ref<TavroToggle> &tab : CharacterTabBar->Toggles)
		if(tab && !std::erase(party, tab->Id))
			tab->Id.clear();
	for(auto newcomer = party.begin(); const Ref<TavroToggle> &tab : CharacterTabBar->Toggles)
		tab.If([&](TavroToggle &toggle) {
			if(toggle.Id.empty() && newcomer != party.end())
				toggle.Id = *newcomer++;
			toggle.Interactable = !toggle.Id.empty();
			const Ref<UnitBaseView> view = toggle.Owner().Below<UnitBaseView>(true);
			SetActive(view, view && view->BindUnit(ObjectId(toggle.Id)));
		});
	if(SelectedCharacterId() != chosen)
		CharacterTabBar->SetSelectedIndex(0);
}

std::string CombatSettingPopup::SelectedCharacterId() const
{
	return CharacterTabBar ? CharacterTabBar->SelectedId() : "";
}

void CombatSettingPopup::Invalidate(uint64_t stageUid, Tavro::CombatSettingType combatSettingType)
{
	_combatSettingType = combatSettingType;
	ShowStage(stageUid);
	SelectFirstCharacter();
}

void CombatSettingPopup::ShowStage(uint64_t stageUid)
{
	const auto *stage = stageUid ? GameDataManager::GetData<AdventureStageInfoSpec>(stageUid) : nullptr;
	if(BossInfo && stage && !stage->BossUids().empty()) {
		BossInfo->Invalidate(stage);
		ShowBoss(stage->BossUids()[0], DCT_None, stageUid, MonsterModelRenderer::GetAdventureAreaInfo(stageUid));
	}
}

/// The party fights on behind the popup, and may meet the next boss.
void CombatSettingPopup::FollowParty()
{
	const uint64_t stageUid = UserManager::Instance()->PartyStageUid();
	if(_combatSettingType != Tavro::CombatSettingType::CoParty || stageUid == _stageUid)
		return;
	ShowStage(stageUid);
	OnSkillChange();
}

void CombatSettingPopup::Invalidate(uint64_t stageUid, Tavro::CombatSettingType combatSettingType,
                                    DungeonCriteriaType criteriaType, const InstanceBossInfo &bossInfo,
                                    const ArtAreaInfoSpec *areaInfo)
{
	_combatSettingType = combatSettingType;
	if(BossInfo && bossInfo.BossSpec) {
		BossInfo->Invalidate(bossInfo);
		ShowBoss(bossInfo.BossSpec->Uid(), criteriaType, stageUid, areaInfo);
	}
	SelectFirstCharacter();
}

static std::string BackgroundOf(AreaType area)
{
	return "Background_" + NamesOf<AreaType>().NameOf(area);
}

void CombatSettingPopup::ShowBoss(uint64_t bossUid, DungeonCriteriaType criteriaType, uint64_t stageUid,
                                  const ArtAreaInfoSpec *areaInfo)
{
	_bossUid = bossUid;
	_criteriaType = criteriaType;
	_stageUid = stageUid;
	if(!bossUid || !ModelRenderer)
		return;
	ModelRenderer->SetMonster(UnitReference::GetMonsterModelName(bossUid), RenderCameraAnchorType::CombatSetting);
	if(areaInfo)
		ModelRenderer->SetBackground(BackgroundOf(areaInfo->AreaType()));
}

void CombatSettingPopup::InvalidateTest(const std::string &monsterModelKey, AreaType areaType)
{
	BossInfo.If([](BossInfoUI &panel) { panel.Clear(); });
	ModelRenderer.If([&](MonsterModelRenderer &renderer) {
		renderer.SetMonster(monsterModelKey, RenderCameraAnchorType::CombatSetting);
		renderer.SetBackground(BackgroundOf(areaType));
	});
}

void CombatSettingPopup::HideAdvantageTag()
{
	_bossUid = 0;
	BossInfo.If([](BossInfoUI &panel) { panel.HideAttributeAdvantage(); });
}

void CombatSettingPopup::SelectFirstCharacter()
{
	// What was edited and never saved is forgotten.
	CombatSettingManager::Instance().ClearTempCombatSetting(_combatSettingType);
	if(CharacterTabBar && CharacterTabBar->SelectedIndex() != 0)
		CharacterTabBar->SetSelectedIndex(0);
	else
		OnCharacterToggle();
}

void CombatSettingPopup::InvalidateSkillSection(const std::string &characterId)
{
	SetActive(ActiveSkillSection, true);
	ActiveSkillSection.If([&](Tavro::ActiveSkillSection &section) { section.InvalidateSkill(_combatSettingType, characterId); });
}

void CombatSettingPopup::OnCharacterToggle()
{
	const std::string characterId = SelectedCharacterId();
	InvalidateSkillSection(characterId);
	OnSkillChange();
	// Only one's own slots can be trained.
	const bool isMine = !characterId.empty() && characterId == UserManager::Instance()->CharacterId;
	SetInteractable(SkillMasterButton, isMine);
	if(!isMine && ActiveSkillSection)
		ActiveSkillSection->TurnOffMasteryMode();
}

void CombatSettingPopup::OnSkillChange()
{
	if(BossInfo && _bossUid)
		BossInfo->InvalidateAttributeAdvantage(SelectedCharacterId(), _combatSettingType, _bossUid, _criteriaType, _stageUid, 1);
}

// ---- The arena

void ArenaCombatSettingPopup::OnEnable()
{
	CombatSettingPopup::OnEnable();
	UserManager::Instance()->OnMemberInfoUpdated.Add(
	    {WhileEnabled(), [this](const auto &, const auto &) { RequestUnknownLoadouts(); }});
	RequestUnknownLoadouts();
}

void ArenaCombatSettingPopup::Invalidate(Tavro::CombatSettingType type)
{
	Invalidate(0, type);
	SetTitle(type);
	RequestUnknownLoadouts();
}

/// The arena's loadouts lack a member admitted by another player until they are requested again. Meanwhile the player may edit
/// those of the others.
void ArenaCombatSettingPopup::RequestUnknownLoadouts()
{
	CombatSettingManager &loadouts = CombatSettingManager::Instance();
	const auto isUnknown = [&](const auto &member) {
		return !loadouts.GetCombatSetting(CombatSettingType(), member->CharacterId);
	};
	const auto show = [this](const auto &) {
		if(ActiveSkillSection && !ActiveSkillSection->CurrentCombatSetting)
			InvalidateSkillSection(SelectedCharacterId());
	};
	if(std::ranges::any_of(loadouts.PartyInfos, isUnknown))
		_request.Send(OwnRequest<Protocol::ReqCharacterGetSetting>(), show, {}, {.WithoutBlock = true});
}

void ArenaCombatSettingPopup::SetTitle(Tavro::CombatSettingType type)
{
	SetTitleText(type == Tavro::CombatSettingType::SoloArenaAttack    ? Lang("lang.arena.setting.offence")
	             : type == Tavro::CombatSettingType::SoloArenaDefence ? Lang("lang.arena.setting.defence")
	                                                                  : "");
}

void ArenaCombatSettingPopup::OnClickHelpButton()
{
	if(CombatSettingType() == Tavro::CombatSettingType::SoloArenaAttack)
		ShowHelp("lang.arena.desc.setting.offence.info");
	else if(CombatSettingType() == Tavro::CombatSettingType::SoloArenaDefence)
		ShowHelp("lang.arena.desc.setting.defence.info");
}

} // namespace Tavro
