/*
 * Lets a tester pick a unit, put skills into its slots and play their timelines on other units.
 * OnCreate wires the controls, and OnGameData makes the performer, loads the options and binds the
 * units; until then _performer is null, which several handlers check. A click on a selected slot
 * goes through PlaySkill and the loading of an asset to LoadDirectorComplete, which gathers the
 * targets and performs. Its completion may schedule the same skill again. The option setters save
 * at each change, and a character's chosen skills are stored under its key.
 */
#include "VfxTesterAdvanced.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Tools/DebugConsole.h"
#include "Client/Tools/Vfx/ToastTestPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Update/LocalGameDataLoader.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroRandom.h"

#include <algorithm>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(VfxTesterAdvanced, ToolSceneRoot, SettingType, UiRoot, LocalGameDataLoader, Characters, Monsters, SkillSlots,
         SkillSection, CharacterSkillSection, CharacterCountButton, SingleMultiAttackButton, TargetSettingButton, CameraTransform,
         ToggleRepeat, RepeatDelayInput, DropDownSection, DropDownFilter, UnitDropDown, SkillFilterSection, ToastPopup,
         AnimationDropDown, OnFilterTextChanged, OnClickLoadButton, OnClickCameraToggleButton, OnClickCharacterCountButton,
         OnClickSingleMultiButton, OnClickTargetSettingButton, OnClickResetButton, OnClickAnimationPlayButton)

static int IndexOf(const VfxTesterAdvanced::Views &row, const Ref<UnitModelView> &view)
{
	// SelectedUnitIndex and SelectUnit rely on -1 for a view that isn't in the row.
	const auto found = std::ranges::find(row, view);
	return found == row.end() ? -1 : int(found - row.begin());
}

/// The skill of a skill book; any other uid is returned as it is.
static uint64_t SkillOf(uint64_t uid)
{
	const auto *book = GameDataManager::GetData<SkillItemSpec>(uid);
	return book ? book->SkillUid() : uid;
}

// ---- Setting up

/// The value of an option is the action times 100 plus the sub-action.
static DropDown::Options AnimationOptions()
{
	const auto &actions = NamesOf<ActionType>(), &subActions = NamesOf<PlayableUnitSubActionType>();
	// The sub-actions to offer for an action. An action without an entry here gets a single
	// option, with sub-action 0.
	const std::map<int, std::vector<int>> kinds = {{int(ActionType::Attack), {10, 19, 11, 12, 13, 14, 15, 16}},
	                                               {int(ActionType::Hit), {20, 21, 22, 23}}};
	DropDown::Options options;
	for(int action = 0; action < int(ActionType::None); ++action) {
		const std::string name = actions.NameOf(action);
		// An action whose name is just its number has no name of its own and is left out.
		if(kinds.contains(action))
			for(const int kind : kinds.at(action))
				options.push_back(
				    std::make_shared<TavroOptionNumberData>(name + " / " + subActions.NameOf(kind), action * 100 + kind));
		else if(name != std::to_string(action))
			options.push_back(std::make_shared<TavroOptionNumberData>(name, action * 100));
	}
	return options;
}

void VfxTesterAdvanced::OnCreate()
{
	// Kept so that OnClickCameraToggleButton can bring the camera back.
	CameraTransform.If([this](Object &rig) { _origPose = Pose{rig.LocalPosition(), rig.LocalRotation()}; });
	SetActive(DropDownSection, false);
	// SlotIndex is the place in SkillSlots, by which SelectSkillSlot and LoadCharacterSkill find
	// the slot again.
	for(int index = 0; const Ref<UI::SkillSlot> &slot : SkillSlots) {
		slot->SlotIndex = index++;
		slot->OnClickListeners.Add({this, [this, slot](BaseSlot &) { OnClickSkillSlot(*slot); }});
	}
	if(SkillFilterSection) {
		SkillFilterSection->Init();
		SkillFilterSection->OnSkillIndexChanged = {this, [this](int index) { SelectSkillSlot(index); }};
		SkillFilterSection->OnSkillLoad = {
		    this, [this](int index, const TavroOptionData *option) { LoadCharacterSkill(index, option); }};
	}
	AnimationDropDown.If([](DropDown &list) { list.SetOptions(AnimationOptions()); });
	// The console's usual key hides the controls here.
	if(DebugConsole::IsLoaded())
		DebugConsole::Instance()->ToggleKey = SDLK_F1;
	Init();
}

