/*
 * Drives test scenes in which a developer picks a boss by button and its element by toggle, then
 * watches its entrance or opens a popup about it. The shared OnStart connects the controls to
 * virtual handlers and picks the first boss itself, so whatever a derived class needs for that
 * must be set before it calls the base. Both derived classes turn the choice into a model key and
 * load that model. One then plays the entrance with timers, the other hands the key and the area
 * to a popup.
 */
#include "TestBossCamera.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/SceneManagement/Scenes/CombatBgSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/BossAppearPopup.h"
#include "Client/UI/Combat/CombatSettingPopup.h"
#include "Client/UI/Combat/Results/AdventureChallengePopup.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"

#include <algorithm>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(TestBossCamera, Component, BossButtons, WorldBossButtons, AttributeToggle)
DESCRIBE(TestAppearanceCamera, TestBossCamera, UnitModelView, CombatBgs, LangToggle, BgToggle, UiSceneCanvas, Play,
         PlayAppearanceCamera)
DESCRIBE(TestInstancePopupCamera, TestBossCamera, MonsterRenderer, ResourceAnchor, OpenInstancePopup, OpenCombatSettingPopup,
         OpenAdventurePopup)

// ---- The bosses

using Bosses = std::vector<BossResourceInfo>;
// A place in one of these lists is also the index of the button that stands for the boss.
static const Bosses bosses = {{"monster.troll", Area_Plain},         {"monster.minotaur", Area_Ruin},
                              {"monster.orcwarrior", Area_Fortress}, {"monster.giantstone", Area_Plain},
                              {"monster.manticore", Area_Ruin},      {"monster.gelatinouscube", Area_Fortress},
                              {"monster.cavetarantula", Area_Plain}, {"monster.imp", Area_Ruin},
                              {"monster.drake", Area_Fortress},      {"monster.crocodile", Area_Plain},
                              {"monster.phoenix", Area_RiftPlain}},
                    worldBosses = {{"monster.dragonturtle", Area_WorldBossCave}};
// Places in the words of GetModelKey. The toggles begin at fire, so a toggle's index is one lower
// than its element.
static constexpr int NoElement = 0, Fire = 1;

static const BossResourceInfo *At(const Bosses &list, int index)
{
	// The cast turns a negative index into a huge one, so -1, which stands for "no ordinary boss",
	// gives null too.
	return size_t(index) < list.size() ? &list[size_t(index)] : nullptr;
}

std::string BossResourceInfo::GetModelKey(int attributeType) const
{
	static constexpr const char *words[] = {"none", "fire", "ice", "earth", "lightning", "holy", "shadow"};
	// For "monster.troll", 2 gives "monster.troll.ice", while 7 and -1 both fall outside the words
	// and give "monster.troll.fire".
	return _modelKey + "." + words[size_t(attributeType) < std::size(words) ? attributeType : Fire];
}

void TestBossCamera::OnStart()
{
	if(const Ref<SceneRoot> root = Owner().Get<SceneRoot>()) {
		UIManager::Instance()->RefreshSceneTree(root);
		TavroSceneManager::Instance().SetCurrentSceneTypeForce(Tavro::SceneType::CombatBgPlain);
	}
	Listen(AttributeToggle, [this](int index) { OnAttributeChanged(index); });
	const auto setUp = [this](const std::vector<Ref<TavroButton>> &buttons, const Bosses &list, int element, auto onClick) {
		// Ends with the shorter list: buttons beyond the bosses get no portrait and no handler,
		// and bosses beyond the buttons can't be picked.
		for(size_t i = 0; i < buttons.size() && i < list.size(); ++i) {
			std::string portrait = list[i].GetModelKey(element);
			// Sprite names have underscores where model keys have dots: "monster.troll.fire"
			// becomes "monster_troll_fire".
			std::ranges::replace(portrait, '.', '_');
			SetSprite(buttons[i]->ButtonImage, TavroSpriteAtlasType::Portrait, portrait);
			buttons[i]->Index = int(i);
			buttons[i]->Click.Add({this, [=, this] { (this->*onClick)(int(i)); }});
		}
	};
	setUp(BossButtons, bosses, Fire, &TestBossCamera::OnClickBossButton);
	setUp(WorldBossButtons, worldBosses, NoElement, &TestBossCamera::OnClickWorldBossButton);
	// Comes last, because the handler may read the toggle that Listen has just set to its first
	// entry.
	OnClickBossButton(0);
}

