/*
 * Carries calls to the native side and its answers back to their handlers. `Family::Send` builds a
 * call with `createParam`, which files the handler under a number, and `callNative` prints and
 * sends it. Answers are taken in `OnFrame`, where `callEngine` parses each one and `popHandler`
 * finds the handler by that number. The same frame step runs the actions queued with `Enqueue`.
 * `InitPlugin` has to come first, because nothing is sent until `OnCreate` has set `_receiver`.
 */
#include "QornPlugin.h"

#include "Engine/Device/NativeBridge.h"
#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"

#include <set>

using namespace Tavro::Qorn;

namespace Tavro {

DESCRIBE(QornPlugin, Component)

namespace {

/// The native side expects these two names.
constexpr const char *ReceiverName = "QornPlugin", *Host = "tavro";

/// The classes whose answers are listened to.
const std::set<std::string, std::less<>> Routed = {
    "Configuration", "Auth",    "AccountV2",      "SocialQorn",     "SocialFacebook",  "SocialGoogle", "Promotion", "Push",
    "IAP",           "StoreV2", "PlatformHelper", "ProviderGoogle", "AccountV2Helper", "SocialV2",     "DataStore"};

using Events = std::set<std::string>;

/// The events that a view reports to its listener, each once. Empty for other calls.
Events EventsOf(std::string_view className, std::string_view method)
{
	static const std::set<std::string_view> views = {"showPromotion", "showCustomContents", "showCustomContentsOnGameWindow",
	                                                 "showOfferwall", "showNews",           "showReview"};
	// Leaving has its own set: EXIT takes the place of the playback events.
	if(className == "Promotion" && method == "showExit")
		return {"OPEN", "CLOSE", "EXIT"};
	if(className == "Promotion" && views.contains(method))
		return {"OPEN", "CLOSE", "START_PLAYBACK", "FINISH_PLAYBACK"};
	return {};
}

struct Waiting {
	std::string ClassName, Method;
	QornPlugin::Handler Handler;
	// The events still to come. Empty from the start for ordinary calls, which are therefore done
	// after one answer.
	Events Awaited;
};

int32_t handlerId = 0;
std::map<int32_t, Waiting> callbackHandler;
QornPlugin::Handler userEngagementHandler, accountV2ProviderChangeHandler;

/// The slot of a persistent listener, which stays until it is replaced; null for other calls.
QornPlugin::Handler *StandingHandler(std::string_view className, std::string_view method)
{
	if(className == "AccountV2" && method == "setProviderChangedListener")
		return &accountV2ProviderChangeHandler;
	return className == "Promotion" && method == "setEngagementHandler" ? &userEngagementHandler : nullptr;
}

int32_t pushHandler(std::string_view className, std::string_view method, QornPlugin::Handler handler)
{
	// A standing listener goes to its slot and not into the map, but still uses up a number, so
	// that its call carries one too.
	if(QornPlugin::Handler *standing = StandingHandler(className, method))
		*standing = std::move(handler);
	else
		callbackHandler[handlerId] = {std::string(className), std::string(method), std::move(handler),
		                              EventsOf(className, method)};
	return handlerId++;
}

QornPlugin::Handler popHandler(const Json &answer)
{
	const auto className = Value<std::string>(At(answer, "class")), method = Value<std::string>(At(answer, "method"));
	const int32_t id = Value(At(answer, "handler"), -1);
	// Promotion answers without a number are dropped here, even those meant for the engagement
	// listener.
	if(!Routed.contains(className) || (className == "Promotion" && id == -1))
		return {};
	// Found by class and method alone, so the listener keeps receiving whatever number the answer
	// carries.
	if(const QornPlugin::Handler *standing = StandingHandler(className, method))
		return *standing;
	const auto entry = callbackHandler.find(id);
	if(entry == callbackHandler.end())
		return {};
	Waiting &waiting = entry->second;
	// Each event passes once; a repeated or unexpected one is ignored and the entry stays. For
	// `showExit`, OPEN and CLOSE leave EXIT awaited, and the entry goes when EXIT arrives.
	if(!waiting.Awaited.empty() && !waiting.Awaited.erase(Upper(Value<std::string>(At(answer, "promotionEventType")))))
		return {};
	// Check class and method, so that the answer to another call is not misread.
	const QornPlugin::Handler handler = waiting.ClassName == className && waiting.Method == method ? waiting.Handler : nullptr;
	// The handler was copied above, so it outlives the entry.
	if(waiting.Awaited.empty())
		callbackHandler.erase(entry);
	return handler;
}

} // namespace

void QornPlugin::InitPlugin()
{
	// The object bears the name that calls give as "targetObject".
	Object::Make(ReceiverName).Add<QornPlugin>();
}

void QornPlugin::OnCreate()
{
	Scene::Persist(Owner());
	_receiver = this;
}

void QornPlugin::OnFrame(float)
{
	for(const std::string &answer : NativeBridge::Get().TakeMessages())
		World::Guard(*this, "callEngine", [&] { callEngine(answer); });
	const std::lock_guard guard(_queueLock);
	while(!_executionQueue.empty()) {
		// Taken off the queue before it runs, so an action that fails is not run again.
		const auto action = std::move(_executionQueue.front());
		_executionQueue.pop_front();
		World::Guard(*this, "action", action);
	}
}

Json QornPlugin::createParam(std::string_view className, std::string_view methodName, Handler handler)
{
	Json call = {{"targetObject", ReceiverName}, {"class", className}, {"method", methodName}, {"platform", Host}};
	// Files the handler as a side effect, so the returned call should be sent, and only once.
	// Without a handler there is no "handler" member.
	if(handler)
		call["handler"] = pushHandler(className, methodName, std::move(handler));
	return call;
}

Json QornPlugin::callNative(const Json &call)
{
	// Null before the receiver exists, and also for a reply that is not valid JSON.
	return _receiver ? Parse(NativeBridge::Get().Call(Print(call))) : Json();
}

void QornPlugin::callEngine(const std::string &answerText)
{
	const Json answer = Parse(answerText);
	if(const Handler handler = popHandler(answer))
		handler(answer);
}

void QornPlugin::Enqueue(Routine routine)
{
	// `std::function` needs a copyable target, so the routine sits behind a shared pointer. It is
	// moved out when it starts and can run only once.
	Enqueue([this, kept = std::make_shared<Routine>(std::move(routine))] { StartRoutine(std::move(*kept)); });
}

void QornPlugin::Enqueue(std::function<void()> action)
{
	const std::lock_guard guard(_queueLock);
	_executionQueue.push_back(std::move(action));
}

std::future<bool> QornPlugin::EnqueueAsync(std::function<void()> action)
{
	// The task is shared because `std::packaged_task` cannot be copied. An exception from `action`
	// ends up in the future, where `get` rethrows it. Waiting on the thread that runs `OnFrame`
	// would block for good, as the action runs there.
	const auto task = std::make_shared<std::packaged_task<bool()>>([action = std::move(action)] {
		action();
		return true;
	});
	std::future<bool> done = task->get_future();
	Enqueue([task] { (*task)(); });
	return done;
}

Json Family::Send(std::string_view method, const Json &fields, QornPlugin::Handler handler) const
{
	Json call = QornPlugin::createParam(ClassName, method, std::move(handler));
	// A call without fields passes null, which `update` would reject by throwing. Fields with the
	// name of a standard member, such as "method", replace it.
	if(fields.is_object())
		call.update(fields);
	return QornPlugin::callNative(call);
}

QornPlugin::Handler Family::WithResult(Answer<Json> tell)
{
	return [tell = std::move(tell)](const Json &answer) {
		// An answer without a "resultAPI" object does not reach the listener at all.
		if(const Json &result = At(answer, "resultAPI"); result.is_object())
			tell(Value<ResultAPI>(result), answer);
	};
}

} // namespace Tavro
