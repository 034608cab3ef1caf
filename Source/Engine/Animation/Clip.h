#pragma once

#include "Engine/Animation/Curve.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"
#include "Engine/Templates/TemplateFile.h"

namespace Tavro {

/// A short movement of an object and what is below it, written down in Content/Animations:
///   <Clip name="ani_balloon_open" length=".3">
///     <Scale keys="0 .6, .2 1.05, .3 1"/>              of the object itself
///     <Fade of="Text" keys="0 0, .3 1"/>               of the object below it that has this name or path
///     <Switch of="Star" keys="0 false, .2 true"/>
///     <Set field="Image.Amount" of="Bar" keys="0 0, .3 1 OutQuad"/>
///     <Call at=".3" do="ShowFinished"/>                the nearest component, from the object upwards, that has it
///   </Clip>
/// `Move` (away from where the layout puts it, in space from the parent), `Turn` (degrees; in space about x, y and z)
/// and `Tint` (the colour of an image or label) do what they say. `Posture` bends a figure; each of its attributes is a
/// curve: <Posture lift="0 0, .2 .1, .4 0" bend="0 0, .4 .2"/>. A clip ends with its last key unless it has a length;
/// `loop="true"` begins anew.
class Clip {
public:
	static constexpr const char *Element = "Clip";
	Clip(const TemplateFile &file, const pugi::xml_node &element);

	enum class Change { Move, Scale, Turn, Fade, Tint, Switch, Set, Posture };
	struct Track {
		Clip::Change Change;
		/// The object below the one that plays; empty for that one itself.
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
	/// In the order of time.
	std::vector<Call> Calls;
};

/// One clip at work on one object. Everything that the clip changes goes there from where it is now, within `fade`
/// seconds, so that one clip can follow another without a jump.
class ClipRun {
public:
	ClipRun(std::shared_ptr<const Tavro::Clip> clip, Object &on, float fade = 0);

	const Tavro::Clip &Clip() const { return *_clip; }
	/// Moves on, shows that moment and makes the calls that it passed.
	void Advance(float seconds);
	/// Shows a moment, and calls nothing.
	void Show(double time);
	/// Since the beginning, all loops counted; and in shares of the length.
	double Time() const { return _time; }
	float Share() const { return _clip->Length > 0 ? float(_time / _clip->Length) : 1; }
	bool IsOver() const { return !_clip->Loop && _time >= _clip->Length; }

private:
	struct Target {
		const Tavro::Clip::Track *track;
		Ref<Object> object;
		Ref<Component> component;
		const Field *field = nullptr;
		/// What there was before.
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
	/// Fights go on for days.
	double _time = 0;
	float _passed = 0, _fade = 0;
	bool _hasBegun = false;
};

} // namespace Tavro
