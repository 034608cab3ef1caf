#pragma once

#include "Client/UI/Widgets/Buttons/RedDotView.h"

namespace Tavro {

/// The red dot for auto hunting being available again. The seen state is kept on the device.
class AutoHuntingRedDot : public RedDotView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override { UpdateState(); }

	static constexpr const char *AutoHuntingKey = "AutoHuntingClickResetTimestamp";
	std::string RedDotKey() const override { return AutoHuntingKey; }
	void LoadState() override;
	/// Marks it as seen.
	void SaveState() override;
	void UpdateState();
	/// Whether the dot would be shown, for screens without this button.
	static bool IsNew();

private:
	uint64_t _clickResetTimestamp = 0;
};

} // namespace Tavro
