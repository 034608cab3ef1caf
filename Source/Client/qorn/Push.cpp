/*
 * Sends the push calls and converts notifications and settings to and from JSON. Calls with a
 * listener name the answer's key for the record, while the unregister calls and the permission
 * request are sent without one.
 */
#include "Push.h"

namespace Tavro::Qorn {

Json LocalPush::TOJSON() const
{
	// Needs a name: `items()` only refers to the object, so a temporary could be gone before the
	// loop runs.
	const Json fields = ToJson(*this);
	Json json;
	// Number 7 in `noticeId` goes out as "noticeID": 7. `icon_color` is parsed to be sent as JSON
	// and not as a quoted text; an empty or invalid one becomes null.
	for(const auto &[key, value] : fields.items())
		json[key == "noticeId" ? "noticeID" : key] = key == "icon_color" ? Parse(icon_color) : value;
	return json;
}

std::string toString(const PushSetting &setting)
{
	return "PushSetting {" + ListFields(setting);
}

std::string toString(const LocalPush &push)
{
	// Each name must be a field of the record, since `ListFields` looks it up with `at`, which
	// throws.
	return "LocalPush { " + ListFields(push, {"noticeId", "title", "msg", "after"});
}

void Push::getRemotePush(Answer<RemotePush> listener)
{
	Api.Ask("getRemotePush", {}, listener, "remotePush");
}

void Push::setRemotePush(RemotePush push, Answer<RemotePush> listener)
{
	Api.Ask("setRemotePush", {{"remotePush", ToJson(push)}}, listener, "remotePush");
}

void Push::registerLocalPush(const LocalPush &push, Answer<LocalPush> listener)
{
	Api.Ask("registerLocalPush", {{"localPush", push.TOJSON()}}, listener, "localPush");
}

void Push::unregisterLocalPush(int noticeID)
{
	Api.Send("unregisterLocalPush", {{"noticeID", noticeID}});
}

void Push::unregisterLocalPushes(const std::vector<int> &noticeIDs)
{
	// The numbers go out as texts, {3, 5} as ["3","5"], and an empty list as null; the single call
	// above sends a plain number.
	Api.Send("unregisterLocalPushes", {{"noticeIDs", TextList(noticeIDs)}});
}

void Push::unregisterAllLocalPushes()
{
	Api.Send("unregisterAllLocalPushes");
}

void Push::setForegroundPush(PushSetting setting, Answer<PushSetting> listener)
{
	Api.Ask("setForegroundPush", {{"pushSetting", ToJson(setting)}}, listener, "pushSetting");
}

void Push::getForegroundPush(Answer<PushSetting> listener)
{
	Api.Ask("getForegroundPush", {}, listener, "pushSetting");
}

void Push::requestPushPermission()
{
	Api.Send("requestPushPermission");
}

} // namespace Tavro::Qorn
