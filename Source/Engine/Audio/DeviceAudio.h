#pragma once

#include "Engine/Audio/Audio.h"

struct Mix_Chunk;

namespace Tavro {

/// Plays voices on the machine's sound device, through SDL's mixer. Where there is no device it stays silent. Pitch
/// changes how long a voice plays, but not how it sounds.
class DeviceAudio : public Audio {
public:
	DeviceAudio();
	~DeviceAudio() override;

	bool IsAudible() const override { return !_channels.empty(); }

protected:
	void Follow() override;

private:
	/// What one SDL mixer channel is playing; the samples belong to the clip.
	struct Channel {
		std::weak_ptr<AudioVoice> voice;
		std::shared_ptr<AudioClip> clip;
		std::shared_ptr<Mix_Chunk> chunk;
		unsigned play = 0;
	};
	void Adjust(int channel, const AudioVoice &voice);

	std::vector<Channel> _channels;
};

} // namespace Tavro