void TestBossCamera::Listen(const Ref<TavroToggleGroup> &group, std::function<void(int)> onChanged)
{
	if(!group)
		return;
	// Selected before the handler below is assigned, so this first selection doesn't reach it;
	// OnStart picks the first boss itself.
	group->SetSelectedIndex(0);
	group->OnToggled = {this, [onChanged](int index, TavroToggle &) { onChanged(index); }};
}

// ---- Their entrance

void TestAppearanceCamera::OnStart()
{
	TavroSceneManager::Instance().IsTestCombatScene = true;
	Listen(LangToggle, [this](int) { OnLangChanged(); });
	Listen(BgToggle, [this](int index) { OnBgChanged(index); });
	TestBossCamera::OnStart();
}

void TestAppearanceCamera::OnDestroy()
{
	TavroSceneManager::Instance().IsTestCombatScene = false;
}

void TestAppearanceCamera::OnFrame(float)
{
	if(Play)
		PlayAppearanceCamera();
}

void TestAppearanceCamera::OnClickBossButton(int index)
{
	_selectedBossIndex = index;
	// The model is loaded by way of the element handler, so a new boss appears in the element that
	// is selected already.
	if(AttributeToggle)
		OnAttributeChanged(AttributeToggle->SelectedIndex());
}

void TestAppearanceCamera::OnClickWorldBossButton(int index)
{
	// With -1 a later change of element finds no boss in the list, and the world boss stays on
	// show.
	_selectedBossIndex = -1;
	if(const BossResourceInfo *boss = At(worldBosses, index))
		LoadBossResource(boss->GetModelKey(NoElement));
}

void TestAppearanceCamera::OnAttributeChanged(int index)
{
	// The first toggle is fire, which is element 1, so index 0 becomes 1 and index 1 becomes 2,
	// ice.
	if(const BossResourceInfo *boss = At(bosses, _selectedBossIndex))
		LoadBossResource(boss->GetModelKey(index + 1));
}

void TestAppearanceCamera::OnLangChanged()
{
	// Loads the selected boss again. After a world boss the index is -1, and nothing is loaded.
	OnClickBossButton(_selectedBossIndex);
}

std::string TestAppearanceCamera::LangCode() const
{
	return LangToggle && LangToggle->SelectedIndex() == 1 ? "en" : "ko";
}

void TestAppearanceCamera::OnBgChanged(int index)
{
	for(int place = 0; const Ref<CombatBgSceneRoot> &background : CombatBgs) {
		const bool isChosen = place++ == index;
		SetActive(background, isChosen);
		background->ActiveScene(isChosen);
	}
}

void TestAppearanceCamera::LoadBossResource(const std::string &modelKey)
{
	if(!UnitModelView)
		return;
	UnitModelView->BindUnitTestId("testUnit", false, true);
	UnitModelView->SetupModel(modelKey);
}

