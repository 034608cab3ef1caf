#pragma once

#include "HttpConnection/NetworkManager.h"

#include <optional>

namespace Tavro {

/// A screen's request to the game server. Only one runs at a time, so that a second tap never pays twice, and it ends in every
/// case, so that no button stays locked. Make it a member of the screen: its callbacks are dropped with it.
///
///     _purchase.Send(request, [this](const ResShopBuyItem &answer) { ShowAcquired(answer); }, [this] { Invalidate(); });
///
/// A request that `UserManager` wraps goes through its wrapper:
///
///     if(const auto reply = _reset.Begin<ResSkillReset>([this](const ResSkillReset &answer) { Show(answer); }))
///         user.SkillReset(user.CharacterId, skillId, *reply);
///
/// From the queuing of a blocking request to its answer neither a touch nor the back key can close the screen. The player's
/// records are up to date when the callback runs. The server's errors are shown by `UIManager`.
class Errand : public Mortal {
public:
	bool IsUnderWay() const { return _isUnderWay; }

	/// False while the previous request is pending. `onFailure`: the request was refused or lost, or its answer was empty. Both
	/// callbacks may send the next request.
	template <class Request>
	bool Send(const Request &request, std::function<void(const typename Request::Answer &)> onAnswer = {},
	          std::function<void()> onFailure = {}, RequestOptions options = {})
	{
		auto reply = Begin<typename Request::Answer>(std::move(onAnswer), std::move(onFailure));
		if(reply)
			NetworkManager::Instance().SendRequest(request, std::move(*reply), std::move(options));
		return reply.has_value();
	}

	/// Empty while the previous request is pending. The errand is busy until the reply's `OnEnded` runs.
	template <class Answer>
	[[nodiscard]] std::optional<Reply<Answer>> Begin(std::function<void(const Answer &)> onAnswer = {},
	                                                 std::function<void()> onFailure = {})
	{
		if(std::exchange(_isUnderWay, true))
			return std::nullopt;
		const auto isAnswered = std::make_shared<bool>();
		const auto answered = [=, this](const Answer &answer) {
			if(std::exchange(*isAnswered, true))
				return;
			_isUnderWay = false;
			if(onAnswer)
				onAnswer(answer);
		};
		const auto ended = [=, this](bool) {
			if(*isAnswered)
				return;
			_isUnderWay = false;
			if(onFailure)
				onFailure();
		};
		return Reply<Answer>(Callback<const Answer &>(this, answered), Callback<bool>(this, ended));
	}

private:
	bool _isUnderWay = false;
};

} // namespace Tavro
