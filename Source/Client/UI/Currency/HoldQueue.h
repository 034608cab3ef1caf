#pragma once

#include "Engine/Objects/Ref.h"

#include <functional>
#include <map>
#include <vector>

namespace Tavro {

class CurrencyButton;
namespace GameData {
enum CurrencyType : int;
}

/// A pay button that is held: each repeat only shows one more step, and the server is asked once, when the finger lifts or
/// the next step can't be paid. A finger that slides off takes everything back.
///
/// It is a member of its screen. The part `HoldButton` calls the screen's `OnRepeatButton`, `OnRepeatEnd` and
/// `OnRepeatCanceled`, which hand on to `Repeat`, `Release` and `Cancel`; the button's disabled callback is `Release`, too.
class HoldQueue {
public:
	/// Of a currency; of an item, it is `Currency_Uid` with its uid.
	struct Amount {
		GameData::CurrencyType Type;
		uint64_t Uid;
		int64_t Count;
	};

	/// Queues the next step with `Add`, and shows it. False ends the hold with what is queued then.
	std::function<bool()> TryStep;
	/// Asks for so many steps. Whatever comes of it, the screen calls `Reset` then.
	std::function<void(uint32_t)> Send;
	/// A hold is over and nothing was sent: the screen shows again what is true.
	std::function<void()> Restore;

	void Repeat(const Ref<CurrencyButton> &button);
	void Release();
	void Cancel();
	/// Nothing is queued, and nothing under way.
	void Reset();

	/// One more step, when what the former ones have left is enough for it.
	bool Add(const std::vector<Amount> &cost);
	bool CanPay(const std::vector<Amount> &cost) const;
	/// What the player would have after the queued steps.
	int64_t Left(GameData::CurrencyType type, uint64_t itemUid = 0) const;
	uint32_t Steps() const { return _steps; }
	bool IsSent() const { return _isSent; }

private:
	std::map<std::pair<GameData::CurrencyType, uint64_t>, int64_t> _spent;
	uint32_t _steps = 0;
	bool _isHeld = false, _isSent = false;
};

} // namespace Tavro
