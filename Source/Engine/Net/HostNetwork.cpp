#include "Engine/Net/HostNetwork.h"

#include "Engine/Net/HostSockets.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>

namespace Tavro {

using Clock = std::chrono::steady_clock;

/// Percent-encodes blanks and letters beyond ASCII, which files may have in their names. The host and what has a meaning in an
/// address stay.
static std::string EncodeAddress(const std::string &address)
{
	std::string encoded;
	const size_t path = address.find('/', address.find("//") + 2);
	for(size_t i = 0; i < address.size(); ++i) {
		const auto byte = static_cast<unsigned char>(address[i]);
		if(i < path || (byte > ' ' && byte < 127)) {
			encoded += address[i];
			continue;
		}
		char code[4];
		std::snprintf(code, sizeof(code), "%%%02X", byte);
		encoded += code;
	}
	return encoded;
}

/// The pending web requests, all in one libcurl multi handle.
class HostNetwork::Web {
public:
	Web()
	{
		curl_global_init(CURL_GLOBAL_DEFAULT);
		_multi = curl_multi_init();
	}
	~Web()
	{
		_transfers.clear();
		curl_multi_cleanup(_multi);
	}

	void Begin(const std::shared_ptr<WebExchange> &exchange) { _transfers.try_emplace(exchange.get(), exchange, _multi); }
	void Forget(WebExchange &exchange) { _transfers.erase(&exchange); }
	void Advance()
	{
		int running = 0;
		curl_multi_perform(_multi, &running);
		int left = 0;
		while(const CURLMsg *message = curl_multi_info_read(_multi, &left)) {
			Transfer *transfer = nullptr;
			curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
			transfer->Finish(message->data.result);
		}
		for(auto &[exchange, transfer] : _transfers)
			transfer.CheckSilence();
	}

private:
	class Transfer {
	public:
		Transfer(const std::shared_ptr<WebExchange> &exchange, CURLM *multi)
		    : _exchange(exchange), _multi(multi), _curl(curl_easy_init())
		{
			const WebRequest &request = exchange->Request;
			const bool isSafe = request.Address.starts_with("https:");
			Set(CURLOPT_URL, EncodeAddress(request.Address).c_str());
			Set(CURLOPT_PRIVATE, this);
			Set(CURLOPT_NOSIGNAL, 1L);
			// An abandoned look-up of a host must not hold up the game, least of all while it closes.
			Set(CURLOPT_QUICK_EXIT, 1L);
			// Every encoding that the library knows: some web servers keep their files compressed.
			Set(CURLOPT_ACCEPT_ENCODING, "");
			Set(CURLOPT_PROTOCOLS_STR, "http,https");
			if(request.Body) {
				Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.Body->size()));
				Set(CURLOPT_POSTFIELDS, request.Body->data());
				// No `Expect: 100-continue`: a server that ignores it costs a second.
				AddHeader("Expect:");
				// When a kept-alive connection closes without an answer, the library sends the request again, although the server
				// may have carried it out.
				Set(CURLOPT_FRESH_CONNECT, 1L);
				// Nothing would use this one again, and it would hold a thread of the server.
				Set(CURLOPT_FORBID_REUSE, 1L);
			}
			else {
				// Only requests without a body follow redirects, and never to a less secure protocol.
				Set(CURLOPT_FOLLOWLOCATION, 1L);
				Set(CURLOPT_MAXREDIRS, 5L);
				Set(CURLOPT_REDIR_PROTOCOLS_STR, isSafe ? "https" : "http,https");
			}
			for(const auto &[name, value] : request.Headers)
				AddHeader(name + ": " + value);
			Set(CURLOPT_HTTPHEADER, _headers);
			if(request.TimeLimit > 0)
				Set(CURLOPT_TIMEOUT_MS, long(request.TimeLimit * 1000));
			if(request.Address.starts_with("http://127.") || request.Address.starts_with("http://localhost"))
				Set(CURLOPT_PROXY, "");
			Set(CURLOPT_WRITEFUNCTION, &Transfer::Write);
			Set(CURLOPT_WRITEDATA, this);
			Set(CURLOPT_HEADERFUNCTION, &Transfer::Header);
			Set(CURLOPT_HEADERDATA, this);
			curl_multi_add_handle(_multi, _curl);
		}
		~Transfer()
		{
			curl_multi_remove_handle(_multi, _curl);
			curl_easy_cleanup(_curl);
			curl_slist_free_all(_headers);
		}

