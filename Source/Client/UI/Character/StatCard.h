#pragma once

#include "Client/UI/Screens/Rows.h"

#include <messages.h>

namespace Tavro {

class Animator;
class TavroImage;
class TavroText;

/// A card that offers a stat or a passive skill for one talent point. It can be pressed once.
class StatCard : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(GameData::StatType type, uint32_t value);
	/// Offers a passive skill.
	void Invalidate(uint64_t skillUid);
	void Selected() { DoAnimation(AnimSelect); }
	void Abandoned() { DoAnimation(AnimFade); }
	/// Hides the card once its clip has played, after 2 seconds at the latest.
	void Deactivate();
	void OnClick();

	Ref<TavroImage> Icon;
	Ref<TavroText> Title, Stat;
	Ref<Animator> CardAnimator;
	Callback<> ClickCallback;

private:
	static constexpr const char *AnimSelect = "Select", *AnimFade = "Fade", *AnimReset = "Reset";

	/// Only `AnimReset` leaves the card pressable.
	void DoAnimation(const char *trigger);
	void SetPressable(bool pressable);
	Routine HideAfterClip();

	/// The trigger that was set last.
	const char *_currentState = nullptr;
	bool _enabled = false;
};

/// The cards offered for the next talent point. Make it a member of the screen that offers them.
class CardOffer {
public:
	/// The seconds between a pick and the next offer, while the card animations play.
	static constexpr float PickTime = 1;

	/// Makes up to one card per place. `show` fills the card with an index; `onPick` receives the index of the picked card.
	void Deal(const Ref<StatCard> &prefab, const std::vector<Ref<Object>> &places, int count,
	          const std::function<void(StatCard &, int)> &show, const Callback<int> &onPick);
	void Clear(const Ref<StatCard> &prefab = {}) { _cards.Clear(prefab); }

private:
	void Pick(int index);

	Rows<StatCard> _cards;
};

/// A stat's name with a number of points.
class StatTag : public Component {
public:
	void Describe(Description &d) override;
	/// Shows unconfirmed points as "+2"; nothing for 0.
	void Invalidate(GameData::StatType type, uint32_t value);
	/// Shows spent points.
	void InvalidateReset(GameData::StatType type, uint32_t value);

	Ref<TavroImage> Icon;
	Ref<TavroText> Name, Value;
};

} // namespace Tavro
