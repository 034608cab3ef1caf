#include "CharacterSceneRoot.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/CharacterPassiveInfoPopup.h"
#include "Client/UI/Character/CharacterStatSection.h"
#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Character/DbCharacterView.h"
#include "Client/UI/Equipment/EquipInfoSection.h"
#include "Client/UI/Equipment/EquipmentsEquipPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Skills/Loadout/CharacterActiveSkillPopup.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CharacterSceneRoot, AdditiveSceneRoot, SceneView, EquipManageSection, EquipLeft, EquipRight, ModelView, CharacterView,
         StatViewer, EquipInfoSection, StatSection, Prefab, OnExitButton, OnChangeEquip, OnClickCharacterStatsButton,
         OnPassiveSkills, OnActiveSkills)
DESCRIBE(CharacterRenderingController, Component, CharacterBrightness)

void CharacterSceneRoot::EnterScene()
{
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.ShowGnbVfx(Tavro::SceneType::Character); });
	AdditiveSceneRoot::EnterScene();
	LobbyCharacterController::EnableTouch = true;
	TavroSceneManager::Instance().SetActiveScene(Tavro::SceneType::Character);
	UserManager::Instance().If([](UserManager &user) { user.UpdatePartyMemberStatus(UserAction::CharacterManaging); });
}

void CharacterSceneRoot::OnEnable()
{
	Instance = this;
	const Ref<UserManager> user = UserManager::Instance();
	if(!user)
		return;
	user->OnEquipUpdate.Add({WhileEnabled(), [this](const auto &) {
		                         if(!GuideManager::Instance().IsPlayingGuide())
			                         SetCharacterEquips();
	                         }});
	// The character may level up while this scene is shown.
	user->OnCharacterUpdate.Add({WhileEnabled(), [this](const auto &) { ShowStats(); }});
	if(user->CurrentCharacter())
		EnterCharacterScene();
}

void CharacterSceneRoot::EnterCharacterScene()
{
	InvokeAfter(&CharacterSceneRoot::ReopenScene, .1f);
	SetActive(StatSection, false);
	OnExitButton();
	UpdateStats();
	SetCharacterEquips();
	UpdateCharacterModel();
}

void CharacterSceneRoot::ReopenScene()
{
	SetActive(SceneView, false);
	SetActive(SceneView, true);
}

void CharacterSceneRoot::UpdateStats()
{
	SetActive(EquipManageSection, true);
	ModelView.If([](CharacterBackground &stage) { stage.SetBlur(false); });
	ShowStats();
	RedDotManager::Instance()->CheckCharacterScenes();
}

void CharacterSceneRoot::ShowStats()
{
	const UserManager &user = *UserManager::Instance();
	Fill(StatViewer, user.CurrentCharacter());
	CharacterView.If([&](DbCharacterView &view) { view.BindUnit(user.CharacterId); });
}

int CharacterSceneRoot::UpdateCharacterModel()
{
	return ModelView ? ModelView->UpdateCharacterModel() : -1;
}

void CharacterSceneRoot::ApplyModelOffsetChange()
{
	ModelView.If([](CharacterBackground &stage) { stage.ApplyOffsets(); });
}

bool CharacterSceneRoot::BindUnit(const std::string &unitId)
{
	if(!unitId.empty())
		UnitId = unitId;
	return !unitId.empty();
}

// ---- Equipment

void CharacterSceneRoot::SetCharacterEquips()
{
	_outfit.Show({Prefab, EquipLeft, EquipRight}, EquipSlot::OnEquip(this, [this](EquipType type, const std::string &equipId) {
		             OnClickEquipSlot(type, equipId);
	             }));
	// Guides point at the first slot.
	_outfit.SlotOf(ET_Helmet).If([](EquipSelectSlot &slot) {
		TavroShortCut &shortCut = slot.Owner().Require<TavroShortCut>();
		shortCut.ShortcutTag = "character_equipslot0";
		shortCut.Refresh();
	});
}

void CharacterSceneRoot::OnClickEquipSlot(EquipType type, const std::string &equipId)
{
	_outfit.Select(type);
	SetActive(StatViewer, false);
	SetActive(EquipInfoSection, true);
	Fill(EquipInfoSection, equipId, type, Callback<>(this, [this] { OnEquipChanged(); }));
}

void CharacterSceneRoot::OnExitButton()
{
	SetActive(StatViewer, true);
	SetActive(EquipInfoSection, false);
	_outfit.Select(ET_None);
}

void CharacterSceneRoot::OnEquipChanged()
{
	SetCharacterEquips();
	UpdateStats();
	Toast("lang.toast.equip.change");
	_outfit.Celebrate();
}

// ---- Popups and sections

void CharacterSceneRoot::OnChangeEquip()
{
	// On the layer of the refinery, which it may open above itself.
	PopUp<EquipmentsEquipPopup, UILayer::LowerLayer>(Callback<bool>(this, [this](bool hasChanged) {
		if(hasChanged)
			OnEquipChanged();
	}));
}

void CharacterSceneRoot::OnClickCharacterStatsButton()
{
	SetActive(EquipManageSection, false);
	SetActive(StatSection, true);
	Fill(StatSection, ModelView, Callback<>(this, [this] { UpdateStats(); }));
}

void CharacterSceneRoot::OnPassiveSkills()
{
	PopUp<CharacterPassiveInfoPopup>();
}

void CharacterSceneRoot::OnActiveSkills()
{
	// A level-up raises how far the skill slots can be mastered, which only this answer brings.
	const auto open = [this](const Protocol::ResCharacterGetSetting &) {
		PopUp<CharacterActiveSkillPopup>(Callback<>(this, [this] { ShowStats(); }));
	};
	if(const auto reply = _settings.Begin<Protocol::ResCharacterGetSetting>(open))
		UserManager::Instance()->CharacterGetSetting(*reply);
}

void CharacterSceneRoot::SetClassTransferringCallback(Callback<> callback, Callback<> completeCallback)
{
	_classTransferringWhiteOutCallback = std::move(callback);
	_classTransferringCompleteCallback = std::move(completeCallback);
}

} // namespace Tavro