void VfxTesterAdvanced::OnGameData()
{
	_performer = std::make_shared<VfxTestPerformer>();
	// Must precede the three setters below: each of them saves the options, and would store
	// unloaded ones.
	_option.Init(SettingType);
	// A view beyond the end of the keys is bound to an empty key.
	const auto bind = [this](const Views &row, const std::vector<std::string> &keys, bool isCharacter) {
		for(size_t i = 0; i < row.size(); ++i)
			BindUnit(*row[i], i < keys.size() ? keys[i] : "", isCharacter);
	};
	bind(Characters, CharacterUids(), true);
	bind(Monsters, MonsterUids(), false);
	if(!Characters.empty())
		SelectUnit(Characters[0]);
	SetCharacterCount();
	SetSingleMultiAttack();
	SetTargetSetting();
}

void VfxTesterAdvanced::OnFrame(float)
{
	if(!_performer)
		return;
	const Input &input = Input::Get();
	// True in the one frame in which the space bar goes from held to free. The exchange stands on
	// the left of the && and before the branches, so the remembered state stays current even in
	// frames that return early.
	const bool isSpaceLetGo = std::exchange(_wasSpaceHeld, input.IsKeyHeld(SDLK_SPACE)) && !input.IsKeyHeld(SDLK_SPACE);
	// While a text field has the focus the keys belong to it, so a space typed into a filter
	// doesn't fire a skill.
	const Ref<Object> touched = EventSystem::Get().Selected();
	const Ref<TextInput> field = touched ? touched->Get<TextInput>() : nullptr;
	// A press in the world selects the unit whose box it hits; over the controls it leaves the
	// selection alone. Keys are not looked at in that frame.
	if(input.DidPointerGoDown()) {
		if(const Ref<StageCamera> camera = StageCamera::Main(); camera && !EventSystem::Get().IsPointerOverUI())
			camera->Pick(input.PointerPosition()).If([this](BoxCollider &box) {
				SelectUnit(box.Owner().Above<UnitModelView>());
			});
	}
	else if(field && field->IsFocused())
		return;
	else if(input.DidKeyGoDown(SDLK_BACKQUOTE))
		SetActive(UiRoot, UiRoot && !UiRoot->IsActiveSelf());
	else if(isSpaceLetGo)
		for(const Ref<UI::SkillSlot> &slot : SkillSlots)
			if(slot->IsSelected())
				return slot->Trigger();
}

// ---- Units

int VfxTesterAdvanced::SelectedUnitIndex() const
{
	// The row that lacks the unit gives -1, so the larger value is its place: 2 and -1 give 2. It
	// stays -1 when neither row has it.
	return std::max(IndexOf(Characters, _selectedUnit), IndexOf(Monsters, _selectedUnit));
}

