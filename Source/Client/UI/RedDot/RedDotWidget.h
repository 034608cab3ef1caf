#pragma once

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/RedDot/TerritoryNotiElm.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// The red dot on a button or a tab: shown while any of its tags is set. One that is cleared by clicking returns only after a
/// newer change.
class RedDotWidget : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	/// Monitors only this tag.
	void MonitorTag(RedDotTag tag);
	void SetClickToClear() { ClickToClear = true; }
	void ResetClickToClear() { ClickToClear = false; }
	/// Sets the icon of the marker at the screen's edge, by the name of a facility's short-cut.
	void SetEmblem(const std::string &shortcut);
	void ShowRedDot(bool show);

	Ref<Image> RedDot;
	Ref<TerritoryNotiElm> NotiElem;
	bool ClickToClear = false;
	std::vector<RedDotTag> MonitorTags;

private:
	/// Shows the dot by the manager's present statuses.
	void UpdateTagStatus();
	void OnInteract();

	uint64_t _clickTimestamp = 0;
};

} // namespace Tavro
