#include "Engine/Net/HostSockets.h"

#include "Utils/PlatformLog.h"

#include <asio.hpp>

#include <array>
#include <atomic>
#include <deque>
#include <thread>

namespace Tavro {

using asio::ip::tcp;

template <class F> static void Guarded(F call)
{
	try {
		call();
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, std::string("A connection's handler: ") + error.what());
	}
}

/// The I/O thread's state. Pending operations keep it alive, so it is shut down explicitly.
struct HostSockets::Service {
	struct Client {
		virtual ~Client() = default;
		virtual void End() = 0;
	};

	void Run(std::function<void()> call)
	{
		if(open)
			asio::post(context, std::move(call));
	}
	void Add(std::weak_ptr<Client> client)
	{
		std::erase_if(clients, [](const auto &one) { return one.expired(); });
		clients.push_back(std::move(client));
	}

	asio::io_context context{1};
	asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(context);
	std::vector<std::weak_ptr<Client>> clients;
	/// Look-ups of hosts under way.
	int lookUps = 0;
	std::atomic<bool> open = true;
	std::thread thread{[this] { context.run(); }};
};

HostSockets::HostSockets() : _service(std::make_shared<Service>()) {}

HostSockets::~HostSockets()
{
	_service->Run([service = _service.get()] {
		for(const auto &client : service->clients)
			if(const auto present = client.lock())
				present->End();
		// A look-up that has begun cannot be ended, and without a name server it takes many seconds.
		if(service->lookUps > 0)
			service->context.stop();
	});
	_service->open = false;
	_service->work.reset();
	_service->thread.join();
	// Its destructor would wait for the look-up, too.
	static auto &unfinished = *new std::vector<std::shared_ptr<Service>>;
	if(_service->lookUps > 0)
		unfinished.push_back(_service);
}

/// One connection. All its members but the first two belong to the service's thread.
class HostSockets::Socket : public TcpSocket, public Service::Client, public std::enable_shared_from_this<Socket> {
public:
	Socket(std::shared_ptr<Service> service, tcp::socket socket)
	    : _service(std::move(service)), _socket(std::move(socket)), _resolver(_service->context)
	{
	}

	/// Wraps a socket for its owner: releasing the pointer closes the connection.
	static std::shared_ptr<TcpSocket> Hand(std::shared_ptr<Socket> socket)
	{
		TcpSocket *const plain = socket.get();
		return {plain, [socket = std::move(socket)](TcpSocket *) {
			        socket->Run([](Socket &self) {
				        self.Handlers = {};
				        self.End();
			        });
		        }};
	}

	void Connect(const std::string &host, int port) override
	{
		Run([host, port](Socket &self) {
			++self._service->lookUps;
			self._resolver.async_resolve(
			    host, std::to_string(port), [self = self.shared_from_this()](asio::error_code error, auto places) {
				    --self->_service->lookUps;
				    // A look-up that has begun cannot be cancelled, and connecting would open the closed socket again.
				    if(error || self->_isEnded)
					    return self->Connected(error);
				    asio::async_connect(self->_socket, places,
				                        [self](asio::error_code error, const auto &) { self->Connected(error); });
			    });
		});
	}
	void Receive() override
	{
		Run([](Socket &self) {
			if(!std::exchange(self._receives, true) && self._connected)
				self.Read();
		});
	}
	void Pause() override { _receives = false; }
	void Send(std::string bytes) override
	{
		Run([bytes = std::move(bytes)](Socket &self) {
			if(!self._connected)
				return;
			self._unsent.push_back(bytes);
			if(self._unsent.size() == 1)
				self.Write();
		});
	}
	void Close() override
	{
		Run([](Socket &self) { self.End(); });
	}
	bool IsConnected() const override { return _connected; }

	void End() override
	{
		asio::error_code ignored;
		_isEnded = true;
		_resolver.cancel();
		_socket.close(ignored);
		if(_connected.exchange(false))
			Tell(Handlers.Closed);
	}
	void Connected(asio::error_code error)
	{
		if(_isEnded) {
			asio::error_code ignored;
			_socket.close(ignored);
			error = asio::error::operation_aborted;
		}
		if(!error) {
			_socket.set_option(tcp::no_delay(true), error);
			WatchLine();
		}
		_connected = !error;
		Tell(Handlers.Connected, error ? error.message() : "");
		if(_connected && _receives)
			Read();
	}

