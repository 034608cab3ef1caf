/*
 * Runs a small HTTP server on its own thread, so that downloads can be tested over a real
 * connection. A POST is answered with Revision, and a GET with the bytes that Serve stored under
 * its path, unless Spoil has set a fault for it. Request handlers and the test's calls meet in the
 * same maps, guarded by one mutex.
 */
#pragma once

#include "HttpConnection/WebText.h"

#include <httplib.h>

#include <chrono>
#include <map>
#include <mutex>
#include <thread>

namespace Tavro {

/// A game server that knows one revision, and the server of its files, on this machine's loopback.
class ContentServer {
public:
	/// What the server does wrong.
	enum class Fault { None, NotFound, CutShort, Other };

	ContentServer()
	{
		_server.Post("/api/revision/info", [this](const httplib::Request &, httplib::Response &response) {
			const std::lock_guard lock(_mutex);
			if(_faults["api/revision/info"] == Fault::NotFound) {
				response.status = 404;
				return;
			}
			Protocol::ResMultiItems answer;
			answer.MutableResInfo()->SetResTimestamp(1'700'000'000'000);
			*answer.AddResponses()->MutableRevisionInfo() = Revision;
			response.set_content(ToWebText(answer.SerializeAsString()), "application/octet-stream");
		});
		_server.Get("/(.*)", [this](const httplib::Request &request, httplib::Response &response) {
			const std::lock_guard lock(_mutex);
			// Paths are kept without the leading slash, so Serve and Spoil must name them that
			// way. The request is noted before any fault applies, so failed ones are listed too.
			_asked.push_back(request.path.substr(1));
			const auto file = _files.find(_asked.back());
			const Fault fault = _faults.contains(_asked.back()) ? _faults[_asked.back()] : Fault::None;
			if(file == _files.end() || fault == Fault::NotFound) {
				response.status = 404;
				return;
			}
			const std::string &bytes = file->second;
			if(fault == Fault::CutShort)
				response.set_content_provider(bytes.size(), "application/octet-stream",
				                              [bytes](size_t offset, size_t, httplib::DataSink &sink) {
					                              // The full size is announced but half is sent; the
					                              // next call has an offset above 0 and returns false,
					                              // which breaks the transfer off. The bytes are
					                              // copied because this runs after the handler has let
					                              // go of the lock.
					                              return offset == 0 && sink.write(bytes.data(), bytes.size() / 2);
				                              });
			else
				response.set_content(bytes, "application/octet-stream");
		});
		_server.set_tcp_nodelay(true);
		// Binding before the thread starts makes the port known to Address once construction ends.
		_port = _server.bind_to_any_port("127.0.0.1");
		_thread = std::thread([this] { _server.listen_after_bind(); });
		// Until the thread listens, `stop` does nothing.
		while(!_server.is_running())
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	~ContentServer()
	{
		// Stopping comes first, since join waits until the listening call returns.
		_server.stop();
		_thread.join();
	}

	std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port); }
	void Serve(const std::string &path, std::string bytes)
	{
		const std::lock_guard lock(_mutex);
		_files[path] = std::move(bytes);
	}
	std::string Bytes(const std::string &path)
	{
		const std::lock_guard lock(_mutex);
		return _files[path];
	}
	void Spoil(const std::string &path, Fault fault)
	{
		const std::lock_guard lock(_mutex);
		_faults[path] = fault;
	}
	/// The files that were asked for since the last call.
	std::vector<std::string> TakeAsked()
	{
		const std::lock_guard lock(_mutex);
		return std::exchange(_asked, {});
	}

	/// To be changed while no request is under way.
	Protocol::ResRevisionInfo Revision;

private:
	std::mutex _mutex;
	std::map<std::string, std::string> _files;
	std::map<std::string, Fault> _faults;
	std::vector<std::string> _asked;
	httplib::Server _server;
	int _port = 0;
	std::thread _thread;
};

} // namespace Tavro
