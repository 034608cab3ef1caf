#pragma once

#include <cstdint>

namespace Tavro {

/// The progress of checking, downloading and loading a store's files, as shown by the start-up screen.
struct LoadState {
	uint32_t Revision = 0;
	int LoadProgress = 0;
	int ProgressMax = 0;
	/// The last revision check could not get the list of files.
	bool LoadFailed = false;
	bool Downloading = false;
	bool DownloadFailed = false;
};

} // namespace Tavro
