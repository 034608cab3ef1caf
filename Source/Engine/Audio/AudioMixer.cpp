/*
 * Combines the volumes of groups with the offsets of a snapshot, both in decibels, into a linear
 * gain. `TransitionTo` sets only the targets, and `Update` moves the offsets there. Volume and
 * offset are stored apart, so a change of snapshot never overwrites what `SetFloat` has set.
 */
#include "Engine/Audio/AudioMixer.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Device/Device.h"
#include "Utils/TavroFile.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cmath>

namespace Tavro {

static const float Silent = -80;

static const bool registered = Assets::Register("Mixer", [](const AssetEntry &entry) -> Assets::Asset {
	const auto text = TavroFile::ReadFile(Device::Get().ContentFolder.string(), entry.Word("file"));
	return text ? std::make_shared<AudioMixer>(*text) : nullptr;
});

AudioMixer::AudioMixer(const std::string &text)
{
	pugi::xml_document document;
	if(const auto result = document.load_string(text.c_str()); !result)
		throw std::runtime_error(std::string("the mixer's file: ") + result.description());
	for(const pugi::xml_node node : document.document_element().children("Group"))
		_groups.push_back({node.attribute("name").value(), node.attribute("parameter").value(), 0, 0, 0});
	for(const pugi::xml_node node : document.document_element().children("Snapshot"))
		for(auto &shifts = _snapshots[node.attribute("name").value()]; const pugi::xml_attribute shift : node.attributes())
			shifts[shift.name()] = shift.as_float();
}

bool AudioMixer::SetFloat(std::string_view parameter, float decibels)
{
	const auto group = std::find_if(_groups.begin(), _groups.end(), [&](const Group &one) { return one.parameter == parameter; });
	if(group != _groups.end())
		group->volume = decibels;
	return group != _groups.end();
}

std::optional<float> AudioMixer::GetFloat(std::string_view parameter) const
{
	for(const Group &group : _groups)
		if(group.parameter == parameter)
			return group.volume;
	return {};
}

bool AudioMixer::TransitionTo(std::string_view snapshot, float seconds)
{
	const auto found = _snapshots.find(snapshot);
	if(found == _snapshots.end())
		return false;
	_snapshot = found->first;
	_left = seconds;
	for(Group &group : _groups) {
		const auto shift = found->second.find(group.name);
		// A group that the snapshot does not name returns to 0 instead of keeping the offset of
		// the previous one.
		group.target = shift == found->second.end() ? 0 : shift->second;
	}
	if(seconds <= 0)
		Update(0);
	return true;
}

void AudioMixer::Update(float seconds)
{
	// Taking a share of the time that is left makes the fade linear: from 0 to -10 in 1 s, steps
	// of .25 s give -2.5, then a third of the remaining -7.5, so -5. Afterwards the share is 1 and
	// the offset rests on its target.
	const float share = seconds < _left ? seconds / _left : 1;
	_left = std::max(0.f, _left - seconds);
	for(Group &group : _groups)
		group.shift += (group.target - group.shift) * share;
}

float AudioMixer::Gain(std::string_view group) const
{
	float decibels = 0;
	for(const Group &one : _groups)
		if(one.name == "Master" || one.name == group) {
			const float own = one.volume + one.shift;
			// Tested for each group by itself, so a silent master cannot be outweighed by a loud
			// group. Otherwise the values add up: -14 and -6 make -20, a gain of 0.1.
			if(own <= Silent)
				return 0;
			decibels += own;
		}
	// Cap the sum of two loud settings.
	return std::pow(10.f, std::min(decibels, 10.f) / 20);
}

} // namespace Tavro
