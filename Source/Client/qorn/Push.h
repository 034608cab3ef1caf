#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

/// Whether notices are shown while the game is played.
struct PushSetting {
	bool useForegroundRemotePush = false, useForegroundLocalPush = false;
	QORN_FIELDS(useForegroundRemotePush, useForegroundLocalPush)
};

/// A notice that the device shows by itself.
struct LocalPush {
	int32_t noticeId = 0;
	std::string title, msg;
	/// Seconds from now.
	int64_t after = 0;
	std::string bigmsg, ticker, type, icon, sound, active, broadcastAction;
	int32_t buckettype = 0, bucketsize = 0;
	std::string bigpicture;
	/// A JSON text.
	std::string icon_color;
	QORN_FIELDS(active, after, bigmsg, bigpicture, broadcastAction, bucketsize, buckettype, icon, icon_color, msg, noticeId,
	            sound, ticker, title, type)

	/// The native side spells the id one way when it reads and another when it writes.
	Json TOJSON() const
	{
		const Json fields = ToJson(*this);
		Json json;
		for(const auto &[key, value] : fields.items())
			json[key == "noticeId" ? "noticeID" : key] = key == "icon_color" ? Parse(icon_color) : value;
		return json;
	}
};

/// Notices while the game is closed.
namespace Push {

inline constexpr Family Api{"Push"};

// clang-format off
inline void getRemotePush(Answer<RemotePush> listener) { Api.Ask("getRemotePush", {}, listener, "remotePush"); }
inline void setRemotePush(RemotePush push, Answer<RemotePush> listener) { Api.Ask("setRemotePush", {{"remotePush", ToJson(push)}}, listener, "remotePush"); }
inline void registerLocalPush(const LocalPush &push, Answer<LocalPush> listener) { Api.Ask("registerLocalPush", {{"localPush", push.TOJSON()}}, listener, "localPush"); }
inline void unregisterLocalPush(int noticeID) { Api.Send("unregisterLocalPush", {{"noticeID", noticeID}}); }
inline void unregisterLocalPushes(const std::vector<int> &noticeIDs) { Api.Send("unregisterLocalPushes", {{"noticeIDs", TextList(noticeIDs)}}); }
inline void unregisterAllLocalPushes() { Api.Send("unregisterAllLocalPushes"); }
inline void setForegroundPush(PushSetting setting, Answer<PushSetting> listener) { Api.Ask("setForegroundPush", {{"pushSetting", ToJson(setting)}}, listener, "pushSetting"); }
inline void getForegroundPush(Answer<PushSetting> listener) { Api.Ask("getForegroundPush", {}, listener, "pushSetting"); }
inline void requestPushPermission() { Api.Send("requestPushPermission"); }
// clang-format on

} // namespace Push

} // namespace Tavro::Qorn
