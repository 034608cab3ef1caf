/*
 * Sends the requests of several platform services as JSON calls, each through the `Api` of its
 * namespace. Where the answer can be read as it stands, `Ask` passes it on; where it holds
 * embedded JSON, player ids or Base64, `AskFor` gets a lambda that converts it and holds back an
 * answer it can't read. An empty listener makes the call go out without a handler, so the lambdas
 * call theirs without a test. The share content and the reader for `Account` send nothing.
 */
#include "Services.h"

#include <openssl/evp.h>

#include <charconv>

namespace Tavro::Qorn {

void DataStore::set(Text key, Text value, Answer<> listener)
{
	Api.Ask("set", {{"key", key}, {"value", value}}, listener);
}

void DataStore::set(const Texts &data, Answer<> listener)
{
	// The whole map travels as one value under "data", in place of the "key" and "value" of a
	// single text.
	Api.Ask("set", {{"data", Print(data)}}, listener);
}

void DataStore::get(Text key, Answer<std::string> listener)
{
	Api.AskFor("get", {{"key", key}}, listener, [=](const ResultAPI &result, const Json &answer) {
		// Without this test, a missing entry would reach the listener as if it were stored data.
		if(answer.contains("data"))
			listener(result, RawText(At(answer, "data")));
	});
}

/// Parses an object that is embedded as a string in the answer; null when it is none.
static Json Unwrapped(const Json &text)
{
	// The first parse undoes the quoting, the second reads the content: the JSON string
	// "{\"a\":1}" becomes the text {"a":1} and then an object. With exceptions off, bad input
	// gives a discarded value, which is no string and so ends as null.
	const Json plain = Json::parse(RawText(text), nullptr, false);
	return plain.is_string() ? Parse(plain.get<std::string>()) : Json();
}

void DataStore::getMyData(Answer<Texts> listener)
{
	Api.AskFor("getMyData", {}, listener, [=](const ResultAPI &result, const Json &answer) {
		if(const Json data = Unwrapped(At(answer, "myData")); data.is_object())
			listener(result, Value<Texts>(data));
	});
}

void DataStore::getUsersData(Text key, Answer<std::string, std::map<int64_t, std::string>> listener)
{
	Api.AskFor("getUsersData", {{"key", key}}, listener, [=](const ResultAPI &result, const Json &answer) {
		const Json data = Unwrapped(At(answer, "usersData"));
		std::map<int64_t, std::string> byPlayer;
		for(const auto &[player, value] : Value<Texts>(data)) {
			int64_t id = 0;
			// The keys are player ids written as decimal text, and one bad key drops the whole
			// answer. "12" is read to its terminating zero and passes; "12a" stops at the "a", and
			// an empty key or one too large for 64 bits sets the error.
			const auto [end, error] = std::from_chars(player.data(), player.data() + player.size(), id);
			if(error != std::errc() || *end)
				return;
			byPlayer[id] = value;
		}
		// Tells an empty object, which is a valid answer without players, from data that could not
		// be unwrapped.
		if(data.is_object())
			listener(result, Value<std::string>(At(answer, "key")), byPlayer);
	});
}

void ProviderGoogle::getGooglePlayerId(Answer<std::string, std::string> listener)
{
	Api.AskFor("getGooglePlayerId", {}, listener, [=](const ResultAPI &result, const Json &answer) {
		const auto id = getBase64decode(Value<std::string>(At(answer, "googlePlayerId")));
		const auto code = getBase64decode(Value<std::string>(At(answer, "authCode")));
		// Both texts must decode, so the listener doesn't get an id without its code.
		if(id && code)
			listener(result, *id, *code);
	});
}

std::optional<std::string> ProviderGoogle::getBase64decode(Text content)
{
	const std::string digits = Without('\\', content);
	// Decoding needs three bytes for four digits, so this is ample. The extra byte keeps the
	// buffer from being empty when there are no digits.
	std::vector<unsigned char> bytes(digits.size() + 1);
	const int length = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char *>(digits.data()), int(digits.size()));
	// EVP_DecodeBlock counts padding as zero bytes, which must be cut off: "QUI=" gives 3 bytes,
	// less 1, for "AB"; "QQ==" gives 3, less 2, for "A".
	const int padding = digits.ends_with("==") ? 2 : digits.ends_with('=');
	// A failed decoding returns -1, which is below any padding, even 0.
	if(length < padding)
		return std::nullopt;
	return std::string(bytes.begin(), bytes.begin() + length - padding);
}

