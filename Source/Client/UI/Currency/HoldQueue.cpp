/*
 * Counts the steps of a held button and books their cost in `_spent`, so that each further step is
 * checked against what the earlier ones leave. After a request, further repeats, releases and
 * cancels do nothing until `Reset`.
 */
#include "HoldQueue.h"

#include "Client/UI/Currency/CurrencyButton.h"

namespace Tavro {

void HoldQueue::Repeat(const Ref<CurrencyButton> &button)
{
	if(_isSent)
		return;
	_isHeld = true;
	if(TryStep && TryStep())
		return;
	button.If([](CurrencyButton &held) { held.CancelTouch(); });
	Release();
}

void HoldQueue::Release()
{
	if(!_steps)
		return Cancel();
	// The flag is set before the call, so a release that follows the one from `Repeat` sends
	// nothing more.
	if(!std::exchange(_isSent, true) && Send)
		Send(_steps);
}

void HoldQueue::Cancel()
{
	// The wait indicator also ends the press on the button.
	if(_isSent || !_isHeld)
		return;
	Reset();
	if(Restore)
		Restore();
}

void HoldQueue::Reset()
{
	_spent.clear();
	_steps = 0;
	_isHeld = _isSent = false;
}

int64_t HoldQueue::Left(GameData::CurrencyType type, uint64_t itemUid) const
{
	const auto spent = _spent.find({type, itemUid});
	return PriceView::GetOwned(type, itemUid) - (spent == _spent.end() ? 0 : spent->second);
}

bool HoldQueue::CanPay(const std::vector<Amount> &cost) const
{
	// An item may occur twice in a price.
	decltype(_spent) sums;
	return std::ranges::all_of(cost, [&](const Amount &amount) {
		// With 5 left, two entries of 3 for one item fail: the first sum is 3, the second 6.
		return amount.Count <= 0 || (sums[{amount.Type, amount.Uid}] += amount.Count) <= Left(amount.Type, amount.Uid);
	});
}

bool HoldQueue::Add(const std::vector<Amount> &cost)
{
	if(!CanPay(cost))
		return false;
	for(const Amount &amount : cost)
		_spent[{amount.Type, amount.Uid}] += amount.Count;
	++_steps;
	return true;
}

} // namespace Tavro
