#pragma once

#include "Engine/Animation/Curve.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"
#include "Engine/Templates/TemplateFile.h"

namespace Tavro {

/// A short animation of an object and its descendants, written in Content/Animations:
///   <Clip name="ani_balloon_open" length=".3">
///     <Scale keys="0 .6, .2 1.05, .3 1"/>              of the object itself
///     <Fade of="Text" keys="0 0, .3 1"/>               of the object below it that has this name or path
///     <Switch of="Star" keys="0 false, .2 true"/>
///     <Set field="Image.Amount" of="Bar" keys="0 0, .3 1 OutQuad"/>
///     <Call at=".3" do="ShowFinished"/>                the nearest component, from the object upwards, that has it
///   </Clip>
/// There are also `Move` (the offset from the layout's position; for a 3D object, the position relative to its parent), `Turn`
/// (degrees; for a 3D object, about x, y and z), `Tint` (the colour of an image or label) and `Posture`, which bends a figure:
/// each of its attributes is a curve, as in <Posture lift="0 0, .2 .1, .4 0" bend="0 0, .4 .2"/>. A clip ends with its last key
/// unless it has a length; `loop="true"` repeats it.
class Clip {
public:
	static constexpr const char *Element = "Clip";
	Clip(const TemplateFile &file, const pugi::xml_node &element);

	enum class Change { Move, Scale, Turn, Fade, Tint, Switch, Set, Posture };
	struct Track {
		Clip::Change Change;
		/// Name or path of the target below the playing object; empty for that object itself.
		std::string Of;
		/// "Amount", or "Image.Amount" where several components have one.
		std::string Field;
		std::vector<Curve> Curves;
	};
	struct Call {
		float At;
		Binding Do;
	};

	std::string Name;
	float Length = 0, Speed = 1;
	bool Loop = false;
	std::vector<Track> Tracks;
	/// Sorted by time.
	std::vector<Call> Calls;
};

/// One clip playing on one object. Each animated value blends from its current value within `fade` seconds, so that one clip can
/// follow another without a jump.
class ClipRun {
public:
	ClipRun(std::shared_ptr<const Tavro::Clip> clip, Object &on, float fade = 0);

	const Tavro::Clip &Clip() const { return *_clip; }
	/// Advances the time, applies the values and fires the calls that were passed.
	void Advance(float seconds);
	/// Applies the values at this time without firing calls.
	void Show(double time);
	/// The time since the start over all loops: in seconds, and normalized to the clip's length.
	double Time() const { return _time; }
	float Share() const { return _clip->Length > 0 ? float(_time / _clip->Length) : 1; }
	bool IsOver() const { return !_clip->Loop && _time >= _clip->Length; }

private:
	struct Target {
		const Tavro::Clip::Track *track;
		Ref<Object> object;
		Ref<Component> component;
		const Field *field = nullptr;
		/// The values before the clip began, to blend from.
		std::vector<float> from;

		bool Find();
		void Read(std::vector<float> &values) const;
		void Write(const std::vector<float> &values) const;
	};
	void Apply(float time);
	void CallBetween(double from, double to);
	void Make(const Tavro::Clip::Call &call);

	std::shared_ptr<const Tavro::Clip> _clip;
	Ref<Object> _on;
	std::vector<Target> _targets;
	std::vector<float> _values;
	/// A double, because a clip may loop for days.
	double _time = 0;
	float _passed = 0, _fade = 0;
	bool _hasBegun = false;
};

} // namespace Tavro
