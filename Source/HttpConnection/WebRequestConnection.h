#pragma once

#include "HttpConnection/IHttpConnection.h"

namespace Tavro {

struct WebAnswer;
struct WebRequest;

/// Sends bytes as Base64 text in a web form, and reads answers written the same way. Every exchange is made once. A log
/// names its address, never what it says: the sign-in travels in it.
class WebRequestConnection : public IHttpConnection, public Mortal {
public:
	void Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener) override;
	void Post(uint32_t seqNo, const std::string &address, std::string_view body, IHttpConnectionListener &listener) override;
	void Post(uint32_t seqNo, const std::string &address, const FormValues &form, IHttpConnectionListener &listener) override;

private:
	/// Sends, and tells the listener once how it has ended.
	void WaitForRequest(uint32_t seqNo, WebRequest request, IHttpConnectionListener &listener);
};

} // namespace Tavro
