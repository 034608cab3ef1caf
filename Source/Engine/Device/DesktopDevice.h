#pragma once

#include "Engine/Device/Device.h"

union SDL_Event;

namespace Tavro {

/// The machine that the program runs on, as SDL knows it.
class DesktopDevice : public Device {
public:
	/// Without a folder, the system's application data folder is used.
	explicit DesktopDevice(std::filesystem::path dataFolder = {});

	std::uint64_t MemoryInUse() const override { return ResidentMemory(); }
	/// The resident memory of this process, in bytes.
	static std::uint64_t ResidentMemory();
	/// Translates SDL's events (window closed, sent to the background) into the device's.
	void Handle(const SDL_Event &event);

protected:
	void KeepAwake(bool awake) override;
};

} // namespace Tavro
