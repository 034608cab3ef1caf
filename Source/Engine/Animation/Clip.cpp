/*
 * Reads clips from XML and plays them on objects. A Clip is the shared, constant description:
 * tracks of curves and timed calls. A ClipRun belongs to one playback: its constructor resolves
 * each track to an object and, where needed, a component and field, and with a fade also records
 * the values to blend from. Advance then moves the time, lets Show and Apply evaluate the curves
 * and write the results, and finally fires the calls that were passed. Show alone changes the pose
 * without calls.
 */
#include "Engine/Animation/Clip.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/FigureBody.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace Tavro {

namespace {

constexpr struct {
	std::string_view Name;
	Clip::Change Change;
	/// How many values a key may have.
	size_t Least, Most;
} CHANGES[] = {{"Move", Clip::Change::Move, 2, 3}, {"Scale", Clip::Change::Scale, 1, 3},
               {"Turn", Clip::Change::Turn, 1, 3}, {"Fade", Clip::Change::Fade, 1, 1},
               {"Tint", Clip::Change::Tint, 4, 4}, {"Switch", Clip::Change::Switch, 1, 1},
               {"Set", Clip::Change::Set, 1, 4},   {"Posture", Clip::Change::Posture, 0, 0}};

// The order matters: curve i of a Posture track belongs to PARTS[i], in ReadTrack as well as in
// Read and Write.
constexpr struct {
	const char *Name;
	float Posture::*Part;
} PARTS[] = {{"push", &Posture::Push}, {"lift", &Posture::Lift},   {"step", &Posture::Step},   {"bend", &Posture::Bend},
             {"sway", &Posture::Sway}, {"reach", &Posture::Reach}, {"raise", &Posture::Raise}, {"stretch", &Posture::Stretch},
             {"flap", &Posture::Flap}, {"fall", &Posture::Fall}};

Clip::Track ReadTrack(const pugi::xml_node &element)
{
	const auto *kind =
	    std::ranges::find(CHANGES, std::string_view(element.name()), &std::remove_cvref_t<decltype(CHANGES[0])>::Name);
	if(kind == std::end(CHANGES))
		throw std::runtime_error("no such change");
	Clip::Track track{kind->Change, element.attribute("of").value(), element.attribute("field").value(), {}};
	if(track.Change == Clip::Change::Posture) {
		// A part without an attribute gets a single key with its default, so that there is one
		// curve for each entry of PARTS. A Posture track therefore sets all parts, not just those
		// it names.
		for(const auto &part : PARTS)
			if(const auto words = element.attribute(part.Name))
				ReadValue(track.Curves.emplace_back(), words.value());
			else
				track.Curves.push_back({{{0, Posture().*part.Part}}});
		return track;
	}
	ReadValue(track.Curves, element.attribute("keys").value());
	// Write depends on these limits; for Move it uses v[0] and v[1] without looking at the size.
	if(track.Curves.size() < kind->Least || track.Curves.size() > kind->Most)
		throw std::runtime_error("another number of values in its keys");
	// A switch is not interpolated.
	if(track.Change == Clip::Change::Switch)
		for(Curve::Key &key : track.Curves[0].Keys)
			key.IsHeld = true;
	return track;
}

} // namespace

Clip::Clip(const TemplateFile &file, const pugi::xml_node &element)
    : Name(element.attribute("name").value()), Speed(element.attribute("speed").as_float(1)),
      Loop(element.attribute("loop").as_bool())
{
	for(const pugi::xml_node child : element.children())
		try {
			if(child.type() != pugi::node_element)
				continue;
			if(std::string_view(child.name()) == "Call") {
				Calls.push_back({child.attribute("at").as_float(), {}});
				Calls.back().Do.Words = child.attribute("do").value();
				// A call after the last key lengthens the clip, so that the clip does not end
				// before it.
				Length = std::max(Length, Calls.back().At);
				continue;
			}
			Tracks.push_back(ReadTrack(child));
			for(const Curve &curve : Tracks.back().Curves)
				Length = std::max(Length, curve.Length());
		}
		catch(const std::exception &error) {
			file.Report(child, std::string(child.name()) + ": " + error.what());
		}
	// An explicit length wins, even if it is shorter than the keys.
	Length = element.attribute("length").as_float(Length);
	// Stable, so that calls at the same time fire in the order in which they are written.
	std::ranges::stable_sort(Calls, {}, &Call::At);
}

