/*
 * Turns a moment into a caption with a background colour. The expiry and respawn forms look ahead,
 * the elapsed form looks back, and ShowSpan picks the unit for all but old moments, which appear
 * as a date. Only the expiry form switches its object on and off; the others show a substitute
 * text in the second colour when there is no moment.
 */
#include "RemainTime.h"

#include "Utils/TavroTime.h"

using namespace std::chrono_literals;

namespace Tavro {

DESCRIBE(RemainTime, Component, Background, Caption, ElapseType)

void RemainTime::Invalidate(uint64_t expireTimestamp)
{
	// With ElapseType set, a moment of 0 shows the unknown text and does not hide the object.
	if(ElapseType)
		return InvalidateElapse(expireTimestamp);
	Owner().SetActive(expireTimestamp);
	if(expireTimestamp)
		Show(TextDataManager::GetFormattedText("lang.mail.expiration.time", TextDataManager::SimpleLeftTime(expireTimestamp)),
		     Normal);
}

void RemainTime::InvalidateElapse(uint64_t timestamp)
{
	if(!timestamp)
		return Show(TextDataManager::GetText("lang.debug.unknown"), None);
	const TimeSpan span = std::chrono::milliseconds(ElapsedMs(TavroTime::UtcNowULong(), timestamp));
	// From eight days on the date is shown, so the day count never goes beyond 8 here.
	if(span >= 8 * 24h)
		return Show(TavroTime::ToDateTime(timestamp).ToString("yyyy-MM-dd HH:mm"), Normal);
	ShowSpan(span, "lang.mail.receive.time");
}

void RemainTime::ShowLeft(uint64_t timestamp, const std::string &key)
{
	// The timestamp comes from the server; a TimeSpan counts in finer steps and holds less.
	constexpr uint64_t longest = TimeSpan::max() / 1ms;
	if(timestamp)
		ShowSpan(std::chrono::milliseconds(std::min(ElapsedMs(timestamp, TavroTime::UtcNowULong()), longest)), key);
	else
		Show(TextDataManager::GetText("lang.instance.dungeon.respawn.time.none"), None);
}

void RemainTime::ShowSpan(TimeSpan span, const std::string &key)
{
	// Rounded up: a remainder of the next smaller unit counts as one more.
	struct {
		const char *name;
		TimeSpan whole, smaller;
	} units[] = {{".day", 24h, 1h}, {".hr", 1h, 1min}, {".min", 1min, 1s}};
	// Largest unit first, as the first match returns. 90 minutes give 1 hour and a remainder of at
	// least a minute, so 2 hours; an hour and 30 seconds stays 1. The minutes row, known by its
	// smaller unit of 1s, takes whatever is left: 30 seconds become 1 minute, less than a second
	// 0.
	for(const auto &unit : units)
		if(span >= unit.whole || unit.smaller == 1s)
			return Show(
			    TextDataManager::GetFormattedText(Key(key + unit.name), span / unit.whole + (span % unit.whole >= unit.smaller)),
			    Normal);
}

void RemainTime::Show(const std::string &text, Color background)
{
	Caption.If([&](TavroText &label) { label.SetText(text); });
	Background.If([=](Image &image) { image.Color = background; });
}

} // namespace Tavro
