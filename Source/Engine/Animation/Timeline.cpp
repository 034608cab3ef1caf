/*
 * Keeps the registry of track kinds and turns a timeline's XML into sorted tracks and signals.
 * TrackKind objects enter themselves by name when constructed, and the Timeline constructor looks
 * up each child element there. An unknown track or a bad clip is reported and left out, while the
 * rest still loads.
 */
#include "Engine/Animation/Timeline.h"

#include "Engine/Animation/TimelineMixer.h"

#include <algorithm>

namespace Tavro {

static auto &Kinds()
{
	// Created on first use, since kinds register from static constructors in several source files,
	// whose order is not defined.
	static auto &kinds = *new std::map<std::string, const TrackKind *, std::less<>>;
	return kinds;
}

TrackKind::TrackKind(const char *name, Makers makers) : Name(name), Make(makers)
{
	// Only the address is kept, so a kind must live as long as lookups happen. A second kind of
	// the same name replaces the first.
	Kinds()[Name] = this;
}

const TrackKind *TrackKind::Find(std::string_view name)
{
	const auto found = Kinds().find(name);
	return found == Kinds().end() ? nullptr : found->second;
}

float Timeline::Clip::WeightAt(double time) const
{
	// The end is exclusive: where one clip ends at 1 and the next starts at 1, only the second has
	// weight.
	if(time < Start || time >= End())
		return 0;
	// For a clip from 1 to 3 with easeIn .5 and easeOut 1, the weight is .5 at 1.25 (rising) and
	// .5 at 2.5 (falling). The smaller ramp wins where the two overlap.
	const double in = EaseIn > 0 ? (time - Start) / EaseIn : 1, out = EaseOut > 0 ? (End() - time) / EaseOut : 1;
	return float(std::min({in, out, 1.}));
}

/// A clip with what its attributes say about the behaviour.
static Timeline::Clip ReadClip(const TrackKind &kind, const pugi::xml_node &element)
{
	Timeline::Clip clip{element.attribute("at").as_double(), element.attribute("length").as_double(),
	                    element.attribute("easeIn").as_float(), element.attribute("easeOut").as_float(), kind.Make.Make()};
	Description description(clip.Template.get());
	clip.Template->Describe(description);
	for(const pugi::xml_attribute attribute : element.attributes()) {
		const std::string_view name = attribute.name();
		// These four place the clip itself, so a behaviour's field of the same name cannot be
		// filled from here.
		if(name == "at" || name == "length" || name == "easeIn" || name == "easeOut")
			continue;
		const Field *field = description.FindField(name);
		if(!field || !field->kind->read)
			throw std::runtime_error("clips of a " + kind.Name + " have no field " + std::string(name));
		field->kind->read(field->At(clip.Template.get()), attribute.value());
	}
	return clip;
}

Timeline::Timeline(const TemplateFile &file, const pugi::xml_node &element) : Name(element.attribute("name").value())
{
	for(const pugi::xml_node child : element.children()) {
		if(child.type() != pugi::node_element)
			continue;
		if(std::string_view(child.name()) == "Signal") {
			Signals.push_back({child.attribute("at").as_double(), child.attribute("name").value(), {}});
			Signals.back().Do.Words = child.attribute("do").value();
			Length = std::max(Length, Signals.back().At);
			continue;
		}
		const TrackKind *kind = TrackKind::Find(child.name());
		if(!kind) {
			file.Report(child, std::string("there is no track ") + child.name());
			continue;
		}
		Track track{kind, child.attribute("of").value(), {}};
		for(const pugi::xml_node clip : child.children("Clip"))
			try {
				track.Clips.push_back(ReadClip(*kind, clip));
				Length = std::max(Length, track.Clips.back().End());
			}
			catch(const std::exception &error) {
				file.Report(clip, error.what());
			}
		// Stable, so clips with the same start keep their order in the file.
		std::ranges::stable_sort(track.Clips, {}, &Clip::Start);
		Tracks.push_back(std::move(track));
	}
	std::ranges::stable_sort(Signals, {}, &Signal::At);
	// The attribute replaces the computed end whenever it is present, even with a shorter length.
	Length = element.attribute("length").as_double(Length);
}

} // namespace Tavro
