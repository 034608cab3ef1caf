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

/// Batches the repeats of a held pay button: each repeat only previews one more step, and one request is sent when the finger
/// lifts or the next step is unaffordable. Sliding off the button cancels all steps.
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
	/// Sends the request for this many steps. The screen must call `Reset` afterwards, whatever the outcome.
	std::function<void(uint32_t)> Send;
	/// Called when a hold ends without a request: the screen drops its preview.
	std::function<void()> Restore;

	void Repeat(const Ref<CurrencyButton> &button);
	void Release();
	void Cancel();
	/// Clears the queue and the pending request's flag.
	void Reset();

	/// Queues one more step, if what the earlier steps leave can pay for it.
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
