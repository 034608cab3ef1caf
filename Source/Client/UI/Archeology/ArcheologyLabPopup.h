#pragma once

#include "Client/UI/Widgets/Buttons/TaggedTabButton.h"

namespace Tavro {

class EnhanceSection;
class ExplorerSection;
class ResearchSection;

/// The archeology lab, with three tabs: explorations find antiques, research turns antiques into relics, and duplicates promote
/// relics.
class ArcheologyLabPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Opens the explorations tab.
	void Invalidate();
	void OnExplorerTab(bool set);
	void OnResearchTab(bool set);
	void OnEnhanceTab(bool set);
	void OnInfoButton();
	void OnCloseButton();

	Ref<TaggedTabButton> TabExplorer, TabResearch, TabEnhance;
	Ref<Tavro::ExplorerSection> ExplorerSection;
	Ref<Tavro::ResearchSection> ResearchSection;
	Ref<Tavro::EnhanceSection> EnhanceSection;

private:
	template <class T> void ShowSection(const Ref<T> &section, bool set);
};

} // namespace Tavro
