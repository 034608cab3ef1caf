#pragma once

#include "Client/qorn/QornPlugin.h"

// The platform's smaller services: a store of texts, the community, and the game services of the two phone makers.

namespace Tavro::Qorn {

/// Texts that the platform keeps for each player. An answer that lacks its data reaches nobody.
namespace DataStore {

inline constexpr Family Api{"DataStore"};

using Texts = std::map<std::string, std::string>;

void set(Text key, Text value, Answer<> listener);
void set(const Texts &data, Answer<> listener);
/// As a JSON text.
void get(Text key, Answer<std::string> listener);
void getMyData(Answer<Texts> listener);
/// Receives the key and each player's value for it.
void getUsersData(Text key, Answer<std::string, std::map<int64_t, std::string>> listener);

} // namespace DataStore

namespace SocialV2 {

inline constexpr Family Api{"SocialV2"};

NAMED_ENUM(ProviderType, QORN = 0, FACEBOOK = 1)
NAMED_ENUM(ViewType, FullScreen = 0, Frame = 1)

void showCommunity(ProviderType type, Answer<> listener);
void showCommunity(ProviderType type, ViewType view, Answer<> listener);
void sharePhoto(ProviderType type, Answer<> listener);

} // namespace SocialV2

namespace ProviderGoogle {

inline constexpr Family Api{"ProviderGoogle"};

void achievementsReveal(Text id, Answer<> listener = {});
void achievementsUnlock(Text id, Answer<> listener = {});
void achievementsIncrement(Text id, int value, Answer<> listener = {});
void showAchievements(Answer<> listener = {});
void leaderboardsSubmitScore(Text id, int64_t score, Answer<> listener = {});
void showLeaderboards(Answer<> listener = {});
/// The id and the code to sign in with.
void getGooglePlayerId(Answer<std::string, std::string> listener = {});
/// Nothing when it is no Base64.
std::optional<std::string> getBase64decode(Text content);

} // namespace ProviderGoogle

/// The Game Center. The bridge doesn't listen to its answers: the game is not built for these phones.
namespace ProviderApple {

inline constexpr Family Api{"ProviderApple"};

struct Achievement {
	std::string identifier, percent;
	bool completed = false;
	QORN_RECORD(Achievement, identifier, percent, completed)
};

void reportScore(Text score, Text id, Answer<> listener);
void showLeaderboard(Answer<> listener);
void loadAchievements(Answer<std::vector<Achievement>> listener);
void reportAchievement(Text percent, bool showsBanner, Text id, Answer<> listener);
void showAchievements(Answer<> listener);
void resetAchievements(Answer<> listener);

} // namespace ProviderApple

/// The content for the system's share sheet. Each part can be set once.
class PlatformShare {
public:
	enum class ShareType { TEXT = 1, MEDIA = 2 };
	static constexpr const char *SHARE_TYPE = "shareType", *DATA_SUBJECT = "shareSubject", *DATA_TEXT = "shareText",
	                            *DATA_MEDIA = "shareMedia";

	void setSharetype(ShareType type) { _shareType = type; }
	void setSubject(Text subject) { Add(DATA_SUBJECT, subject); }
	void setText(Text text) { Add(DATA_TEXT, text); }
	void setMedia(const std::vector<std::string> &media) { Add(DATA_MEDIA, media); }
	ShareType getShareType() const { return _shareType; }
	auto getSubject() const { return Value<std::string>(At(_shareData, DATA_SUBJECT)); }
	auto getText() const { return Value<std::string>(At(_shareData, DATA_TEXT)); }
	auto getMedia() const { return Value<std::vector<std::string>>(At(_shareData, DATA_MEDIA)); }

private:
	void Add(const char *key, const Json &value);

	ShareType _shareType{};
	Json _shareData = Json::object();
};

/// The account of the platform's first sign-in API.
struct Account {
	std::string vid, uid, did;
	/// Not among the fields, so that no log shows it.
	std::string accessToken;
	QORN_RECORD(Account, vid, uid, did)
};
void Read(const Json &from, Account &to);

} // namespace Tavro::Qorn
