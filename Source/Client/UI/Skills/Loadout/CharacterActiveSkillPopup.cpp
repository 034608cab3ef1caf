/*
 * Wraps an ActiveSkillSection in a popup: it starts the section with unsaved changes dropped,
 * forwards button clicks and runs the caller's callback on closing, or on destruction where there
 * is no ModalPopup.
 */
#include "CharacterActiveSkillPopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"

namespace Tavro {

DESCRIBE(CharacterActiveSkillPopup, Component, SkillSection, OnClickAttributeInfoButton, OnClickPresetButton, OnClickHelpButton)

void CharacterActiveSkillPopup::OnCreate()
{
	const Ref<ModalPopup> modal = Owner().Get<ModalPopup>();
	// Remembered for OnDestroy, which has to know whether OnClose was hooked up.
	_hasModal = bool(modal);
	if(modal)
		modal->OnClosed.Add({this, [this](ModalPopup &) { OnClose(); }});
}

void CharacterActiveSkillPopup::OnDestroy()
{
	CombatSettingManager::Instance().ClearTempCombatSetting(CombatSettingType::MyOwn);
	// Without a `ModalPopup`, `OnClose` has not run.
	if(!_hasModal)
		std::exchange(_callback, {})();
}

void CharacterActiveSkillPopup::Invalidate(TavroType::FunctionNoParam callback)
{
	_callback = std::move(callback);
	SkillSection.If([](ActiveSkillSection &section) {
		// OnEnter comes first, so that the section draws the loadout without earlier unsaved
		// changes.
		section.OnEnter();
		section.InvalidateSkill();
	});
}

void CharacterActiveSkillPopup::OnClose()
{
	SkillSection.If([](ActiveSkillSection &section) { section.OnExit(); });
	// Taken out before it runs, so it can't run twice. The section has dropped its changes by
	// then.
	std::exchange(_callback, {})();
}

void CharacterActiveSkillPopup::OnClickAttributeInfoButton()
{
	SkillSection.If([](ActiveSkillSection &section) { section.OnClickAttributeInfoButton(); });
}

void CharacterActiveSkillPopup::OnClickPresetButton()
{
	SkillSection.If([](ActiveSkillSection &section) { section.OnClickPresetButton(); });
}

void CharacterActiveSkillPopup::OnClickHelpButton()
{
	ShowHelp("lang.character.active.desc.info");
}

} // namespace Tavro