void VfxTesterAdvanced::SelectUnit(Ref<UnitModelView> view)
{
	if(!view)
		return;
	// A waiting repeat would play the old unit's skill with the new unit as its caster.
	CancelInvoke(&VfxTesterAdvanced::RepeatPerform);
	_selectedUnit = view;
	_isCharacterSelected = IndexOf(Characters, view) >= 0;
	_isMonsterSelected = IndexOf(Monsters, view) >= 0;
	for(const Views *row : {&Characters, &Monsters})
		for(const Ref<UnitModelView> &one : *row)
			one->EnableDecal(one == view);

	const std::string key = view->UnitId().Text();
	if(_isCharacterSelected) {
		LoadCharacterSkills(key);
		SelectSkillSlot(TargetSlotIndex());
		if(SkillFilterSection)
			SkillFilterSection->SetSkillList(UnitReference::GetClassTypeWithUidString(key));
		SetUnitOptions<CharacterInfoSpec>();
	}
	else if(_isMonsterSelected) {
		LoadMonsterSkills(key);
		// No slot has the place -1, so this deselects them all.
		SelectSkillSlot(-1);
		SetUnitOptions<MonsterInfoSpec>();
	}
	SetActive(CharacterSkillSection, _isCharacterSelected);
	SkillSection.If([this](Object &section) { section.Height = _isCharacterSelected ? 400.f : 240.f; });
}

template <class Spec> void VfxTesterAdvanced::SetUnitOptions()
{
	if(!UnitDropDown)
		return;
	const std::string filter = DropDownFilter ? TavroString::Trim(DropDownFilter->Text()) : "";
	DropDown::Options options;
	for(const Spec *unit : GameDataManager::GetDataList<Spec>()) {
		const std::string &key = GameDataManager::GetStrByUid(unit->Uid());
		// Unlike the skill filter, this one respects case and takes the text as one piece, spaces
		// inside it included. An empty filter is found in every label.
		if(const std::string label = unit->Name() + "_#" + key; !key.empty() && label.find(filter) != label.npos)
			options.push_back(std::make_shared<TavroOptionData>(label, key));
	}
	SetActive(DropDownSection, true);
	// Decided before the placeholder goes in, after which the list is never empty.
	UnitDropDown->Interactable = !options.empty();
	// A plain Option, not a TavroOptionData, so ChosenIn returns null for it and the load button
	// does nothing.
	if(options.empty())
		options.push_back(std::make_shared<DropDown::Option>("no options"));
	UnitDropDown->SetOptions(std::move(options));
}

void VfxTesterAdvanced::OnClickLoadButton()
{
	const auto option = TavroOptionData::ChosenIn(UnitDropDown);
	if(!option || !_selectedUnit)
		return;
	BindUnit(*_selectedUnit, option->Value, _isCharacterSelected);
	// Selected anew after the binding, so that the slots, the skill list and the unit list are
	// filled for the unit that the view now shows.
	SelectUnit(_selectedUnit);
	if(_isCharacterSelected)
		_option.SaveCharacterUid(SelectedUnitIndex(), option->Value);
	else
		_option.SaveMonsterUid(SelectedUnitIndex(), option->Value);
}

void VfxTesterAdvanced::BindUnit(UnitModelView &view, const std::string &key, bool isCharacter)
{
	view.BindUnitTestId(key, isCharacter);
	if(isCharacter)
		LoadCharacterModel(view, key);
	else
		LoadMonsterModel(view, key);
}

void VfxTesterAdvanced::LoadCharacterModel(UnitModelView &view, const std::string &key)
{
	const auto *character = GameDataManager::GetData<CharacterInfoSpec>(UidOf(key));
	if(!character)
		return;
	// The look comes from the entry ".1" of the grades: a prefix "a.b" leads to "a.b.1".
	const std::string gradeKey = character->GradePrefix() + ".1";
	if(const auto *grade = GameDataManager::GetData<CharacterGradeInfoSpec>(UidOf(gradeKey)))
		SetupModel(view, grade->ModelUid(), "OutlineCharacter");
	else
		TavroLog::LogError("Cannot get CharacterGradeInfoSpec {0}", gradeKey);
}

void VfxTesterAdvanced::LoadMonsterModel(UnitModelView &view, const std::string &key)
{
	// A monster without data or without a model uid leaves the view's model as it is.
	if(const auto *monster = GameDataManager::GetData<MonsterInfoSpec>(UidOf(key)); monster && monster->ModelUid())
		SetupModel(view, monster->ModelUid(), "OutlineMonster");
}

