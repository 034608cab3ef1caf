#pragma once

#include "HttpConnection/PacketInfo.h"

#include <string_view>

namespace Tavro {

/// Hears how an exchange ended, in a later frame than the one that began it.
class IHttpConnectionListener {
public:
	virtual ~IHttpConnectionListener() = default;
	virtual void OnError(uint32_t seqNo, ErrorCode code) = 0;
	virtual void OnHttpResponse(uint32_t seqNo, std::string_view bytes) = 0;
};

/// Carries bytes to a web server and its answer back.
class IHttpConnection {
public:
	using FormValues = std::vector<std::pair<std::string, std::string>>;

	virtual ~IHttpConnection() = default;
	virtual void Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener) = 0;
	virtual void Post(uint32_t seqNo, const std::string &address, std::string_view body, IHttpConnectionListener &listener) = 0;
	virtual void Post(uint32_t seqNo, const std::string &address, const FormValues &form, IHttpConnectionListener &listener) = 0;
};

} // namespace Tavro
