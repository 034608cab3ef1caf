#include "Engine/Net/LoopbackNetwork.h"

#include "Engine/Objects/World.h"

namespace Tavro {

/// The data in transit, and the listeners.
struct LoopbackNetwork::Line {
	void At(double time, std::function<void()> call)
	{
		if(open)
			calls.emplace(time, std::move(call));
	}

	bool open = true;
	double now = 0, delay = 0;
	/// By the time at which they arrive; at the same time, in the order of sending.
	std::multimap<double, std::function<void()>> calls;
	std::map<int, Accept> doors;
};

LoopbackNetwork::LoopbackNetwork() : _line(std::make_shared<Line>()) {}

LoopbackNetwork::~LoopbackNetwork()
{
	_line->open = false;
	std::exchange(_line->calls, {}).clear();
	std::exchange(_line->doors, {}).clear();
}

void LoopbackNetwork::Begin(const std::shared_ptr<WebExchange> &exchange)
{
	// An answer arrives in one piece here, so the idle timeout applies to the whole wait.
	for(const double limit : {exchange->Request.TimeLimit, exchange->Request.SilenceLimit})
		if(limit > 0)
			_line->At(_line->now + limit, [exchange] {
				if(!exchange->IsDone())
					exchange->End(WebResult::ConnectionError, "no answer in time");
			});
	_line->At(_line->now + Delay, [this, exchange] {
		const std::string &address = exchange->Request.Address;
		if(exchange->IsDone())
			return;
		// The longest matching prefix comes last.
		const Server *server = nullptr;
		for(const auto &[beginning, serves] : _servers)
			if(address.starts_with(beginning))
				server = &serves;
		if(!server)
			return exchange->End(WebResult::ConnectionError, "no server at " + address);
		WebAnswer answer = (*server)(exchange->Request);
		if(!answer.Status)
			return;
		if(answer.Body.size() > exchange->Request.SizeLimit)
			return exchange->End(WebResult::DataProcessingError, "the answer is too long");
		const WebResult result = answer.Result == WebResult::InProgress ? WebResult::Success : answer.Result;
		std::string error = std::move(answer.Error);
		exchange->_received = answer.Body.size();
		exchange->Answer = std::move(answer);
		exchange->End(result, std::move(error));
	});
}

void LoopbackNetwork::Advance(double seconds)
{
	_line->now += seconds;
	_line->delay = Delay;
	// What these calls send arrives at the next update, even with a delay of 0.
	std::multimap<double, std::function<void()>> due;
	while(!_line->calls.empty() && _line->calls.begin()->first <= _line->now)
		due.insert(due.end(), _line->calls.extract(_line->calls.begin()));
	for(const auto &[time, call] : due)
		World::Guard("a call from the network", call);
}

/// One end of a connection. What one end sends, the other receives at a later update.
class LoopbackNetwork::Socket : public TcpSocket, public std::enable_shared_from_this<Socket> {
public:
	Socket(std::shared_ptr<Line> line, TcpHandlers handlers) : _line(std::move(line)), _handlers(std::move(handlers)) {}
	~Socket() override { Socket::Close(); }

	void Connect(const std::string &host, int port) override
	{
		Later(_line->now + _line->delay, this, [host, port](Socket &self) { self.Arrive(host, port); });
	}
	void Receive() override
	{
		_receives = true;
		Later(_line->now, this, [](Socket &self) { self.Take({}); });
	}
	void Pause() override { _receives = false; }
	void Send(std::string bytes) override
	{
		if(_connected)
			Later(Arrival(), _other, [bytes = std::move(bytes)](Socket &other) { other.Take(bytes); });
	}
	void Close() override
	{
		_closed = true;
		if(!std::exchange(_connected, false))
			return;
		Later(_line->now, weak_from_this(), [](Socket &self) {
			if(self._handlers.Closed)
				self._handlers.Closed();
		});
		Later(Arrival(), _other, [](Socket &other) { other.Close(); });
	}
	bool IsConnected() const override { return _connected; }

private:
	/// When the other end receives what is sent now: never before what was sent earlier, even if the delay has fallen since.
	double Arrival() { return _arrival = std::max(_arrival, _line->now + _line->delay); }
	/// Schedules a call, which is dropped if the socket has been released.
	void Later(double time, std::weak_ptr<Socket> to, std::function<void(Socket &)> call)
	{
		_line->At(time, [to = std::move(to), call = std::move(call)] {
			if(const auto socket = to.lock())
				call(*socket);
		});
	}
	void Later(double time, Socket *to, std::function<void(Socket &)> call)
	{
		Later(time, to->weak_from_this(), std::move(call));
	}
	void Arrive(const std::string &host, int port)
	{
		std::string error;
		if(_closed)
			error = "closed on the way";
		else if(host.ends_with(".invalid"))
			error = "nobody knows " + host;
		else if(const auto door = _line->doors.find(port); door != _line->doors.end()) {
			const auto other = std::make_shared<Socket>(_line, TcpHandlers());
			other->_other = weak_from_this();
			_other = other;
			_connected = other->_connected = true;
			const Accept accept = door->second;
			other->_handlers = accept(other);
		}
		else
			error = "nobody listens at " + host + ":" + std::to_string(port);
		if(_handlers.Connected)
			_handlers.Connected(error);
	}
	void Take(std::string_view bytes)
	{
		_waiting += bytes;
		if(_connected && _receives && !_waiting.empty() && _handlers.Received)
			_handlers.Received(std::exchange(_waiting, {}));
	}

	std::shared_ptr<Line> _line;
	TcpHandlers _handlers;
	std::weak_ptr<Socket> _other;
	std::string _waiting;
	double _arrival = 0;
	bool _connected = false, _receives = false, _closed = false;
};

class LoopbackNetwork::Door : public Listener {
public:
	Door(std::shared_ptr<Line> line, int port, Accept accept) : _line(std::move(line))
	{
		for(Port = port ? port : 40000; !port && _line->doors.contains(Port); ++Port) {
		}
		_line->doors[Port] = std::move(accept);
	}
	~Door() override { _line->doors.erase(Port); }

private:
	std::shared_ptr<Line> _line;
};

std::shared_ptr<TcpSocket> LoopbackNetwork::MakeSocket(TcpHandlers handlers)
{
	return std::make_shared<Socket>(_line, std::move(handlers));
}

std::unique_ptr<Network::Listener> LoopbackNetwork::Listen(int port, Accept accept)
{
	return std::make_unique<Door>(_line, port, std::move(accept));
}

} // namespace Tavro
