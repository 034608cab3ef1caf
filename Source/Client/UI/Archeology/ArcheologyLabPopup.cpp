/*
 * Switches the lab between its sections, one visible at a time. Invalidate ties each tab to its
 * handler, and the handlers pass their section to ShowSection, which hides the others and fills
 * the chosen one.
 */
#include "ArcheologyLabPopup.h"

#include "Client/Managers/SoundManager.h"
#include "Client/UI/Archeology/EnhanceSection.h"
#include "Client/UI/Archeology/ExplorerSection.h"
#include "Client/UI/Archeology/ResearchSection.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(ArcheologyLabPopup, Component, TabExplorer, TabResearch, TabEnhance, ExplorerSection, ResearchSection, EnhanceSection,
         OnInfoButton, OnCloseButton)

void ArcheologyLabPopup::OnCreate()
{
	SoundManager::Instance().PlaySound("Snd_UI_List_Archaeology");
}

// Does nothing for a tab that is turned off, because the one turned on also hides the other
// sections. A section is filled again on each visit, not once for the whole popup.
template <class T> void ArcheologyLabPopup::ShowSection(const Ref<T> &section, bool set)
{
	if(!set)
		return;
	SetActive(ExplorerSection, section == ExplorerSection);
	SetActive(ResearchSection, section == ResearchSection);
	SetActive(EnhanceSection, section == EnhanceSection);
	Fill(section);
}

void ArcheologyLabPopup::Invalidate()
{
	const auto bind = [this](const Ref<TaggedTabButton> &tab, Key caption, void (ArcheologyLabPopup::*onTab)(bool)) {
		Fill(tab, Lang(caption), nullptr, Callback<bool>(this, [=, this](bool set) { (this->*onTab)(set); }));
	};
	bind(TabExplorer, "lang.archeology.explore", &ArcheologyLabPopup::OnExplorerTab);
	bind(TabResearch, "lang.archeology.study", &ArcheologyLabPopup::OnResearchTab);
	bind(TabEnhance, "lang.archeology.upgrade", &ArcheologyLabPopup::OnEnhanceTab);
	// The tab is set silently because the handler is called directly below; with a notification
	// the section could be filled twice.
	TabExplorer.If([](TaggedTabButton &tab) { tab.SetIsOnWithoutNotify(true); });
	OnExplorerTab(true);
}

void ArcheologyLabPopup::OnExplorerTab(bool set)
{
	ShowSection(ExplorerSection, set);
}

void ArcheologyLabPopup::OnResearchTab(bool set)
{
	ShowSection(ResearchSection, set);
}

void ArcheologyLabPopup::OnEnhanceTab(bool set)
{
	ShowSection(EnhanceSection, set);
}

void ArcheologyLabPopup::OnInfoButton()
{
	// The help follows the tab that is on. The text on upgrades is also the fallback when neither
	// of the first two tabs is there and on.
	if(TabExplorer && TabExplorer->IsOn())
		ShowHelp("lang.archeologylab.desc.archeology.info");
	else if(TabResearch && TabResearch->IsOn())
		ShowHelp("lang.archeologylab.desc.study.info");
	else
		ShowHelp("lang.archeologylab.desc.upgrade.info");
}

void ArcheologyLabPopup::OnCloseButton()
{
	ClosePopupOf(*this);
}

} // namespace Tavro