void VfxTesterAdvanced::SetupModel(UnitModelView &view, uint64_t modelUid, const std::string &layerName)
{
	const auto *model = GameDataManager::GetData<ArtModelInfoSpec>(modelUid);
	if(!model)
		return TavroLog::LogError("invalid model info {0}", modelUid);
	view.SetModelLayer(layerName);
	// A view shows itself when its model is loaded, so the surplus ones are hidden again.
	view.SetupModel(model->ModelName(), {this, [this](Ref<UnitModelResource>) { ShowCharacters(); }});
}

// ---- Their skills

void VfxTesterAdvanced::LoadCharacterSkills(const std::string &key)
{
	// Null when nothing is stored for this character; then its initial skills are used.
	const std::vector<uint64_t> *stored = _option.GetCharacterSkills(key);
	if(const auto *character = GameDataManager::GetData<CharacterInfoSpec>(UidOf(key)))
		LoadSkills(stored ? *stored : GetCharacterInitSkills(*character));
}

std::vector<uint64_t> VfxTesterAdvanced::GetCharacterInitSkills(const CharacterInfoSpec &spec)
{
	std::vector<uint64_t> uids(spec.InitialSkillUids().begin(), spec.InitialSkillUids().end());
	// The attack of the class goes in front when it exists, so it lands in the first slot and the
	// initial skills move up by one.
	const uint64_t attack = UidOf(TavroString::Format("skill.{0}.attack.none.1", TavroString::GetClassKeyword(spec.ClassType())));
	if(GameDataManager::GetData<SkillInfoSpec>(attack))
		uids.insert(uids.begin(), attack);
	return uids;
}

void VfxTesterAdvanced::LoadMonsterSkills(const std::string &key)
{
	const auto *monster = GameDataManager::GetData<MonsterInfoSpec>(UidOf(key));
	if(!monster)
		return;
	std::vector<uint64_t> uids = {monster->AttackUid()};
	// The uid may be that of a skill book. It is looked through here to leave out passive skills,
	// but kept as it is; OnClickSkillSlot resolves it again before playing.
	for(const uint64_t uid : monster->Skills())
		if(const auto *skill = GameDataManager::GetData<SkillInfoSpec>(SkillOf(uid)); skill && skill->SkillType() != "passive")
			uids.push_back(uid);
	LoadSkills(uids);
}

void VfxTesterAdvanced::LoadSkills(const std::vector<uint64_t> &uids)
{
	// Slots left over are hidden: three uids in five slots hide the last two. GetSkillUids later
	// takes hidden slots as unused.
	for(size_t next = 0; const Ref<UI::SkillSlot> &slot : SkillSlots) {
		const bool isUsed = next < uids.size() && uids[next];
		SetActive(slot, isUsed);
		if(isUsed)
			slot->SetSkill(uids[next++], 0);
	}
}

void VfxTesterAdvanced::LoadCharacterSkill(int skillIndex, const TavroOptionData *optionData)
{
	// The cast rejects a negative index too. The option is null when nothing fitting is chosen in
	// the menu.
	if(!optionData || size_t(skillIndex) >= SkillSlots.size())
		return;
	UI::SkillSlot &slot = *SkillSlots[size_t(skillIndex)];
	// Shown before the saving below, since GetSkillUids passes over slots that aren't active.
	slot.Show();
	slot.SetSkill(UidOf(optionData->Value), 0);
	// A selected slot plays at its next click instead of only being chosen.
	slot.SetSelected(true);
	if(_selectedUnit)
		_option.SaveCharacterSkills(_selectedUnit->UnitId().Text(), GetSkillUids());
}

