#pragma once

#include "Client/Game/User/Records.h"
#include "Rules/Guides.h"

#include <optional>

namespace Tavro {

/// What the game server remembers of an offer, for all the player's devices.
struct PackageData {
	/// Opens now.
	static PackageData Open(uint64_t uid);
	/// Logs an error and returns nothing for malformed JSON.
	static std::optional<PackageData> FromJson(std::string_view json);
	std::string ToJson() const;

	uint64_t Uid = 0;
	/// When the condition was first met, in epoch milliseconds.
	uint64_t CreateTime = 0;
	bool PopupShown = false;
};

/// A package that the shop offers for a limited time once the player meets its condition. It belongs to a location in the game,
/// whose screen checks and shows it.
class ConditionalPackageInfo {
public:
	ConditionalPackageInfo(const GameData::ShopPackageInfoSpec &spec, int32_t index);

	/// Whether the player meets the condition; false without one.
	static bool CheckCondition(const std::optional<OpenCondition> &condition);

	/// Checks the condition. The first time that it holds, opens the offer and saves that on the game server.
	void UpdateCondition(std::string_view location);
	void UpdateTimes();
	bool IsOpened() const;
	/// On offer, and its popup not yet shown.
	bool IsFresh() const;
	/// Whether the player may still buy it.
	bool CountAvailable() const;
	void SetPopupShown();

	bool IsLocation(std::string_view location) const { return _spec->LocationTag() == location; }
	bool IsGroup(std::string_view group) const { return !Group.empty() && Group == group; }
	/// Nothing for a condition that can't be read.
	std::optional<OpenConditionType> OpenType() const;

	uint64_t Uid;
	/// Its place among the conditional packages.
	int32_t Index;
	/// Offers of one group follow each other; may be empty.
	std::string Group;
	bool ConditionMeet = false;
	/// In epoch milliseconds; 0 until it opens.
	uint64_t OpenTime = 0, CloseTime = 0;

private:
	/// Loads the offer from the server's settings, or opens and saves a new one.
	void LoadOrOpen();
	std::optional<PackageData> LoadData() const;
	void SaveData() const;

	std::optional<PackageData> _data;
	std::optional<OpenCondition> _condition;
	std::string _itemKey;
	const GameData::ShopPackageInfoSpec *_spec;
};

} // namespace Tavro
