#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

/// Whether push notifications are shown while the game is in the foreground.
struct PushSetting {
	bool useForegroundRemotePush = false, useForegroundLocalPush = false;
	QORN_RECORD(PushSetting, useForegroundRemotePush, useForegroundLocalPush)
};

/// A local notification.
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
	QORN_RECORD(LocalPush, active, after, bigmsg, bigpicture, broadcastAction, bucketsize, buckettype, icon, icon_color, msg,
	            noticeId, sound, ticker, title, type)

	/// The native side expects "noticeID", but answers with "noticeId".
	Json TOJSON() const;
};

std::string toString(const PushSetting &setting);
std::string toString(const LocalPush &push);

/// Push notifications.
namespace Push {

inline constexpr Family Api{"Push"};

void getRemotePush(Answer<RemotePush> listener);
void setRemotePush(RemotePush push, Answer<RemotePush> listener);
void registerLocalPush(const LocalPush &push, Answer<LocalPush> listener);
void unregisterLocalPush(int noticeID);
void unregisterLocalPushes(const std::vector<int> &noticeIDs);
void unregisterAllLocalPushes();
void setForegroundPush(PushSetting setting, Answer<PushSetting> listener);
void getForegroundPush(Answer<PushSetting> listener);
void requestPushPermission();

} // namespace Push

} // namespace Tavro::Qorn