ClipRun::ClipRun(std::shared_ptr<const Tavro::Clip> clip, Object &on, float fade) : _clip(std::move(clip)), _on(on), _fade(fade)
{
	for(const Clip::Track &track : _clip->Tracks) {
		Target target{&track, track.Of.empty() ? Ref<Object>(on) : on.Child(track.Of), {}, nullptr, {}};
		// Child did not find it, so the first descendant with this name is taken.
		if(!target.object && !track.Of.empty())
			for(const Ref<Object> &below : on.AllBelow<Object>(true))
				if(!target.object && below->Name == track.Of)
					target.object = below;
		if(!target.object || !target.Find())
			continue;
		// Must happen before the first Apply, which overwrites these values.
		if(fade > 0)
			target.Read(target.from);
		_targets.push_back(std::move(target));
	}
}

/// The component and the field that the track changes, where it changes one.
bool ClipRun::Target::Find()
{
	using Change = Clip::Change;
	if(track->Change != Change::Tint && track->Change != Change::Set && track->Change != Change::Posture)
		return true;
	const size_t dot = track->Field.find('.');
	const std::string of = dot == std::string::npos ? "" : track->Field.substr(0, dot);
	// Without a dot, `dot + 1` wraps around to 0 and the whole text is the name. "Image.Amount"
	// splits into the component Image and the field Amount.
	const std::string name = track->Change == Change::Tint ? "Color" : track->Field.substr(dot + 1);
	for(const auto &one : object->Components()) {
		if(track->Change == Change::Posture ? !dynamic_cast<FigureBody *>(one.get())
		                                    : !of.empty() && ComponentClass::Of(*one).name != of)
			continue;
		// Stays null for a Posture, which is read and written through the FigureBody itself.
		field = ComponentClass::DescriptionOf(*one).FindField(name);
		if(!field && track->Change != Change::Posture)
			continue;
		component = *one;
		return true;
	}
	return false;
}

// Gives the values in the order in which Write takes them, because Apply blends them index by
// index.
void ClipRun::Target::Read(std::vector<float> &values) const
{
	auto take = [&](std::initializer_list<float> all) { values.assign(all); };
	const Object &o = *object;
	switch(track->Change) {
	case Clip::Change::Move: {
		const Vec3 at = o.IsInterface() ? Vec3(o.Offset) : o.LocalPosition();
		return take({at.x, at.y, at.z});
	}
	case Clip::Change::Scale: {
		const Vec3 scale = o.LocalScale();
		return take({scale.x, scale.y, scale.z});
	}
	case Clip::Change::Turn:
		// One curve turns about z alone, so the value to blend from must be z and not x.
		if(track->Curves.size() == 1)
			return take({o.LocalEuler().z});
		return take({o.LocalEuler().x, o.LocalEuler().y, o.LocalEuler().z});
	case Clip::Change::Fade:
		return take({o.Alpha});
	case Clip::Change::Switch:
		return take({float(o.IsActiveSelf())});
	case Clip::Change::Posture:
		values.clear();
		for(const auto &part : PARTS)
			values.push_back(static_cast<const FigureBody &>(*component).Look.Posture.*part.Part);
		return;
	case Clip::Change::Tint:
	case Clip::Change::Set:
		if(const auto *number = field->As<float>(component.Get()))
			return take({*number});
		if(const auto *color = field->As<Color>(component.Get()))
			return take({float(color->r), float(color->g), float(color->b), float(color->a)});
		if(const auto *point = field->As<Vec2>(component.Get()))
			return take({point->x, point->y});
		if(const auto *whole = field->As<int>(component.Get()))
			return take({float(*whole)});
		if(const auto *flag = field->As<bool>(component.Get()))
			return take({float(*flag)});
		// A field of another type has nothing to blend from, and Write leaves it alone too.
		values.clear();
	}
}

