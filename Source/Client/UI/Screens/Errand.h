#pragma once

#include "HttpConnection/NetworkManager.h"

namespace Tavro {

/// What a screen has asked of the game server: one thing at a time, so that a second press pays nothing twice, and over
/// on every road, so that no button stays dead. It is a member of its screen, and what it would call goes with it.
///
///     _purchase.Send(request, [this](const ResShopBuyItem &answer) { ShowAcquired(answer); }, [this] { Invalidate(); });
///
/// The player's records are up to date when the answer is told. Why the server refused is shown by `UIManager`.
class Errand : public Mortal {
public:
	bool IsUnderWay() const { return _isUnderWay; }

	/// False while the last one is under way. `onFailure`: it was refused or lost, or its answer was empty. Both may send
	/// the next one.
	template <class Request>
	bool Send(const Request &request, std::function<void(const typename Request::Answer &)> onAnswer = {},
	          std::function<void()> onFailure = {}, RequestOptions options = {})
	{
		if(std::exchange(_isUnderWay, true))
			return false;
		const auto isAnswered = std::make_shared<bool>();
		options.OnEnded = {this, [=, this](bool) {
			                   if(*isAnswered)
				                   return;
			                   _isUnderWay = false;
			                   if(onFailure)
				                   onFailure();
		                   }};
		const auto answered = [=, this](const typename Request::Answer &answer) {
			if(std::exchange(*isAnswered, true))
				return;
			_isUnderWay = false;
			if(onAnswer)
				onAnswer(answer);
		};
		NetworkManager::Instance().SendRequest(request, HttpConnectionHandler::Receive<typename Request::Answer>(this, answered),
		                                       std::move(options));
		return true;
	}

private:
	bool _isUnderWay = false;
};

} // namespace Tavro
