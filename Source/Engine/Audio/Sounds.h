#pragma once

#include "Engine/Assets/PatternList.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Device/Device.h"

namespace Tavro {

/// All sounds by name. None of them is a recording: Content/Sounds/Sounds.xml says what is played, and every name that
/// fits one of its lines has a sound. Short ones are kept once somebody asked for them.
class Sounds : public Facility<Sounds> {
public:
	explicit Sounds(const std::filesystem::path &content = Device::Get().ContentFolder);

	/// Null when no line fits.
	std::shared_ptr<AudioClip> Find(const std::string &name);

private:
	PatternList _list;
	std::map<std::string, std::weak_ptr<AudioClip>, std::less<>> _clips;
	std::vector<std::shared_ptr<AudioClip>> _kept;
};

} // namespace Tavro