std::vector<uint64_t> VfxTesterAdvanced::GetSkillUids() const
{
	std::vector<uint64_t> uids;
	// Unused slots leave no gaps in what is saved.
	for(const Ref<UI::SkillSlot> &slot : SkillSlots)
		if(slot->Owner().IsActiveSelf())
			uids.push_back(slot->Uid);
	return uids;
}

void VfxTesterAdvanced::SelectSkillSlot(int index)
{
	// At most one slot ends up selected; an index outside the row selects none.
	for(int place = 0; const Ref<UI::SkillSlot> &slot : SkillSlots)
		slot->SetSelected(place++ == index);
}

void VfxTesterAdvanced::OnClickSkillSlot(UI::SkillSlot &slot)
{
	if(!_performer)
		return;
	// The first click on a slot selects it, and a further one plays it.
	if(slot.IsSelected()) {
		// Without its callback, so the performance that is cut short can't schedule a repeat.
		_performer->StopPerform(true);
		// The resolved skill is remembered, not the book, because RepeatPerform hands it straight
		// to PlaySkill.
		return PlaySkill(_previousSlotUid = SkillOf(slot.Uid));
	}
	SelectSkillSlot(slot.SlotIndex);
	// Also makes this the slot that the filter section loads the next skill into.
	if(SkillFilterSection)
		SkillFilterSection->SetSkillIndexButton(SkillFilterSection->SkillIndex = slot.SlotIndex);
}

// ---- Playing

void VfxTesterAdvanced::PlaySkill(uint64_t uid)
{
	const std::string &key = GameDataManager::GetStrByUid(uid);
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(uid);
	if(!skill)
		return TavroLog::LogError("Can't find a skill : <{0} / {1}>", uid, key);
	if(skill->PlayableDirectorName().empty()) {
		const std::string message = "PlaySkill : " + key + " / directorName is null.";
		TavroLog::LogError(message);
		return ShowToastPopup(message, 2);
	}
	// An asset of another type becomes null in the cast, and Perform then plays nothing.
	const auto onComplete = [this](const std::string &, const std::string &, const AddressableManager::Asset &asset) {
		LoadDirectorComplete(dynamic_cast<Object *>(asset.get()));
	};
	AddressableManager::Instance().Load(skill->PlayableDirectorName(), "", {this, onComplete});
}

void VfxTesterAdvanced::LoadDirectorComplete(Ref<Object> asset)
{
	// Something else may have started while the asset was loading. The stop must come before Init,
	// because stopping clears the performer's caster and targets.
	_performer->StopPerform(true);
	CancelInvoke(&VfxTesterAdvanced::RepeatPerform);
	// Gathered for each performance, so a random choice is drawn anew at every repeat.
	SetTargetList();
	_performer->Init(_selectedUnit, _targetList);
	_performer->AreTargetsFriends = _option.TargetType == 1;
	_performer->Perform(asset, {this, [this](VfxTestPerformer &) { OnCompletePerform(); }});
}

void VfxTesterAdvanced::SetTargetList()
{
	// TargetType 0 means the other side and 1 the unit's own. For a character 0 gives Monsters;
	// for a monster 0 is compared with 1, which gives Characters, and 1 gives Monsters.
	const Views &side = _option.TargetType == (_isCharacterSelected ? 0 : 1) ? Monsters : Characters;
	_targetList.clear();
	// AttackType 1 takes the whole side, and 2 takes each view whose draw is even. 0 takes nobody
	// here and is served below.
	for(const Ref<UnitModelView> &view : side)
		if(_option.AttackType == 1 || (_option.AttackType == 2 && TavroRandom::Range(0, 10000) % 2 == 0))
			_targetList.push_back(view);
	// A single attack takes the first view, and so does a random one whose draws were all odd.
	if(_targetList.empty() && !side.empty() && (_option.AttackType == 0 || _option.AttackType == 2))
		_targetList = {side[0]};
}

