#pragma once

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/RedDot/TerritoryNotiElm.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// The red dot on a button or a tab: there while anything that it watches waits for the player. One that is cleared by
/// clicking comes back only with something new.
class RedDotWidget : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	/// This one and no other.
	void MonitorTag(RedDotTag tag);
	void SetClickToClear() { ClickToClear = true; }
	void ResetClickToClear() { ClickToClear = false; }
	/// Of the marker at the screen's edge, by the name of a facility's short-cut.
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
