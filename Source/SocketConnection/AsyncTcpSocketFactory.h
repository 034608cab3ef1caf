#pragma once

#include <memory>
#include <mutex>
#include <vector>

namespace Tavro {

/// Supplies unused connections.
template <class Connection> class ITcpSocketFactory {
public:
	virtual ~ITcpSocketFactory() = default;
	virtual std::shared_ptr<Connection> CreateConnection() = 0;
};

/// A thread-safe pool of preallocated connections.
template <class Connection> class AsyncTcpSocketFactory : public ITcpSocketFactory<Connection> {
public:
	explicit AsyncTcpSocketFactory(size_t poolSize) { Preserve(poolSize); }

	/// Replaces the pool with `count` new connections.
	void Preserve(size_t count)
	{
		const std::lock_guard guard(_lock);
		_pool.clear();
		while(_pool.size() < count)
			_pool.push_back(Connection::Make());
	}
	/// Creates a connection when the pool is empty.
	std::shared_ptr<Connection> Pop()
	{
		const std::lock_guard guard(_lock);
		if(_pool.empty())
			return Connection::Make();
		auto connection = std::move(_pool.back());
		_pool.pop_back();
		return connection;
	}
	void Push(std::shared_ptr<Connection> connection)
	{
		const std::lock_guard guard(_lock);
		_pool.push_back(std::move(connection));
	}
	size_t Count() const
	{
		const std::lock_guard guard(_lock);
		return _pool.size();
	}
	std::shared_ptr<Connection> CreateConnection() override { return Pop(); }

private:
	mutable std::mutex _lock;
	std::vector<std::shared_ptr<Connection>> _pool;
};

} // namespace Tavro
