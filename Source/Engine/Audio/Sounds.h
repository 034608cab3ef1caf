#pragma once

#include "Engine/Assets/PatternList.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Device/Device.h"

namespace Tavro {

/// All sounds by name. They are synthesized from Content/Sounds/Sounds.xml, whose lines match names by pattern. Short ones are
/// cached after first use.
class Sounds : public Facility<Sounds> {
public:
	explicit Sounds(const std::filesystem::path &content = Device::Get().ContentFolder);

	/// Null when no line matches.
	std::shared_ptr<AudioClip> Find(const std::string &name);

private:
	PatternList _list;
	std::map<std::string, std::weak_ptr<AudioClip>, std::less<>> _clips;
	std::vector<std::shared_ptr<AudioClip>> _kept;
};

} // namespace Tavro
