#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Image.h"
#include "Utils/DateTime.h"

namespace Tavro {

/// Says how long it is until a moment, or since one, in one rounded unit. Moments are epoch milliseconds, 0 is none. It
/// does not count by itself: whoever owns it calls it again.
class RemainTime : public Component {
public:
	void Describe(Description &d) override;

	/// Until something expires. Without a moment the label hides.
	void Invalidate(uint64_t expireTimestamp);
	void InvalidateElapse(uint64_t timestamp);
	/// Until a dungeon opens again, and while one is open.
	void InvalidateRespawn(uint64_t expireTimestamp) { ShowLeft(expireTimestamp, "lang.instance.dungeon.respawn.time"); }
	void InvalidateLeft(uint64_t expireTimestamp) { ShowLeft(expireTimestamp, "lang.instance.dungeon.left.time"); }

	Ref<Image> Background;
	Ref<TavroText> Caption;
	/// `Invalidate` shows the time since the moment.
	bool ElapseType = false;

private:
	void ShowLeft(uint64_t timestamp, const std::string &key);
	/// The texts of a kind end in ".min", ".hr" and ".day".
	void ShowSpan(TimeSpan span, const std::string &key);
	void Show(const std::string &text, Color background);

	static constexpr Color Normal{0, 0, 0, 153}, None{0, 153, 0, 166};
};

} // namespace Tavro
