#pragma once

#include "HttpConnection/IHttpConnection.h"

namespace Tavro {

struct WebAnswer;
struct WebRequest;

/// Sends bytes as Base64 text in a web form, and reads answers written the same way. There are no retries. Only the URL is
/// logged, never the body, which holds the auth token.
class WebRequestConnection : public IHttpConnection, public Mortal {
public:
	void Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener) override;
	void Post(uint32_t seqNo, const std::string &address, std::string_view body, IHttpConnectionListener &listener) override;
	void Post(uint32_t seqNo, const std::string &address, const FormValues &form, IHttpConnectionListener &listener) override;

private:
	/// Sends the request and reports its result to the listener once.
	void WaitForRequest(uint32_t seqNo, WebRequest request, IHttpConnectionListener &listener);
};

} // namespace Tavro
