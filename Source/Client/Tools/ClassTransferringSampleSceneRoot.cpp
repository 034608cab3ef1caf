/*
 * Runs a preview stage on which toggles choose a class and an action, and a button plays the
 * result. The toggles store their choice and call Invalidate, which shows either the character on
 * its stage or one of the cut-scenes. Play then starts what the stored class and action stand for.
 * The cut-scenes are created hidden before the toggles are connected, because the first selection
 * may already want to show one.
 */
#include "ClassTransferringSampleSceneRoot.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/ClassTransferringSceneRoot.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Engine/Assets/Assets.h"
#include "Utils/PlatformLog.h"

using namespace Tavro::GameData;

namespace Tavro {

using Sample = ClassTransferringSampleSceneRoot;

DESCRIBE(ClassTransferringSampleSceneRoot, AssistanceSceneRoot, CharacterBackground, ClassToggleGroup, ActionToggleGroup,
         LangToggleGroup, WarriorClassTransferringAssets, RogueClassTransferringAssets, MageClassTransferringAssets,
         DruidClassTransferringAssets, Play, PlayAdvancementVoice)

static constexpr int CutSceneCount = 3;

void Sample::OnStart()
{
	for(const ClassType classType : {CT_Warrior, CT_Rogue, CT_Mage, CT_Druid})
		InitCutScenes(classType);
	const auto listen = [this](const Ref<TavroToggleGroup> &group, void (Sample::*onSelect)(int)) {
		if(!group)
			return;
		// The handler is attached before the first entry is selected, so that this selection can
		// reach it. The language toggles below do it the other way round.
		group->OnToggled = {this, [=, this](int index, TavroToggle &) { (this->*onSelect)(index); }};
		group->SetSelectedIndex(0);
	};
	listen(ClassToggleGroup, &Sample::OnSelectClassType);
	listen(ActionToggleGroup, &Sample::OnSelectAction);
	LangToggleGroup.If([this](TavroToggleGroup &group) {
		const std::string language = SettingManager::Instance().CurrentLanguage();
		// Any language other than these two selects -1, which matches neither toggle.
		group.SetSelectedIndex(language == "ko" ? 0 : language == "en" ? 1 : -1);
		// Only a tap changes the game's language.
		group.OnToggled = {this, [this](int index, TavroToggle &) { OnSelectLang(index); }};
	});
	Init();
}

Sample::CutScenes *Sample::CutScenesOf(ClassType classType)
{
	// The position in this table is the value of the class, with nothing at 0. The cast to an
	// unsigned type makes a negative value huge, so the one comparison rejects it as well.
	CutScenes *const lists[] = {nullptr, &WarriorClassTransferringAssets, &RogueClassTransferringAssets,
	                            &MageClassTransferringAssets, &DruidClassTransferringAssets};
	return size_t(classType) < std::size(lists) ? lists[classType] : nullptr;
}

void Sample::InitCutScenes(ClassType classType)
{
	// Not tested for null, since OnStart passes only the four classes that have a list.
	CutScenes &list = *CutScenesOf(classType);
	if(list.empty())
		for(int step = 2; step < 2 + CutSceneCount; ++step) {
			const std::string key = TavroString::Format("{0}ClassTransferring{1}", TavroString::GetClassKeyword(classType), step);
			const auto original = std::dynamic_pointer_cast<Object>(Assets::Get().LoadNow(key));
			// A cut-scene that cannot be loaded still takes its place as an empty entry, so that
			// position 0 remains step 2 and position 2 remains step 4.
			list.push_back(original ? original->Clone(&Owner()).Get<ClassTransferringAsset>() : nullptr);
			Assets::Get().Release(original);
		}
	// This covers the cut-scenes that the scene brought along as well as those just cloned.
	for(const Ref<ClassTransferringAsset> &cutScene : list) {
		cutScene.If([=](ClassTransferringAsset &asset) { asset.Init(classType); });
		SetActive(cutScene, false);
	}
}

void Sample::OnSelectClassType(int index)
{
	// Stopped first, because it is found by the class that is still selected.
	StopAdvancement();
	// Toggles count from 0, classes from 1: the first toggle gives class 1.
	_classType = ClassType(index + 1);
	Invalidate();
}

void Sample::OnSelectAction(int index)
{
	_action = index;
	Invalidate();
}

void Sample::OnSelectLang(int index)
{
	SettingManager::Instance().SetCurrentLanguage(index == 0 ? "ko" : "en");
}

void Sample::Invalidate()
{
	Init();
	// At the start the class is selected while the action is still -1, so nothing is shown until
	// the action follows.
	if(!_classType || _action < 0)
		return;
	WritePlatformLog(LogChannel::Warning, TavroString::Format("{0} / {1}", NamesOf<ClassType>().NameOf(_classType), _action));
	// Action 2, for example, becomes index 1, which is the cut-scene of step 3.
	if(_action == 0)
		ActiveAdvancementAsset(_classType);
	else
		ActiveClassTransferringAsset(_classType, _action - 1);
}

void Sample::ActiveAdvancementAsset(ClassType classType)
{
	// The list itself is not needed; this only rejects a value that is no class.
	if(!CutScenesOf(classType))
		return;
	SetActive(_currentAsset, false);
	SetActive(CharacterBackground, true);
	if(CharacterBackground)
		CharacterBackground->SetModel(classType, TavroString::Format("character.{0}.1", TavroString::GetClassKeyword(classType)));
}

bool Sample::ActiveClassTransferringAsset(ClassType classType, int classTransferringIndex)
{
	const CutScenes *list = CutScenesOf(classType);
	// An index of -1 turns into a huge number and fails the range test. All tests come before the
	// first change, so a refusal leaves the stage as it was.
	const auto index = size_t(classTransferringIndex);
	if(!list || index >= CutSceneCount || index >= list->size() || !(*list)[index])
		return false;
	StopAdvancement();
	SetActive(CharacterBackground, false);
	// The old cut-scene is hidden before the new one is stored. If both are the same, it is
	// switched off and on again.
	SetActive(_currentAsset, false);
	SetActive(_currentAsset = (*list)[index], true);
	return true;
}

void Sample::Play()
{
	// The cut-scene is activated again before it plays; if there is none, nothing is played.
	if(_action > 0 && ActiveClassTransferringAsset(_classType, _action - 1))
		_currentAsset->Play();
	if(_action != 0 || !CharacterBackground)
		return;
	StopAdvancement();
	_advancement = CharacterBackground->PlayAdvancement(_classType);
	if(_advancement)
		_onStopped = _advancement->Stopped.Add({this, [this] { OnStopAdvancementEffect(*_advancement); }});
}

void Sample::StopAdvancement()
{
	if(CharacterBackground)
		CharacterBackground->StopAdvancement(_classType);
}

void Sample::OnStopAdvancementEffect(TimelinePlayer &director)
{
	// Detached first, so that stopping the effect below does not lead back here.
	director.Stopped.Remove(_onStopped);
	StopAdvancement();
}

void Sample::PlayAdvancementVoice()
{
	SoundManager::Instance().PlayVoice(_classType, _classType == CT_Mage ? 16 : 15, 0, true);
}

} // namespace Tavro
