#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Description.h"
#include "Engine/Templates/TemplateFile.h"

#include <map>

namespace Tavro {

class TimelineMixer;

/// The data of a timeline's clip. Each kind of track has a subclass of its own, whose described fields are filled from the clip's
/// attributes:
///   struct CameraShakeBehaviour : TimelineBehaviour {
///     void Describe(Description &d) override { DESCRIBE_FIELDS(CameraShakeBehaviour, ShakerIndex, Priority) }
///     int ShakerIndex = 0, Priority = 0;
///   };
class TimelineBehaviour {
public:
	virtual ~TimelineBehaviour() = default;
	virtual void Describe(Description &) {}
};
#define DESCRIBE_FIELDS(CLASS, ...)                                                                                              \
	using Self = CLASS;                                                                                                          \
	FOR_EACH(DESCRIBE_MEMBER, __VA_ARGS__)

/// A kind of track: the class of its clips' data, and the mixer that plays them. One line in a source file registers it:
///   static const TrackKind shakes("CameraShakeTrack", TrackKind::Of<CameraShakeBehaviour, CameraShakeMixer>());
class TrackKind {
public:
	using Template = std::shared_ptr<TimelineBehaviour>;
	struct Makers {
		Template (*Make)();
		Template (*Copy)(const TimelineBehaviour &);
		std::unique_ptr<TimelineMixer> (*Mix)();
	};
	template <class Behaviour, class Mixer> static Makers Of()
	{
		return {[]() -> Template { return std::make_shared<Behaviour>(); },
		        [](const TimelineBehaviour &from) -> Template {
			        return std::make_shared<Behaviour>(static_cast<const Behaviour &>(from));
		        },
		        []() -> std::unique_ptr<TimelineMixer> { return std::make_unique<Mixer>(); }};
	}
	TrackKind(const char *name, Makers makers);
	static const TrackKind *Find(std::string_view name);

	const std::string Name;
	const Makers Make;
};

/// A sequence of effects, animations and calls over several seconds, written in Content/Timelines:
///   <Timeline name="TL_Common_Stun_01" length="1.2">
///     <VfxTrack> <Clip at="0" length=".8" vfxAddressable="FX_Stun"/> </VfxTrack>
///     <CameraShakeTrack> <Clip at=".3" length=".2" priority="1"/> </CameraShakeTrack>
///     <Signal at=".5" name="hit" do="OnPlayVoice(2)"/>
///   </Timeline>
/// Each element is a track, named after its kind; the attributes of a `<Clip>` in it fill the fields of the kind's behaviour.
/// `easeIn` and `easeOut` are the seconds in which the clip's weight rises and falls. `of` binds a track to a descendant of the
/// player's object, by name or path. A signal raises the player's `Signalled` with its name, and calls an operation of the
/// player's object or of an ancestor.
class Timeline {
public:
	static constexpr const char *Element = "Timeline";
	Timeline(const TemplateFile &file, const pugi::xml_node &element);

	struct Clip {
		double Start = 0, Duration = 0;
		float EaseIn = 0, EaseOut = 0;
		std::shared_ptr<TimelineBehaviour> Template;

		double End() const { return Start + Duration; }
		/// The clip's blend weight, from 0 to 1; 0 outside the clip.
		float WeightAt(double time) const;
	};
	struct Track {
		const TrackKind *Kind;
		std::string Of;
		/// Sorted by time.
		std::vector<Timeline::Clip> Clips;
	};
	struct Signal {
		double At;
		std::string Name;
		Binding Do;
	};

	std::string Name;
	/// The end of the last clip or signal, unless the file gives a greater length.
	double Length = 0;
	std::vector<Track> Tracks;
	std::vector<Signal> Signals;
};

} // namespace Tavro
