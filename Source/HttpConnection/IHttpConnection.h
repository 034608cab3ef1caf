#pragma once

#include "HttpConnection/PacketInfo.h"

#include <string_view>

namespace Tavro {

/// Receives the result of an HTTP exchange, always in a later frame than the request.
class IHttpConnectionListener {
public:
	virtual ~IHttpConnectionListener() = default;
	virtual void OnError(uint32_t seqNo, ErrorCode code) = 0;
	virtual void OnHttpResponse(uint32_t seqNo, std::string_view bytes) = 0;
};

/// The HTTP transport: sends a request's bytes and delivers the answer.
class IHttpConnection {
public:
	using FormValues = std::vector<std::pair<std::string, std::string>>;

	virtual ~IHttpConnection() = default;
	virtual void Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener) = 0;
	virtual void Post(uint32_t seqNo, const std::string &address, std::string_view body, IHttpConnectionListener &listener) = 0;
	virtual void Post(uint32_t seqNo, const std::string &address, const FormValues &form, IHttpConnectionListener &listener) = 0;
};

} // namespace Tavro
