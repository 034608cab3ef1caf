#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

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
	QORN_FIELDS(url, postString)
};

struct PromotionBadgeInfo {
	PromotionBadgeTarget target = PromotionBadgeTarget::CUSTOMBOARD;
	std::string contentsKey, badgeType;
	QORN_FIELDS(target, contentsKey, badgeType)
};

struct PromotionBannerInfo {
	int32_t pid = 0;
	std::string imageUrl, linkUrl, displayStartDate, displayEndDate;
	int64_t utcStartDate = 0, utcEndDate = 0;
	std::string typeLink, typeBanner, interworkData;
	QORN_FIELDS(pid, imageUrl, linkUrl, displayStartDate, displayEndDate, utcStartDate, utcEndDate, typeLink, typeBanner,
	            interworkData)
};

/// A reward for bringing friends.
struct AppInvitationCampaign {
	std::string title, description, imageUrl;
	int32_t order = 0;
	Json item;
	int32_t count = 0, limit = 0;
	QORN_FIELDS(title, description, imageUrl, order, item, count, limit)
};

struct AppInvitationCampaignStage : AppInvitationCampaign {
	int32_t goalCount = 0, goalTotal = 0;
	QORN_FIELDS(title, description, imageUrl, order, item, count, limit, goalCount, goalTotal)
};

struct AppInvitationData {
	std::vector<uint8_t> qrcode;
	std::string inviteCommonLink, inviteQornmsgLink, inviteFacebookLink;
	std::vector<AppInvitationCampaign> eachCampaignList;
	std::vector<AppInvitationCampaignStage> stageCampaignList;
	std::string inviteMessage;
	QORN_FIELDS(inviteCommonLink, inviteQornmsgLink, inviteFacebookLink, eachCampaignList, stageCampaignList, inviteMessage)

	Json toJson() const;
};

struct AppInvitationSenderInfo {
	std::string vid;
	QORN_FIELDS(vid)
};

// Addresses come with a backslash before each slash, and the names of events in either case.
void Read(const Json &from, PromotionBannerInfo &to);
void Read(const Json &from, AppInvitationData &to);
void Read(const Json &from, PromotionEventType &to);
void Read(const Json &from, OfferwallState &to);
void Read(const Json &from, EngagementEventType &to);
void Read(const Json &from, EngagementEventState &to);

/// The publisher's pages over the game: banners, notices, help, and the question before leaving.
namespace Promotion {

inline constexpr Family Api{"Promotion"};

/// Hears each event of its view once; the view is over at CLOSE.
using onPromotionView = Answer<PromotionEventType>;
using onBannerInfo = Answer<std::vector<PromotionBannerInfo>>;

inline void Show(std::string_view view, const Json &fields, onPromotionView listener)
{
	Api.Ask(view, fields, listener, "promotionEventType");
}

inline Json Contents(PromotionCustomType type, Text key)
{
	return {{"customType", Name(type)}, {"contentsKey", key}};
}

inline Json Banners(Text campaignType, Text bannerType)
{
	return {{"campaignType", campaignType}, {"bannerType", bannerType}};
}

// clang-format off
inline void showPromotion(PromotionType type, bool isForced, onPromotionView listener) { Show("showPromotion", {{"promotionType", Name(type)}, {"isForced", isForced}}, listener); }
inline void showCustomContents(PromotionCustomType type, Text key, onPromotionView listener) { Show("showCustomContents", Contents(type, key), listener); }
inline void showCustomContentsOnGameWindow(PromotionCustomType type, Text key, onPromotionView listener) { Show("showCustomContentsOnGameWindow", Contents(type, key), listener); }
inline void showNews(Text menu, onPromotionView listener) { Show("showNews", {{"menu", menu}}, listener); }
inline void showOfferwall(onPromotionView listener) { Show("showOfferwall", {}, listener); }
inline void showReview(onPromotionView listener) { Show("showReview", {}, listener); }
inline void showExit(onPromotionView listener) { Show("showExit", {}, listener); }
inline void showNativeReview() { Api.Send("showNativeReview"); }
inline void showUAShare(Text message, Text link, Answer<> listener) { Api.Ask("showUAShare", {{"inviteMessage", message}, {"inviteLink", link}}, listener); }

inline auto getOfferwallState() { return Value<OfferwallState>(At(Api.Send("getOfferwallState"), "offerwallState")); }
inline void getViewInfo(PromotionCustomType type, Text key, Answer<std::vector<PromotionViewInfo>> listener) { Api.Ask("getViewInfo", Contents(type, key), listener, "viewInfoList"); }
inline void getBadgeInfo(Answer<std::vector<PromotionBadgeInfo>> listener) { Api.Ask("getBadgeInfo", {}, listener, "badgeInfoList"); }
inline void getBannerInfo(PromotionCampaignType campaign, PromotionBannerType banner, onBannerInfo listener) { Api.Ask("getBannerInfo", Banners(Lower(Name(campaign)), Lower(Name(banner))), listener, "bannerInfoList"); }
inline void getBannerInfoString(Text campaign, Text banner, onBannerInfo listener) { Api.Ask("getBannerInfoString", Banners(campaign, banner), listener, "bannerInfoList"); }
inline void getAppInvitationData(Answer<AppInvitationData> listener) { Api.Ask("getAppInvitationData", {}, listener, "appInvitationData"); }
inline void getAppInvitationSenderInfo(Answer<AppInvitationSenderInfo> listener) { Api.Ask("getAppInvitationSenderInfo", {}, listener, "senderInfo"); }

/// The caller has escaped it.
inline void setAdditionalInfo(Text additionalInfo) { Api.Set("setAdditionalInfo", Escaped(additionalInfo)); }
inline auto setEngagementReady(bool isReady) { return Value<ResultAPI>(At(Api.Send("setEngagementReady", {{"isReady", isReady}}), "resultAPI")); }
inline void setEngagementListener(Answer<EngagementEventType, EngagementEventState, Json> listener) { Api.Ask("setEngagementHandler", {}, listener, "engagementEventType", "engagementEventState", "param"); }
inline bool processURI(Text uri) { return Value<bool>(At(Api.Send("processURI", {{"URI", uri}}), "processURI")); }
inline void updatePromotionData() { Api.Send("updatePromotionData"); }
inline auto strToEngagementEventType(Text name) { return Value<EngagementEventType>(name); }
inline auto strToEngagementEventState(Text name) { return Value<EngagementEventState>(name); }
// clang-format on

} // namespace Promotion

} // namespace Tavro::Qorn
