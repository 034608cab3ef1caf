#pragma once

#include "Client/qorn/ResultAPI.h"
#include "Engine/Objects/Component.h"

#include <deque>
#include <future>
#include <mutex>

namespace Tavro {

/// The bridge to the native side of the publisher's platform. A call is a JSON text, and so is its synchronous reply. Later
/// answers arrive on the main thread, with the id of the call's handler. Before `InitPlugin` nothing is sent or received.
class QornPlugin : public Component {
public:
	using Json = Qorn::Json;
	using Handler = std::function<void(const Json &answer)>;

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override;

	/// Makes the object that receives the answers.
	static void InitPlugin();
	static bool Exists() { return bool(_receiver); }
	/// Builds the header of a call. The handler runs once for a plain call, for each event of a view, and always for a listener.
	static Json createParam(std::string_view className, std::string_view methodName, Handler handler = {});
	/// Sends a call and returns the synchronous reply.
	static Json callNative(const Json &call);
	/// Dispatches an answer to its handler; an answer without one is dropped.
	static void callEngine(const std::string &answerText);

	// Queues a routine for the next frame. Thread-safe.
	void Enqueue(Routine routine);
	void Enqueue(std::function<void()> action);
	std::future<bool> EnqueueAsync(std::function<void()> action);

private:
	static inline Ref<QornPlugin> _receiver;
	std::recursive_mutex _queueLock;
	std::deque<std::function<void()>> _executionQueue;
};

namespace Qorn {

/// Receives a call's result and its values.
template <class... Values> using Answer = std::function<void(const ResultAPI &, const Values &...)>;

/// One class of the platform's API, with helpers to build its calls.
struct Family {
	/// Sends a call and returns the synchronous reply.
	Json Send(std::string_view method, const Json &fields = {}, QornPlugin::Handler handler = {}) const;
	/// The reply's value under the method's own name.
	template <class T> T Get(std::string_view method, T fallback = {}) const { return Value(At(Send(method), method), fallback); }
	/// Sends a value under the method's own name.
	Json Set(const char *method, const Json &value) const { return Send(method, {{method, value}}); }
	/// `keys`: the answer's key for each of the listener's values. An answer without a result is dropped.
	template <class... Values>
	void Ask(std::string_view method, const Json &fields, Answer<Values...> listener, auto... keys) const
	{
		AskFor(method, fields, listener, [=](const ResultAPI &result, [[maybe_unused]] const Json &answer) {
			listener(result, Value<Values>(At(answer, keys))...);
		});
	}
	/// Like `Ask`, for values that need conversion: `tell` calls the listener.
	void AskFor(std::string_view method, const Json &fields, const auto &listener, Answer<Json> tell) const
	{
		Send(method, fields, listener ? WithResult(std::move(tell)) : nullptr);
	}
	/// A handler that reads the answer's result first, and drops an answer without one.
	static QornPlugin::Handler WithResult(Answer<Json> tell);

	std::string_view ClassName;
};

} // namespace Qorn

} // namespace Tavro