	TcpHandlers Handlers;

private:
	void Run(std::function<void(Socket &)> call)
	{
		_service->Run([self = shared_from_this(), call = std::move(call)] { call(*self); });
	}
	template <class... P, class... A> static void Tell(std::function<void(P...)> handler, A &&...a)
	{
		Guarded([&] {
			if(handler)
				handler(std::forward<A>(a)...);
		});
	}
	/// Lets the system end a connection whose line died without a word: it probes an idle one, and limits the wait for the
	/// receipt of sent bytes, which would put off the probes.
	void WatchLine()
	{
		constexpr int idle = 10, interval = 5, probes = 3;
		const auto set = [this](int level, int option, int value) {
			setsockopt(_socket.native_handle(), level, option, &value, sizeof(value));
		};
		set(SOL_SOCKET, SO_KEEPALIVE, 1);
		set(IPPROTO_TCP, TCP_KEEPIDLE, idle);
		set(IPPROTO_TCP, TCP_KEEPINTVL, interval);
		set(IPPROTO_TCP, TCP_KEEPCNT, probes);
		set(IPPROTO_TCP, TCP_USER_TIMEOUT, (idle + interval * probes) * 1000);
	}
	void Read()
	{
		_socket.async_read_some(asio::buffer(_bytes), [self = shared_from_this()](asio::error_code error, size_t count) {
			if(error)
				return self->End();
			Tell(self->Handlers.Received, std::string_view(self->_bytes.data(), count));
			if(self->_connected && self->_receives)
				self->Read();
		});
	}
	void Write()
	{
		asio::async_write(_socket, asio::buffer(_unsent.front()), [self = shared_from_this()](asio::error_code error, size_t) {
			if(error)
				return self->End();
			self->_unsent.pop_front();
			if(!self->_unsent.empty())
				self->Write();
		});
	}

	const std::shared_ptr<Service> _service;
	std::atomic<bool> _connected = false;
	tcp::socket _socket;
	tcp::resolver _resolver;
	std::deque<std::string> _unsent;
	std::array<char, 65536> _bytes;
	bool _receives = false, _isEnded = false;
};

/// Accepts connections on a loopback port.
class HostSockets::Door : public Service::Client, public std::enable_shared_from_this<Door> {
public:
	Door(std::shared_ptr<Service> service, int port, Network::Accept accept)
	    : _service(std::move(service)), _accept(std::move(accept)),
	      _acceptor(_service->context, {asio::ip::address_v4::loopback(), asio::ip::port_type(port)})
	{
	}

	int Port() const { return _acceptor.local_endpoint().port(); }
	void Next()
	{
		_acceptor.async_accept([self = shared_from_this()](asio::error_code error, tcp::socket socket) {
			if(error)
				return;
			const auto made = std::make_shared<Socket>(self->_service, std::move(socket));
			self->_service->Add(made);
			Guarded([&] { made->Handlers = self->_accept(Socket::Hand(made)); });
			made->Connected({});
			self->Next();
		});
	}
	void End() override
	{
		asio::error_code ignored;
		_acceptor.close(ignored);
	}

private:
	const std::shared_ptr<Service> _service;
	const Network::Accept _accept;
	tcp::acceptor _acceptor;
};

std::shared_ptr<TcpSocket> HostSockets::Make(TcpHandlers handlers)
{
	const auto socket = std::make_shared<Socket>(_service, tcp::socket(_service->context));
	socket->Handlers = std::move(handlers);
	_service->Run([service = _service.get(), socket] { service->Add(socket); });
	return Socket::Hand(socket);
}

std::unique_ptr<Network::Listener> HostSockets::Listen(int port, Network::Accept accept)
{
	struct Handle : Network::Listener {
		~Handle() override
		{
			service->Run([door = door] { door->End(); });
		}
		std::shared_ptr<Service> service;
		std::shared_ptr<Door> door;
	};
	auto handle = std::make_unique<Handle>();
	handle->service = _service;
	handle->door = std::make_shared<Door>(_service, port, std::move(accept));
	handle->Port = handle->door->Port();
	_service->Run([service = _service.get(), door = handle->door] {
		service->Add(door);
		door->Next();
	});
	return handle;
}

} // namespace Tavro
