/*
 * Declares the records, enumerations and calls for promotion views, banners, badges, the offerwall
 * and invitations. The field lists in QORN_RECORD drive the conversions: `ReadFields` and `ToJson`
 * walk them and use the field names as JSON keys. Types whose JSON differs from the generic rules
 * have a `Read` overload here, which `Value` picks by type. Calls with a listener answer later,
 * while those that return a value read it from the native side's immediate reply.
 */
#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

// Calls send the names of the members and not their numbers, so renaming a member changes what the
// native side receives.
NAMED_ENUM(PromotionType, BANNERLEGACY = -1, BANNER = 0, NEWS = 1, NOTICE = 2)
NAMED_ENUM(PromotionCustomType, VIEW = 0, BOARD = 1, SPOT = 2, DIRECT = 3)
NAMED_ENUM(PromotionEventType, OPEN = 0, CLOSE = 1, START_PLAYBACK = 2, FINISH_PLAYBACK = 3, EXIT = 4, GOBACK = 5)
NAMED_ENUM(PromotionCampaignType, EVENT = 0, NOTICE = 1, ALL = 2)
NAMED_ENUM(PromotionBannerType, GREAT = 0, SMALL = 1, ROLLING = 2)
NAMED_ENUM(PromotionBadgeTarget, NEWS = 0, NOTICE = 1, CUSTOMVIEW = 2, CUSTOMBOARD = 3)
NAMED_ENUM(OfferwallState, ENABLED = 0, DISABLED = 1, UNKNOWN = 2)
/// Spelled as the native side spells them.
NAMED_ENUM(EngagementEventType, EVENT_TYPE = 0, PROMOTION_VIEW = 1, OFFERWALL_VIEW = 2, USERACQUISTION = 3, COUPON = 4,
           AUTH_LOGIN_VIEW = 5, SOCIAL_INQUIRY_VIEW = 6, EVENT = 7, IAP_UPDATED = 8, IAP_PURCHASE = 9, IAP_PROMOTE = 10,
           COMPANION = 11, SOCIAL_MYINQUIRY_VIEW = 12, SOCIAL_PROFILE_VIEW = 13)
NAMED_ENUM(EngagementEventState, BEGIN = 0, FINISH = 1, START = 2, END = 3)

struct PromotionViewInfo {
	std::string url, postString;
	// The names listed here are also the JSON keys. A field left out is neither read nor written
	// by the generic functions.
	QORN_RECORD(PromotionViewInfo, url, postString)
};

struct PromotionBadgeInfo {
	// Stays when the answer has no target or a name that does not match exactly: "NEWS" is
	// recognized, "news" leaves CUSTOMBOARD. A number is taken as the member's value, so 1 gives
	// NOTICE.
	PromotionBadgeTarget target = PromotionBadgeTarget::CUSTOMBOARD;
	std::string contentsKey, badgeType;
	QORN_RECORD(PromotionBadgeInfo, target, contentsKey, badgeType)
};

struct PromotionBannerInfo {
	int32_t pid = 0;
	std::string imageUrl, linkUrl, displayStartDate, displayEndDate;
	// Only JSON integers are read; a number sent as a text leaves the 0.
	int64_t utcStartDate = 0, utcEndDate = 0;
	std::string typeLink, typeBanner, interworkData;
	QORN_RECORD(PromotionBannerInfo, pid, imageUrl, linkUrl, displayStartDate, displayEndDate, utcStartDate, utcEndDate, typeLink,
	            typeBanner, interworkData)
};

/// A reward for bringing friends.
struct AppInvitationCampaign {
	std::string title, description, imageUrl;
	int32_t order = 0;
	// Kept as JSON of whatever shape the answer has, with its strings still escaped.
	Json item;
	int32_t count = 0, limit = 0;
	QORN_RECORD(AppInvitationCampaign, title, description, imageUrl, order, item, count, limit)
};

struct AppInvitationCampaignStage : AppInvitationCampaign {
	int32_t goalCount = 0, goalTotal = 0;
	// Repeats the inherited fields, because reading and writing a stage walk this list alone.
	QORN_RECORD(AppInvitationCampaignStage, title, description, imageUrl, order, item, count, limit, goalCount, goalTotal)
};