		void Finish(CURLcode code)
		{
			// A failure after the answer has begun: it was truncated, too long, or badly redirected.
			const WebResult failure =
			    _isAnswered && code != CURLE_OPERATION_TIMEDOUT ? WebResult::DataProcessingError : WebResult::ConnectionError;
			End(code ? failure : WebResult::Success, !code        ? ""
			                                         : _isTooLong ? "the answer is too long"
			                                                      : curl_easy_strerror(code));
		}
		void CheckSilence()
		{
			const double limit = _exchange->Request.SilenceLimit;
			if(limit > 0 && Clock::now() - _lastByte > std::chrono::duration<double>(limit))
				End(WebResult::ConnectionError, "the server fell silent");
		}

	private:
		void End(WebResult result, std::string error)
		{
			if(_exchange->IsDone())
				return;
			long status = 0;
			curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
			_exchange->Answer.Status = int(status);
			_exchange->End(result, std::move(error));
		}
		template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(_curl, option, value); }
		void AddHeader(const std::string &line) { _headers = curl_slist_append(_headers, line.c_str()); }
		static size_t Write(const char *bytes, size_t, size_t count, Transfer *self)
		{
			WebExchange &exchange = *self->_exchange;
			self->_lastByte = Clock::now();
			curl_off_t expected = 0;
			curl_easy_getinfo(self->_curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
			exchange._expected = size_t(std::max<curl_off_t>(expected, 0));
			self->_isTooLong = std::max(exchange._received + count, exchange._expected) > exchange.Request.SizeLimit;
			if(self->_isTooLong)
				return 0;
			exchange.Answer.Body.append(bytes, count);
			exchange._received += count;
			return count;
		}
		static size_t Header(const char *bytes, size_t, size_t count, Transfer *self)
		{
			self->_lastByte = Clock::now();
			self->_isAnswered = true;
			std::string_view line(bytes, count);
			while(line.ends_with('\n') || line.ends_with('\r'))
				line.remove_suffix(1);
			auto &headers = self->_exchange->Answer.Headers;
			// Each response of a redirect chain starts its headers again.
			if(line.starts_with("HTTP/"))
				headers.clear();
			else if(const size_t colon = line.find(':'); colon != line.npos) {
				const size_t value = std::min(line.find_first_not_of(' ', colon + 1), line.size());
				headers.emplace_back(line.substr(0, colon), line.substr(value));
			}
			return count;
		}

		std::shared_ptr<WebExchange> _exchange;
		CURLM *_multi;
		CURL *_curl;
		curl_slist *_headers = nullptr;
		Clock::time_point _lastByte = Clock::now();
		bool _isAnswered = false, _isTooLong = false;
	};

	CURLM *_multi;
	std::map<WebExchange *, Transfer> _transfers;
};

HostNetwork::HostNetwork() : _web(std::make_unique<Web>()), _sockets(std::make_unique<HostSockets>())
{
	// Writing to a connection that the peer closed must be an error, not a fatal signal.
	std::signal(SIGPIPE, SIG_IGN);
}

HostNetwork::~HostNetwork() = default;

void HostNetwork::Begin(const std::shared_ptr<WebExchange> &exchange)
{
	_web->Begin(exchange);
}
void HostNetwork::Advance(double)
{
	_web->Advance();
}
void HostNetwork::Forget(WebExchange &exchange)
{
	_web->Forget(exchange);
}

std::shared_ptr<TcpSocket> HostNetwork::MakeSocket(TcpHandlers handlers)
{
	return _sockets->Make(std::move(handlers));
}
std::unique_ptr<Network::Listener> HostNetwork::Listen(int port, Accept accept)
{
	return _sockets->Listen(port, std::move(accept));
}

} // namespace Tavro
