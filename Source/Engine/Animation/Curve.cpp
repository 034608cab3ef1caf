/*
 * Reads keyframe text into curves and evaluates them. A key may hold several values, and each goes
 * to a curve of its own with the same times. At relies on the order of the keys, which ReadValue
 * enforces.
 */
#include "Engine/Animation/Curve.h"

#include "Engine/Objects/Values.h"

#include <algorithm>

namespace Tavro {

float Curve::SlopeAt(size_t key) const
{
	// Flat at both ends, so that the motion starts and stops gently.
	if(key == 0 || key + 1 >= Keys.size())
		return 0;
	const Key &last = Keys[key - 1], &here = Keys[key], &next = Keys[key + 1];
	const float before = (here.Value - last.Value) / std::max(1e-5f, here.Time - last.Time);
	const float after = (next.Value - here.Value) / std::max(1e-5f, next.Time - here.Time);
	// A monotone spline: the slope is 0 at an extremum, and it never overshoots a key.
	return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

float Curve::At(float time) const
{
	if(Keys.empty())
		return 0;
	// Finds the first key later than `time`. Of two keys at the same time the second therefore
	// counts, which makes a jump, and `length` below is above 0.
	const auto next = std::find_if(Keys.begin(), Keys.end(), [time](const Key &key) { return time < key.Time; });
	if(next == Keys.begin() || next == Keys.end())
		return next == Keys.end() ? Keys.back().Value : next->Value;
	const Key &from = next[-1];
	const float length = next->Time - from.Time, t = (time - from.Time) / length;
	// Hold and ease belong to the key at the end of the interval.
	if(next->IsHeld)
		return from.Value;
	if(next->Ease != Ease::Default)
		return from.Value + (next->Value - from.Value) * Eased(next->Ease, t);
	const size_t i = size_t(next - Keys.begin());
	const float t2 = t * t, t3 = t2 * t;
	// A cubic Hermite spline; with both slopes 0, a quarter of the way from 0 to 1 gives .15625.
	return from.Value + (next->Value - from.Value) * (3 * t2 - 2 * t3) +
	       length * ((t3 - 2 * t2 + t) * SlopeAt(i - 1) + (t3 - t2) * SlopeAt(i));
}

/// "true", a number, or a colour, which is four numbers.
static void AddValues(std::vector<float> &values, const std::string &word)
{
	if(word == "true" || word == "false")
		return values.push_back(word == "true");
	if(word.find_first_not_of("-.0123456789e") == word.npos)
		return ReadValue(values.emplace_back(), word);
	Color color;
	ReadValue(color, word);
	for(uint8_t part : {color.r, color.g, color.b, color.a})
		values.push_back(part);
}

void ReadValue(std::vector<Curve> &curves, const std::string &text)
{
	curves.clear();
	// `<=` also visits the empty part of an empty text or after a trailing comma, which is then
	// rejected.
	for(size_t start = 0; start <= text.size();) {
		const size_t end = std::min(text.find(',', start), text.size());
		const std::string part = text.substr(start, end - start);
		std::vector<std::string> words = SplitWords(part);
		if(words.size() < 2)
			Unreadable(part, "a time and a value");
		Curve::Key key;
		ReadValue(key.Time, words[0]);
		// The letter test keeps a plain number from being taken for an ease.
		if(const auto ease = NamesOf<Ease>().Parse(words.back(), true);
		   words.back() == "hold" || (ease && isalpha(words.back()[0]))) {
			key.IsHeld = words.back() == "hold";
			key.Ease = Ease(ease.value_or(0));
			words.pop_back();
		}
		std::vector<float> values;
		for(size_t i = 1; i < words.size(); ++i)
			AddValues(values, words[i]);
		if(start == 0)
			curves.resize(values.size());
		// Must precede the next test, which needs curves[0]; a key with only a time and an ease
		// has no values.
		if(values.size() != curves.size() || values.empty())
			Unreadable(part, "as many values as in the first key");
		// Equal times are allowed.
		if(!curves[0].Keys.empty() && key.Time < curves[0].Length())
			Unreadable(part, "later than the key before");
		for(size_t i = 0; i < values.size(); ++i) {
			key.Value = values[i];
			curves[i].Keys.push_back(key);
		}
		start = end + 1;
	}
}

void ReadValue(Curve &value, const std::string &text)
{
	std::vector<Curve> curves;
	ReadValue(curves, text);
	if(curves.size() != 1)
		Unreadable(text, "a curve of single numbers");
	value = std::move(curves[0]);
}

} // namespace Tavro