void PlatformShare::Add(const char *key, const Json &value)
{
	// The test is for the key, not the content, so an empty text also counts as set. It throws
	// before the assignment, and the first value stays.
	if(_shareData.contains(key))
		throw std::invalid_argument(std::string(key) + " is set already");
	_shareData[key] = value;
}

void Read(const Json &from, Account &to)
{
	ReadFields(from, to);
	// The token is not in the record's field list, so `ReadFields` passes it over and it has to be
	// read here.
	Read(At(from, "accessToken"), to.accessToken);
}

void SocialV2::showCommunity(ProviderType type, Answer<> listener)
{
	// The provider goes by name, not number: QORN is 0 in this enum but 1 in the one of AccountV2.
	Api.Ask("showCommunity", {{"providerType", Name(type)}}, listener);
}

void SocialV2::showCommunity(ProviderType type, ViewType view, Answer<> listener)
{
	Api.Ask("showCommunity", {{"providerType", Name(type)}, {"viewType", Name(view)}}, listener);
}

void SocialV2::sharePhoto(ProviderType type, Answer<> listener)
{
	Api.Ask("sharePhoto", {{"providerType", Name(type)}}, listener);
}

void ProviderGoogle::achievementsReveal(Text id, Answer<> listener)
{
	Api.Ask("achievementsReveal", {{"achievementId", id}}, listener);
}

void ProviderGoogle::achievementsUnlock(Text id, Answer<> listener)
{
	Api.Ask("achievementsUnlock", {{"achievementId", id}}, listener);
}

void ProviderGoogle::achievementsIncrement(Text id, int value, Answer<> listener)
{
	// The id has a key of its own here, unlike the "achievementId" of the two calls above.
	Api.Ask("achievementsIncrement", {{"incrementalAchievementId", id}, {"value", value}}, listener);
}

void ProviderGoogle::showAchievements(Answer<> listener)
{
	Api.Ask("showAchievements", {}, listener);
}

void ProviderGoogle::leaderboardsSubmitScore(Text id, int64_t score, Answer<> listener)
{
	Api.Ask("leaderboardsSubmitScore", {{"leaderboardId", id}, {"score", score}}, listener);
}

void ProviderGoogle::showLeaderboards(Answer<> listener)
{
	Api.Ask("showLeaderboards", {}, listener);
}

void ProviderApple::reportScore(Text score, Text id, Answer<> listener)
{
	// The score is sent as text, while `leaderboardsSubmitScore` sends a number.
	Api.Ask("reportScore", {{"score", score}, {"leaderboardIdentifier", id}}, listener);
}

void ProviderApple::showLeaderboard(Answer<> listener)
{
	Api.Ask("showLeaderboard", {}, listener);
}

void ProviderApple::loadAchievements(Answer<std::vector<Achievement>> listener)
{
	Api.Ask("loadAchievements", {}, listener, "achievementList");
}

void ProviderApple::reportAchievement(Text percent, bool showsBanner, Text id, Answer<> listener)
{
	Api.Ask("reportAchievement", {{"percent", percent}, {"showsCompletionBanner", showsBanner}, {"achievementIdentifier", id}},
	        listener);
}

void ProviderApple::showAchievements(Answer<> listener)
{
	Api.Ask("showAchievements", {}, listener);
}

void ProviderApple::resetAchievements(Answer<> listener)
{
	Api.Ask("resetAchievements", {}, listener);
}

} // namespace Tavro::Qorn
