#pragma once

#include "Engine/UI/DropDown.h"

#include <messages.h>

namespace Tavro {

class AttributeFilterPage;
class TavroButton;
class TextInput;

/// A choice of a drop-down with what it stands for.
template <class T> struct ValueOption : DropDown::Option {
	ValueOption(std::string text, T value) : Option(std::move(text)), Value(std::move(value)) {}
	/// None when something else is chosen, or nothing.
	static std::shared_ptr<ValueOption> ChosenIn(const Ref<DropDown> &list)
	{
		return list ? std::dynamic_pointer_cast<ValueOption>(list->Chosen()) : nullptr;
	}

	T Value;
};
using TavroOptionData = ValueOption<std::string>;
using TavroOptionNumberData = ValueOption<int64_t>;

/// Finds, by words and by element, the skills of a class that have a timeline, and hands one over for a slot.
class SkillFilterSection : public Component {
public:
	void Describe(Description &d) override;

	void Init();
	void SetSkillList(GameData::ClassType classType);
	static std::vector<const GameData::SkillInfoSpec *> GetSkillInfoSpecList(GameData::ClassType classType);
	void SetSkillSelectOptions();
	void SetSkillIndexButton(int index);
	void SetAttributeButton(GameData::SkillAttributeType attributeType);
	std::shared_ptr<TavroOptionData> SelectedOptionData() const { return TavroOptionData::ChosenIn(SkillSelectMenu); }

	void OnClickAttributeButton();
	void OnClickSkillIndexButton() {}
	void OnFilterTextChanged();
	void OnClickLoadButton() { OnSkillLoad(SkillIndex, SelectedOptionData().get()); }
	void OnAttributeChanged(int index);

	Ref<TavroButton> SkillIndexButton, AttributeButton, LoadButton;
	Ref<TextInput> SkillFilterInput;
	Ref<DropDown> SkillSelectMenu;
	Ref<AttributeFilterPage> AttributeFilter;
	Callback<int> OnSkillIndexChanged;
	Callback<int, const TavroOptionData *> OnSkillLoad;
	/// The slot that a skill is loaded into.
	int SkillIndex = 0;

private:
	std::vector<const GameData::SkillInfoSpec *> _skillInfoSpecs;
	/// In lower case.
	std::vector<std::string> _filterTexts;
	GameData::SkillAttributeType _attributeFilter{};
};

} // namespace Tavro