struct AppInvitationData {
	// The decoded bytes. The JSON holds them as hex text, which is why they are missing from the
	// list below and handled by `Read` and `toJson`; the generic `ToJson` would write a list of
	// numbers.
	std::vector<uint8_t> qrcode;
	std::string inviteCommonLink, inviteQornmsgLink, inviteFacebookLink;
	std::vector<AppInvitationCampaign> eachCampaignList;
	std::vector<AppInvitationCampaignStage> stageCampaignList;
	std::string inviteMessage;
	QORN_RECORD(AppInvitationData, inviteCommonLink, inviteQornmsgLink, inviteFacebookLink, eachCampaignList, stageCampaignList,
	            inviteMessage)

	Json toJson() const;
};

struct AppInvitationSenderInfo {
	std::string vid;
	QORN_RECORD(AppInvitationSenderInfo, vid)
};

// The invitation records are logged as their name and their JSON.
std::string toString(const AppInvitationCampaign &campaign);
std::string toString(const AppInvitationCampaignStage &stage);
std::string toString(const AppInvitationData &data);
std::string toString(const AppInvitationSenderInfo &sender);

// Addresses come with a backslash before each slash, and the names of events in either case.
void Read(const Json &from, PromotionBannerInfo &to);
void Read(const Json &from, AppInvitationData &to);
// These overloads must be visible wherever such a value is read. Otherwise the generic template
// would be used without any error, and it accepts exact names only.
void Read(const Json &from, PromotionEventType &to);
void Read(const Json &from, OfferwallState &to);
void Read(const Json &from, EngagementEventType &to);
void Read(const Json &from, EngagementEventState &to);

/// The publisher's pages over the game: banners, notices, help, and the question before leaving.
namespace Promotion {

// The class name sent with each call. It must also be in `Routed` in QornPlugin.cpp, or the
// answers are dropped.
inline constexpr Family Api{"Promotion"};

/// Runs once for each event of its view; CLOSE is the last.
using onPromotionView = Answer<PromotionEventType>;
using onPromotionBannerInfo = Answer<std::vector<PromotionBannerInfo>>;

void showPromotion(PromotionType type, bool isForced, onPromotionView listener);
void showCustomContents(PromotionCustomType type, Text key, onPromotionView listener);
void showCustomContentsOnGameWindow(PromotionCustomType type, Text key, onPromotionView listener);
void showNews(Text menu, onPromotionView listener);
void showOfferwall(onPromotionView listener);
void showReview(onPromotionView listener);
void showExit(onPromotionView listener);
void showNativeReview();
void showUAShare(Text message, Text link, Answer<> listener);

// Answers at once. UNKNOWN until the plugin's receiver exists, as no call reaches the native side
// before that.
OfferwallState getOfferwallState();
void getViewInfo(PromotionCustomType type, Text key, Answer<std::vector<PromotionViewInfo>> listener);
void getBadgeInfo(Answer<std::vector<PromotionBadgeInfo>> listener);
void getBannerInfo(PromotionCampaignType campaign, PromotionBannerType banner, onPromotionBannerInfo listener);
// For campaign and banner names that the enumerations lack; they are sent exactly as given.
void getBannerInfoString(Text campaign, Text banner, onPromotionBannerInfo listener);
void getAppInvitationData(Answer<AppInvitationData> listener);
void getAppInvitationSenderInfo(Answer<AppInvitationSenderInfo> listener);

/// The caller has escaped it.
void setAdditionalInfo(Text additionalInfo);
// Returns a default `ResultAPI` when the reply carries none.
ResultAPI setEngagementReady(bool isReady);
// There is one slot for this listener: a second call replaces the first listener, and its answers
// are not tied to a particular call.
void setEngagementListener(Answer<EngagementEventType, EngagementEventState, Json> listener);
bool processURI(Text uri);
void updatePromotionData();
EngagementEventType strToEngagementEventType(Text name);
EngagementEventState strToEngagementEventState(Text name);

} // namespace Promotion

} // namespace Tavro::Qorn