void ClipRun::Target::Write(const std::vector<float> &v) const
{
	Object &o = *object;
	// Repeats the last value for missing ones: a Scale with the single value .6 becomes .6 on all
	// three axes. With two values, z is 1 instead.
	auto at = [&](size_t i) { return v[std::min(i, v.size() - 1)]; };
	auto color = [&] {
		// Clamped before rounding, so that the result fits a byte: 254.7 becomes 255, and 300 does
		// too.
		auto part = [&](size_t i) { return uint8_t(std::clamp(at(i), 0.f, 255.f) + .5f); };
		return Color{part(0), part(1), part(2), part(3)};
	};
	switch(track->Change) {
	case Clip::Change::Move:
		if(o.IsInterface())
			o.Offset = {v[0], v[1]};
		else
			o.SetLocalPosition({v[0], v[1], v.size() > 2 ? v[2] : 0});
		return;
	case Clip::Change::Scale:
		return o.SetLocalScale({v[0], at(1), v.size() == 2 ? 1 : at(2)});
	case Clip::Change::Turn:
		return o.SetLocalEuler(v.size() == 3 ? Vec3(v[0], v[1], v[2]) : Vec3(0, 0, v[0]));
	case Clip::Change::Fade:
		o.Alpha = v[0];
		return;
	case Clip::Change::Switch:
		// During a fade the value lies between 0 and 1, so an inactive object that is switched on
		// appears only after half of the fade.
		return o.SetActive(v[0] > .5f);
	case Clip::Change::Posture:
		for(size_t i = 0; i < v.size(); ++i)
			static_cast<FigureBody &>(*component).Look.Posture.*PARTS[i].Part = v[i];
		return;
	case Clip::Change::Tint:
	case Clip::Change::Set:
		if(auto *number = field->As<float>(component.Get()))
			*number = v[0];
		else if(auto *whole = field->As<int>(component.Get()))
			*whole = int(std::lround(v[0]));
		else if(auto *flag = field->As<bool>(component.Get()))
			*flag = v[0] > .5f;
		else if(auto *point = field->As<Vec2>(component.Get()))
			*point = {v[0], at(1)};
		else if(auto *tint = field->As<Color>(component.Get()))
			*tint = color();
	}
}

void ClipRun::Apply(float time)
{
	const float share = _fade > 0 ? Clamp(_passed / _fade) : 1;
	for(const Target &target : _targets) {
		// A null component is fine, since most changes work on the object itself; one that was
		// found but is gone skips the target.
		if(!target.object || (!target.component.IsNull() && !target.component))
			continue;
		_values.clear();
		for(const Curve &curve : target.track->Curves)
			_values.push_back(curve.At(time));
		// With .05 of a .2 second fade passed, the share is .25, and a value going from 10 to 20
		// is written as 12.5.
		if(share < 1)
			for(size_t i = 0; i < std::min(_values.size(), target.from.size()); ++i)
				_values[i] = target.from[i] + (_values[i] - target.from[i]) * share;
		target.Write(_values);
	}
}

void ClipRun::Show(double time)
{
	_time = time;
	const double length = _clip->Length;
	// Only the applied time is wrapped or capped; _time keeps counting. At 5 seconds, a clip of 2
	// seconds shows time 1 if it loops and time 2 if not.
	Apply(float(_clip->Loop && length > 0 ? std::fmod(time, length) : std::min(time, length)));
}

void ClipRun::Advance(float seconds)
{
	// -1 lets the first Advance, even one by 0 seconds, fire the calls at time 0.
	const double from = _hasBegun ? _time : -1;
	_hasBegun = true;
	// The fade ignores the clip's own speed and also proceeds when time runs backwards.
	_passed += std::abs(seconds);
	Show(_time + seconds * _clip->Speed);
	// Comes after Show, so that the calls see the new pose. They may replace this run in its
	// player, so the caller has to keep it alive meanwhile.
	CallBetween(from, _time);
}

void ClipRun::CallBetween(double from, double to)
{
	const double length = _clip->Loop ? _clip->Length : 0;
	// Starts with the loop that contains `from`. With a length of 2, from 3.9 to 4.3, a call at .1
	// is tried at 2.1 and fires at 4.1.
	for(double start = length > 0 && from > 0 ? std::floor(from / length) * length : 0; start <= to; start += length) {
		// `from` is excluded and `to` included, so that adjoining frames do not fire a call twice.
		// The object is tested each time because an earlier call may have destroyed it.
		for(const Clip::Call &call : _clip->Calls)
			if(const double at = start + call.At; at > from && at <= to && _on)
				World::Guard(call.Do.Words.c_str(), [&] { Make(call); });
		// Without a loop length, `start` would never grow.
		if(length <= 0)
			break;
	}
}

void ClipRun::Make(const Clip::Call &call)
{
	// Objects may share clips without handling all of their calls.
	static std::set<std::string> known;
	// Warns once for the same words, whichever clip or object they come from.
	if(!call.Do.TryCall(*_on) && known.insert(call.Do.Words).second)
		World::Warn("nobody hears " + call.Do.Words + " of the clip " + _clip->Name);
}

} // namespace Tavro