void TestAppearanceCamera::PlayAppearanceCamera()
{
	if(!UnitModelView)
		return;
	// One that is under way would leave its camera and its popup behind.
	StopAppearanceCamera();
	UnitModelView->BindUnitTestId("testUnit", false, true);
	UnitModelView->ShowBossAppear();
	// Cleared so that OnFrame starts one entrance for each request and not a new one in every
	// frame.
	Play = false;
	Tavro::SetEnabled(UiSceneCanvas, false);
	SetBgBossAppearance(true);
	// The popup is filled at 4, and at 7 everything is undone. Both calls belong to this entrance,
	// and the stop at the start of the next one cancels them if they are still waiting.
	InvokeAfter(&TestAppearanceCamera::StopAppearanceCamera, 7);
	InvokeAfter(&TestAppearanceCamera::InvalidatePopup, 4);
	_popup = UIManager::Instance()->OpenPopup<BossAppearPopup>(UILayer::TopModalLayer);
	_popup.If([](BossAppearPopup &popup) { popup.Init(); });
}

void TestAppearanceCamera::InvalidatePopup()
{
	// The cast gives the null a type, which tells Fill what kind of record is absent: this test
	// has no stage behind it.
	Fill(_popup, static_cast<const AdventureStageInfoSpec *>(nullptr));
}

void TestAppearanceCamera::StopAppearanceCamera()
{
	if(!UnitModelView)
		return;
	// Without this, the timer of an entrance that was cut short would end the next one too early.
	CancelInvoke();
	UnitModelView->HideBossAppear();
	Tavro::SetEnabled(UiSceneCanvas, true);
	SetBgBossAppearance(false);
	// Empties _popup before closing, so another stop finds nothing left to close.
	std::exchange(_popup, {}).If([](BossAppearPopup &popup) { UIManager::Instance()->ClosePopup(popup); });
}

void TestAppearanceCamera::SetBgBossAppearance(bool enable)
{
	for(const Ref<CombatBgSceneRoot> &background : CombatBgs)
		background->SetBossAppearance(enable);
}

// ---- Their popups

void TestInstancePopupCamera::OnClickBossButton(int index)
{
	_selectedBossIndex = index;
	Choose(At(bosses, index), _attrType);
}

void TestInstancePopupCamera::OnClickWorldBossButton(int index)
{
	_selectedBossIndex = index;
	// World bosses use the model without an element, whatever the toggle says.
	Choose(At(worldBosses, index), NoElement);
}

void TestInstancePopupCamera::Choose(const BossRendererResourceInfo *boss, int attributeType)
{
	if(!boss)
		return;
	_areaType = boss->AreaType();
	// The key is kept at once, so a popup opened during loading already gets it; a failed load
	// empties it later.
	LoadBossResource(_modelKey = boss->GetModelKey(attributeType));
}

void TestInstancePopupCamera::LoadBossResource(const std::string &modelKey)
{
	if(!ResourceAnchor)
		return;
	AddressableManager &assets = AddressableManager::Instance();
	for(const auto &model : ResourceAnchor->Children())
		assets.Destroy(*model);
	// Each load carries its own number. If a second boss is chosen while the first still loads,
	// the first arrives with 1 while _request is 2, so its model is destroyed and _modelKey stays
	// with the second.
	const auto onModel = [this, request = ++_request](const std::string &key, const std::string &, Ref<Object> model) {
		if(request == _request)
			_modelKey = model ? key : "";
		else
			AddressableManager::Instance().Destroy(model);
	};
	assets.Instantiate(modelKey, ResourceAnchor, true, {this, onModel}, true);
}

void TestInstancePopupCamera::OpenInstancePopup()
{
	if(const auto popup = UIManager::Instance()->OpenPopup<InstanceDungeonPopup>())
		popup->InvalidateTest(_modelKey, _areaType, MonsterRenderer);
}

void TestInstancePopupCamera::OpenCombatSettingPopup()
{
	if(const auto popup = UIManager::Instance()->OpenPopup<CombatSettingPopup>())
		popup->InvalidateTest(_modelKey, _areaType);
}

void TestInstancePopupCamera::OpenAdventurePopup()
{
	if(const auto popup = UIManager::Instance()->OpenPopup<AdventureChallengePopup>())
		popup->InvalidateTest(_modelKey, _areaType);
}

} // namespace Tavro
