#include "Engine/Net/Network.h"

#include "Engine/Device/Device.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Engine/Objects/World.h"

#include <fstream>
#include <sstream>

namespace Tavro {

void WebExchange::Cancel()
{
	_done = {};
	if(!IsDone())
		End(WebResult::Cancelled, "cancelled");
}

void WebExchange::End(WebResult result, std::string error)
{
	if(result == WebResult::Success && Answer.Status >= 400) {
		result = WebResult::ProtocolError;
		error = "the server answered with status " + std::to_string(Answer.Status);
	}
	Answer.Result = result;
	Answer.Error = std::move(error);
}

std::unique_ptr<Network> Network::MakePlain()
{
	return std::make_unique<LoopbackNetwork>();
}

std::shared_ptr<WebExchange> Network::Add(WebRequest request, Callback<WebAnswer &> &done)
{
	auto exchange = std::make_shared<WebExchange>(std::move(request));
	exchange->_done = std::move(done);
	_exchanges.push_back(exchange);
	return exchange;
}

std::shared_ptr<WebExchange> Network::Send(WebRequest request, Callback<WebAnswer &> done)
{
	auto exchange = Add(std::move(request), done);
	const std::string &address = exchange->Request.Address;
	if(address.starts_with("http://") || address.starts_with("https://"))
		Begin(exchange);
	else
		exchange->End(WebResult::ConnectionError, "no web address: " + address);
	return exchange;
}

std::shared_ptr<WebExchange> Network::ReadPackage(const std::string &path, Callback<WebAnswer &> done)
{
	auto exchange = Add({path}, done);
	const Device &device = Device::Get();
	std::string_view inside = path;
	if(const std::string folder = device.PackageFolder() + "/"; inside.starts_with(folder))
		inside.remove_prefix(folder.size());
	const auto file = std::filesystem::path(inside).lexically_normal();
	std::ifstream in;
	if(!file.is_absolute() && !file.empty() && *file.begin() != "..")
		in.open(device.ContentFolder / file, std::ios::binary);
	std::ostringstream bytes;
	// A folder can be opened, but not read.
	if(in.is_open() && in.peek() != EOF)
		bytes << in.rdbuf();
	exchange->Answer.Status = in.is_open() && !in.bad() ? 200 : 404;
	exchange->Answer.Body = std::move(bytes).str();
	exchange->End(WebResult::Success);
	return exchange;
}

void Network::Update(double seconds)
{
	Advance(seconds);
	std::vector<std::shared_ptr<WebExchange>> ended;
	for(const auto &exchange : _exchanges)
		if(exchange->IsDone())
			ended.push_back(exchange);
	for(const auto &exchange : ended)
		std::erase(_exchanges, exchange);
	for(const auto &exchange : ended) {
		Forget(*exchange);
		World::Guard("the answer to a request", [&] { std::exchange(exchange->_done, {})(exchange->Answer); });
	}
}

} // namespace Tavro