void VfxTesterAdvanced::OnCompletePerform()
{
	// _previousSlotUid is 0 until a slot has been played, and then there is nothing to repeat.
	if(IsRepeating() && _previousSlotUid)
		InvokeAfter(&VfxTesterAdvanced::RepeatPerform, RepeatDelay());
}

void VfxTesterAdvanced::RepeatPerform()
{
	// Asked again, since the toggle can change during the delay. Going through PlaySkill gathers
	// the targets again as well.
	if(IsRepeating() && _previousSlotUid)
		PlaySkill(_previousSlotUid);
}

void VfxTesterAdvanced::OnClickAnimationPlayButton()
{
	// Takes apart the value made in AnimationOptions: 319 is action 3 with sub-action 19.
	// Sub-actions must therefore stay below 100.
	if(const auto option = TavroOptionNumberData::ChosenIn(AnimationDropDown); option && _selectedUnit)
		_selectedUnit->PlayActionAnimationForce(ActionType(option->Value / 100), PlayableUnitSubActionType(option->Value % 100));
}

void VfxTesterAdvanced::ShowToastPopup(const std::string &message, float duration)
{
	Fill(ToastPopup, message, duration);
}

// ---- Options. They are loaded after the data; until then a press must not store empty ones over them.

void VfxTesterAdvanced::OnClickCharacterCountButton()
{
	if(!_performer)
		return;
	// Runs 1, 2, 3, 4 and back to 1, as 4 % 4 + 1 is 1.
	_option.CharacterCount = _option.CharacterCount % 4 + 1;
	SetCharacterCount();
}

void VfxTesterAdvanced::OnClickSingleMultiButton()
{
	if(!_performer)
		return;
	// Runs 0, 1, 2 and back to 0. The inner remainder brings a larger stored value into range
	// first: 4 counts as 1 and becomes 2.
	_option.AttackType = (_option.AttackType % 3 + 1) % 3;
	SetSingleMultiAttack();
}

void VfxTesterAdvanced::OnClickTargetSettingButton()
{
	if(!_performer)
		return;
	// Any value but 0 becomes 0, so the result is 0 or 1.
	_option.TargetType = !_option.TargetType;
	SetTargetSetting();
}

static void SetLabel(const Ref<TavroButton> &button, const std::string &text)
{
	if(button)
		button->SetLabelText(text);
}

void VfxTesterAdvanced::SetCharacterCount()
{
	SetLabel(CharacterCountButton, std::to_string(_option.CharacterCount) + "명");
	ShowCharacters();
	_option.Save();
}

void VfxTesterAdvanced::ShowCharacters()
{
	// With a count of 2, places 0 and 1 are shown and the rest hidden. It runs after each model
	// load as well as after a change of the count.
	for(int place = 0; const Ref<UnitModelView> &view : Characters)
		SetActive(view, place++ < _option.CharacterCount);
}

void VfxTesterAdvanced::SetSingleMultiAttack()
{
	SetLabel(SingleMultiAttackButton, _option.AttackType == 0 ? "단일" : _option.AttackType == 1 ? "광역" : "랜덤");
	_option.Save();
}

void VfxTesterAdvanced::SetTargetSetting()
{
	SetLabel(TargetSettingButton, _option.TargetType == 0 ? "적군" : "아군");
	_option.Save();
}

void VfxTesterAdvanced::OnClickCameraToggleButton()
{
	// The flag turns even when there is no camera object to move.
	_isCameraReversed = !_isCameraReversed;
	if(!CameraTransform)
		return;
	// The reversed view is a fixed pose, 2 along z and turned half round the y axis; the other is
	// the pose that OnCreate kept.
	CameraTransform->SetLocalPosition(_isCameraReversed ? Vec3{0, 0, 2} : _origPose.position);
	if(_isCameraReversed)
		CameraTransform->SetLocalEuler({0, 180, 0});
	else
		CameraTransform->SetLocalRotation(_origPose.rotation);
}

} // namespace Tavro
