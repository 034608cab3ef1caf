/*
 * Narrows the skills of a class down to the options of a drop-down. SetSkillList fetches the
 * skills for a class; the attribute page and the text field then each change their own condition
 * and call SetSkillSelectOptions, which tests the kept list against both. What is chosen in the
 * menu goes out through OnSkillLoad together with SkillIndex.
 */
#include "SkillFilterSection.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Skills/AttributeFilterPage.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <algorithm>
#include <iterator>
#include <sstream>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SkillFilterSection, Component, SkillIndexButton, SkillFilterInput, SkillSelectMenu, AttributeButton, AttributeFilter,
         LoadButton, OnClickAttributeButton, OnClickSkillIndexButton, OnFilterTextChanged, OnClickLoadButton)

static std::string Small(std::string text)
{
	// Changes ASCII letters only, so the bytes of Korean text in UTF-8 stay whole.
	for(char &letter : text)
		if(letter >= 'A' && letter <= 'Z')
			letter += 'a' - 'A';
	return text;
}

void SkillFilterSection::Init()
{
	SetSkillIndexButton(SkillIndex);
	if(!AttributeFilter)
		return;
	AttributeFilter->Hide();
	AttributeFilter->OnChanged = {this, [this](int index, TavroToggle &) { OnAttributeChanged(index); }};
}

void SkillFilterSection::SetSkillList(ClassType classType)
{
	_skillInfoSpecs = GetSkillInfoSpecList(classType);
	// When the button was made there were no texts yet.
	SetAttributeButton(_attributeFilter);
	SetSkillSelectOptions();
}

std::vector<const SkillInfoSpec *> SkillFilterSection::GetSkillInfoSpecList(ClassType classType)
{
	const std::string ofClass = "skill." + std::string(TavroString::GetClassKeyword(classType));
	return GameDataManager::GetDataList<SkillInfoSpec>([&](const SkillInfoSpec &skill) {
		// The class is read from the key, which must contain "skill." followed by the class
		// keyword.
		return skill.SkillGrade() <= 1 && !skill.PlayableDirectorName().empty() &&
		       Small(GameDataManager::GetStrByUid(skill.Uid())).find(ofClass) != std::string::npos;
	});
}

void SkillFilterSection::SetSkillSelectOptions()
{
	DropDown::Options options;
	for(const SkillInfoSpec *skill : _skillInfoSpecs) {
		const std::string &key = GameDataManager::GetStrByUid(skill->Uid());
		// A skill without a name is listed, and searched, by its key.
		const std::string label = skill->Name().empty() ? key : skill->Name() + "_#" + skill->PlayableDirectorName();
		const auto occurs = [text = Small(label)](const std::string &word) { return text.find(word) != text.npos; };
		// An attribute of 0 lets every element pass, and an empty word list lets every label pass.
		if((!_attributeFilter || skill->SkillAttribute() == _attributeFilter) && std::ranges::all_of(_filterTexts, occurs))
			options.push_back(std::make_shared<TavroOptionData>(label, key));
	}
	// Asked before the options are moved away in the next step.
	SetInteractable(SkillSelectMenu, !options.empty());
	SkillSelectMenu.If([&](DropDown &menu) { menu.SetOptions(std::move(options)); });
}

void SkillFilterSection::SetSkillIndexButton(int index)
{
	SkillIndexButton.If([=](TavroButton &button) { button.SetLabelText(TavroString::Format("{0}번 스킬", index + 1)); });
}

void SkillFilterSection::SetAttributeButton(SkillAttributeType attributeType)
{
	if(!AttributeButton)
		return;
	AttributeButton->SetButtonSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(attributeType));
	// An attribute without a text leaves the label as it is.
	if(const std::string label = TextDataManager::GetAttributeFilterText(uint32_t(attributeType)); !label.empty())
		SetText(AttributeButton->Owner().Below<TavroText>(), label);
}

void SkillFilterSection::OnClickAttributeButton()
{
	SetActive(AttributeFilter, true);
}

void SkillFilterSection::OnAttributeChanged(int index)
{
	_attributeFilter = SkillAttributeType(index);
	SetAttributeButton(_attributeFilter);
	SetSkillSelectOptions();
}

void SkillFilterSection::OnFilterTextChanged()
{
	std::istringstream words(SkillFilterInput ? Small(SkillFilterInput->Text()) : "");
	// Splits at white space: "Fire bolt" becomes "fire" and "bolt", which must both occur, in any
	// order.
	_filterTexts.assign(std::istream_iterator<std::string>(words), {});
	SetSkillSelectOptions();
}

} // namespace Tavro
