/*
 * Sends the promotion calls of the game to the native side and turns the answers into records and
 * enumeration members. Each call builds its fields and hands them to `Api`, either with `Ask`,
 * which names the answer's keys for the listener, or with `Send`, whose returned JSON is read at
 * once. The `Read` overloads come into play when `Value` or a record's field list meets their
 * types. They undo what `Parse` leaves in place, such as backslashes in addresses.
 */
#include "Promotion.h"

#include "Utils/TavroEnum.h"

#include <charconv>

namespace Tavro::Qorn {

void Read(const Json &from, PromotionBannerInfo &to)
{
	// `Parse` keeps strings escaped, so an address arrives as `a\/b` and becomes `a/b` here. The
	// other texts keep their escapes.
	ReadFields(from, to);
	std::erase(to.imageUrl, '\\');
	std::erase(to.linkUrl, '\\');
	// The word "null" sent as a text, in either case, counts as no data.
	if(Lower(to.interworkData) == "null")
		to.interworkData.clear();
}

void Read(const Json &from, AppInvitationData &to)
{
	// Fills the listed fields only; `qrcode` is not among them and is decoded below. Lists are
	// appended to, so `to` should start out empty.
	ReadFields(from, to);
	for(std::string *link : {&to.inviteCommonLink, &to.inviteQornmsgLink, &to.inviteFacebookLink})
		std::erase(*link, '\\');
	for(AppInvitationCampaign &campaign : to.eachCampaignList)
		std::erase(campaign.imageUrl, '\\');
	for(AppInvitationCampaign &campaign : to.stageCampaignList)
		std::erase(campaign.imageUrl, '\\');
	const auto digits = Value<std::string>(At(from, "qrcode"));
	// Two hex digits make a byte: "1aff" gives 26 and 255. The bound `at + 2` drops a single digit
	// left at the end, and an absent code gives no bytes.
	for(size_t at = 0; at + 2 <= digits.size(); at += 2)
		std::from_chars(&digits[at], &digits[at] + 2, to.qrcode.emplace_back(), 16);
}

Json AppInvitationData::toJson() const
{
	// The reverse of the decoding in `Read`: byte 26 gives 26 / 16 = 1 and 26 % 16 = 10, hence
	// "1a".
	std::string digits;
	for(const uint8_t byte : qrcode)
		digits += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
	Json json = ToJson(*this);
	json["qrcode"] = digits;
	return json;
}

void Read(const Json &from, PromotionEventType &to)
{
	// Assigns in every case, so a fallback given to `Value` has no effect for this type.
	to = TavroEnum::ParseEnum<PromotionEventType>(Value<std::string>(from));
}

void Read(const Json &from, OfferwallState &to)
{
	// `Member` wants the exact name, hence `Upper`: "enabled" gives ENABLED. The explicit UNKNOWN
	// matters for a missing or strange state, since a value-initialized state would be ENABLED.
	to = Member<OfferwallState>(Upper(Value<std::string>(from))).value_or(OfferwallState::UNKNOWN);
}

void Read(const Json &from, EngagementEventType &to)
{
	to = TavroEnum::ParseEnum<EngagementEventType>(Value<std::string>(from));
}

void Read(const Json &from, EngagementEventState &to)
{
	to = TavroEnum::ParseEnum<EngagementEventState>(Value<std::string>(from));
}

std::string toString(const AppInvitationCampaign &campaign)
{
	return campaign.RecordName + RawText(ToJson(campaign));
}

std::string toString(const AppInvitationCampaignStage &stage)
{
	// Without this overload a stage would match the generic template better than its base's
	// overload, and be logged in the other form.
	return stage.RecordName + RawText(ToJson(stage));
}

std::string toString(const AppInvitationData &data)
{
	// Uses the member `toJson`, as the generic `ToJson` would leave out `qrcode`.
	return data.RecordName + RawText(data.toJson());
}

std::string toString(const AppInvitationSenderInfo &sender)
{
	return sender.RecordName + RawText(ToJson(sender));
}

namespace Promotion {

static void Show(std::string_view view, const Json &fields, onPromotionView listener)
{
	// The method names passed here must agree with `EventsOf` in QornPlugin.cpp; a view missing
	// there loses its handler after the first answer.
	Api.Ask(view, fields, listener, "promotionEventType");
}

static Json Contents(PromotionCustomType type, Text key)
{
	return {{"customType", Name(type)}, {"contentsKey", key}};
}

static Json Banners(Text campaignType, Text bannerType)
{
	return {{"campaignType", campaignType}, {"bannerType", bannerType}};
}

void showPromotion(PromotionType type, bool isForced, onPromotionView listener)
{
	Show("showPromotion", {{"promotionType", Name(type)}, {"isForced", isForced}}, listener);
}

void showCustomContents(PromotionCustomType type, Text key, onPromotionView listener)
{
	Show("showCustomContents", Contents(type, key), listener);
}

void showCustomContentsOnGameWindow(PromotionCustomType type, Text key, onPromotionView listener)
{
	Show("showCustomContentsOnGameWindow", Contents(type, key), listener);
}

void showNews(Text menu, onPromotionView listener)
{
	Show("showNews", {{"menu", menu}}, listener);
}

void showOfferwall(onPromotionView listener)
{
	Show("showOfferwall", {}, listener);
}

void showReview(onPromotionView listener)
{
	Show("showReview", {}, listener);
}

void showExit(onPromotionView listener)
{
	Show("showExit", {}, listener);
}

void showNativeReview()
{
	Api.Send("showNativeReview");
}

void showUAShare(Text message, Text link, Answer<> listener)
{
	Api.Ask("showUAShare", {{"inviteMessage", message}, {"inviteLink", link}}, listener);
}

OfferwallState getOfferwallState()
{
	// `At` returns a reference into the temporary answer, so `Value` has to copy from it within
	// the same expression. A null answer ends as UNKNOWN.
	return Value<OfferwallState>(At(Api.Send("getOfferwallState"), "offerwallState"));
}

void getViewInfo(PromotionCustomType type, Text key, Answer<std::vector<PromotionViewInfo>> listener)
{
	Api.Ask("getViewInfo", Contents(type, key), listener, "viewInfoList");
}

void getBadgeInfo(Answer<std::vector<PromotionBadgeInfo>> listener)
{
	Api.Ask("getBadgeInfo", {}, listener, "badgeInfoList");
}

void getBannerInfo(PromotionCampaignType campaign, PromotionBannerType banner, onPromotionBannerInfo listener)
{
	// The enumeration names go out in lower case, EVENT as "event"; `getBannerInfoString` passes
	// its texts on as they are.
	Api.Ask("getBannerInfo", Banners(Lower(Name(campaign)), Lower(Name(banner))), listener, "bannerInfoList");
}

void getBannerInfoString(Text campaign, Text banner, onPromotionBannerInfo listener)
{
	Api.Ask("getBannerInfoString", Banners(campaign, banner), listener, "bannerInfoList");
}

void getAppInvitationData(Answer<AppInvitationData> listener)
{
	Api.Ask("getAppInvitationData", {}, listener, "appInvitationData");
}

void getAppInvitationSenderInfo(Answer<AppInvitationSenderInfo> listener)
{
	Api.Ask("getAppInvitationSenderInfo", {}, listener, "senderInfo");
}

void setAdditionalInfo(Text additionalInfo)
{
	// `Escaped` marks the text so that `Print` only puts quotes around it; escaping it again would
	// double its backslashes.
	Api.Set("setAdditionalInfo", Escaped(additionalInfo));
}

ResultAPI setEngagementReady(bool isReady)
{
	return Value<ResultAPI>(At(Api.Send("setEngagementReady", {{"isReady", isReady}}), "resultAPI"));
}

void setEngagementListener(Answer<EngagementEventType, EngagementEventState, Json> listener)
{
	// "setEngagementHandler" is the name that `StandingHandler` looks for to keep the listener
	// beyond its first answer.
	Api.Ask("setEngagementHandler", {}, listener, "engagementEventType", "engagementEventState", "param");
}

bool processURI(Text uri)
{
	// False also when the answer lacks the member or holds something other than a boolean.
	return Value<bool>(At(Api.Send("processURI", {{"URI", uri}}), "processURI"));
}

void updatePromotionData()
{
	Api.Send("updatePromotionData");
}

EngagementEventType strToEngagementEventType(Text name)
{
	// The text becomes a JSON string, so it takes the same `Read` overload as an event in an
	// answer.
	return Value<EngagementEventType>(name);
}

EngagementEventState strToEngagementEventState(Text name)
{
	return Value<EngagementEventState>(name);
}

} // namespace Promotion

} // namespace Tavro::Qorn
