#include "Engine/Rendering/PictureWorkers.h"

#include <SDL_image.h>
#include <asio/post.hpp>
#include <asio/thread_pool.hpp>

namespace Tavro {

struct PictureWorkers::Pool : asio::thread_pool {
	using thread_pool::thread_pool;
};

PictureWorkers::PictureWorkers() : _pool(std::make_unique<Pool>(std::clamp(std::thread::hardware_concurrency() / 2, 1u, 3u)))
{
	// SDL_image would initialize lazily on its first picture, which is not thread-safe.
	IMG_Init(IMG_INIT_PNG);
}

PictureWorkers::~PictureWorkers() = default;

std::future<Pixels> PictureWorkers::Order(std::function<Pixels()> make)
{
	const auto task = std::make_shared<std::packaged_task<Pixels()>>(std::move(make));
	asio::post(*_pool, [task] { (*task)(); });
	return task->get_future();
}

} // namespace Tavro
