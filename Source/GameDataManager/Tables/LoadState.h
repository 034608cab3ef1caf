#pragma once

#include <cstdint>

namespace Tavro {

/// How far a store has come with checking, downloading and loading its files. The start-up screen watches it.
struct LoadState {
	uint32_t Revision = 0;
	int LoadProgress = 0;
	int ProgressMax = 0;
	/// The last check could not find out which files there should be.
	bool LoadFailed = false;
	bool Downloading = false;
	bool DownloadFailed = false;
};

} // namespace Tavro
