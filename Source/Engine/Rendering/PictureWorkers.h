#pragma once

#include "Engine/Rendering/Pixels.h"

#include <functional>
#include <future>
#include <memory>

namespace Tavro {

/// Threads that make pictures, so that a frame need not wait for one that is seen for the first time.
class PictureWorkers {
public:
	PictureWorkers();
	/// Waits for the pictures that are being made, and drops those that were not begun.
	~PictureWorkers();

	std::future<Pixels> Order(std::function<Pixels()> make);

private:
	struct Pool;
	std::unique_ptr<Pool> _pool;
};

} // namespace Tavro
