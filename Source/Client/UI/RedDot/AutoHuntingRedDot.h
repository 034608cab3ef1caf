#pragma once

#include "Client/UI/Widgets/Buttons/RedDotView.h"

namespace Tavro {

/// Auto hunting can be used again, and the player has not been there since. What he has seen is kept on the device.
class AutoHuntingRedDot : public RedDotView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override { UpdateState(); }

	static constexpr const char *AutoHuntingKey = "AutoHuntingClickResetTimestamp";
	std::string RedDotKey() const override { return AutoHuntingKey; }
	void LoadState() override;
	/// The player has seen it.
	void SaveState() override;
	void UpdateState();
	/// The same for those who have no button.
	static bool IsNew();

private:
	uint64_t _clickResetTimestamp = 0;
};

} // namespace Tavro
