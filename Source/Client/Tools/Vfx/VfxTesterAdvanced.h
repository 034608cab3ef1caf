#pragma once

#include "Client/Tools/ToolSceneRoot.h"
#include "Client/Tools/Vfx/SkillFilterSection.h"
#include "Client/Tools/Vfx/VfxTestPerformer.h"
#include "Client/Tools/Vfx/VfxTesterOption.h"

namespace Tavro {

class BaseSlot;
class LocalGameDataLoader;
class ToastTestPopup;
namespace UI {
class SkillSlot;
}

/// Plays the skills of any hero or monster without a fight. A touch on a unit makes it the caster, one on a slot chooses a
/// skill, and the next one, or the space key, plays it. The key ` hides the controls.
class VfxTesterAdvanced : public ToolSceneRoot, public VfxRepetition {
public:
	using Views = std::vector<Ref<UnitModelView>>;

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override;

	const std::vector<std::string> &CharacterUids() const { return _option.CharacterUids; }
	const std::vector<std::string> &MonsterUids() const { return _option.MonsterUids; }
	/// The selected unit's index in its row; -1 if none is selected.
	int SelectedUnitIndex() const;
	int TargetSlotIndex() const { return SkillFilterSection ? SkillFilterSection->SkillIndex : -1; }

	// Units
	void SelectUnit(Ref<UnitModelView> view);
	void OnClickModelView(Ref<UnitModelView> view) { SelectUnit(view); }
	void OnFilterTextChanged() { SelectUnit(_selectedUnit); }
	void OnClickLoadButton();
	void LoadCharacterModel(UnitModelView &view, const std::string &key);
	void LoadMonsterModel(UnitModelView &view, const std::string &key);

	// Their skills
	void LoadCharacterSkills(const std::string &key);
	void LoadMonsterSkills(const std::string &key);
	static std::vector<uint64_t> GetCharacterInitSkills(const GameData::CharacterInfoSpec &spec);
	/// Fills the slots up to the first uid of 0.
	void LoadSkills(const std::vector<uint64_t> &uids);
	void LoadCharacterSkill(int skillIndex, const TavroOptionData *optionData);
	/// The skills of the visible slots.
	std::vector<uint64_t> GetSkillUids() const;
	/// -1 selects none.
	void SelectSkillSlot(int index);
	void OnClickSkillSlot(UI::SkillSlot &slot);

	// Playing
	void PlaySkill(uint64_t uid);
	void LoadDirectorComplete(Ref<Object> asset);
	void SetTargetList();
	void OnCompletePerform();
	void RepeatPerform();
	void OnClickAnimationPlayButton();
	void ShowToastPopup(const std::string &message, float duration);

	// Options
	void OnClickCharacterCountButton();
	void OnClickSingleMultiButton();
	void OnClickTargetSettingButton();
	void OnClickCameraToggleButton();
	void OnClickResetButton() { _option.Reset(); }
	void SetCharacterCount();
	void SetSingleMultiAttack();
	void SetTargetSetting();

	/// See `VfxTesterOption::Init`.
	int SettingType = 0;
	Views Characters, Monsters;
	std::vector<Ref<UI::SkillSlot>> SkillSlots;
	Ref<Object> UiRoot, SkillSection, CharacterSkillSection, DropDownSection, CameraTransform;
	Ref<TavroButton> CharacterCountButton, SingleMultiAttackButton, TargetSettingButton;
	Ref<TextInput> DropDownFilter;
	Ref<DropDown> UnitDropDown, AnimationDropDown;
	Ref<Tavro::SkillFilterSection> SkillFilterSection;
	Ref<ToastTestPopup> ToastPopup;
	Ref<Tavro::LocalGameDataLoader> LocalGameDataLoader;

protected:
	void OnGameData() override;

private:
	void BindUnit(UnitModelView &view, const std::string &key, bool isCharacter);
	void SetupModel(UnitModelView &view, uint64_t modelUid, const std::string &layerName);
	void ShowCharacters();
	template <class Spec> void SetUnitOptions();

	VfxTesterOption _option;
	std::shared_ptr<VfxTestPerformer> _performer;
	Ref<UnitModelView> _selectedUnit;
	Views _targetList;
	uint64_t _previousSlotUid = 0;
	Pose _origPose;
	bool _isCharacterSelected = false, _isMonsterSelected = false, _isCameraReversed = false, _wasSpaceHeld = false;
};

} // namespace Tavro
