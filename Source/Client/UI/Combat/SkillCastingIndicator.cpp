#include "SkillCastingIndicator.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(SkillCastingIndicator, TavroView, Icon, IconCut0, IconCut1, SkillName, ManaCost, ManaGroup, ImmuneIndicator, OnClick)

void SkillCastingIndicator::Clear()
{
	for(const auto &text : {SkillName, ManaCost})
		text.If([](TavroText &label) { label.SetText(""); });
	for(const auto &icon : {Icon, IconCut0, IconCut1})
		icon.If([](TavroImage &image) { image.Hide(); });
	SetActive(ImmuneIndicator, false);
}

void SkillCastingIndicator::Invalidate(uint64_t uid)
{
	_uid = uid;
	Invalidate();
}

void SkillCastingIndicator::Invalidate()
{
	if(!_uid)
		return;
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(_uid);
	if(const auto *skill = GameDataManager::GetData<GameData::SkillInfoSpec>(item ? item->SkillUid() : _uid))
		Invalidate(skill->IconName(), skill->name(), int(skill->ManaCost()), skill->IsImmune());
}

void SkillCastingIndicator::Invalidate(const std::string &iconName, const std::string &skillName, int manaCost, bool isImmune)
{
	Clear();
	SkillName.If([&](TavroText &label) { label.SetText(skillName); });
	SetActive(ManaGroup, manaCost > 0);
	ManaCost.If([=](TavroText &label) { label.SetText(manaCost > 0 ? std::to_string(manaCost) : ""); });
	if(!iconName.empty())
		for(const auto &icon : {Icon, IconCut0, IconCut1})
			icon.If([&](TavroImage &image) {
				image.Show();
				image.SetIcon(iconName);
			});
	SetActive(ImmuneIndicator, isImmune);
}

void SkillCastingIndicator::OnClick()
{
	if(_uid)
		PopUp<SkillTooltip>(_uid, 1);
}

} // namespace Tavro
