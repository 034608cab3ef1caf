#pragma once

#include "Engine/Device/Device.h"

union SDL_Event;

namespace Tavro {

/// The machine that the program runs on, as SDL knows it.
class DesktopDevice : public Device {
public:
	/// Without a folder, the place where the system keeps the data of programs.
	explicit DesktopDevice(std::filesystem::path dataFolder = {});

	std::uint64_t MemoryInUse() const override { return ResidentMemory(); }
	/// Of this process, in bytes.
	static std::uint64_t ResidentMemory();
	/// Turns the system's notices (window closed, program in the background) into the game's.
	void Handle(const SDL_Event &event);

protected:
	void KeepAwake(bool awake) override;
};

} // namespace Tavro
