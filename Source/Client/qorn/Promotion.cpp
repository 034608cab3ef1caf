#include "Promotion.h"

#include "Utils/TavroEnum.h"

#include <charconv>

namespace Tavro::Qorn {

void Read(const Json &from, PromotionBannerInfo &to)
{
	ReadFields(from, to);
	std::erase(to.imageUrl, '\\');
	std::erase(to.linkUrl, '\\');
	if(Lower(to.interworkData) == "null")
		to.interworkData.clear();
}

void Read(const Json &from, AppInvitationData &to)
{
	ReadFields(from, to);
	for(std::string *link : {&to.inviteCommonLink, &to.inviteQornmsgLink, &to.inviteFacebookLink})
		std::erase(*link, '\\');
	for(AppInvitationCampaign &campaign : to.eachCampaignList)
		std::erase(campaign.imageUrl, '\\');
	for(AppInvitationCampaign &campaign : to.stageCampaignList)
		std::erase(campaign.imageUrl, '\\');
	const auto digits = Value<std::string>(At(from, "qrcode"));
	for(size_t at = 0; at + 2 <= digits.size(); at += 2)
		std::from_chars(&digits[at], &digits[at] + 2, to.qrcode.emplace_back(), 16);
}

Json AppInvitationData::toJson() const
{
	std::string digits;
	for(const uint8_t byte : qrcode)
		digits += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
	Json json = ToJson(*this);
	json["qrcode"] = digits;
	return json;
}

void Read(const Json &from, PromotionEventType &to)
{
	to = TavroEnum::ParseEnum<PromotionEventType>(Value<std::string>(from));
}

void Read(const Json &from, OfferwallState &to)
{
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

} // namespace Tavro::Qorn
