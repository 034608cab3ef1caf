#pragma once

#include "Utils/Callback.h"

#include <messages.h>

#include <array>
#include <string>

namespace Tavro {

/// The fight that a developer has put together last, kept on the device for each character.
class TestDungeonSetting {
public:
	/// Stored for a place without an affix.
	static constexpr const char *NoAffix = "null";

	/// Loads the stored setting, or the defaults if there is no valid one.
	void Init(const std::string &characterId);
	void Save() const;
	void Reset() const;

	bool WithParty = false, AllowExtermination = false;
	GameData::DungeonCriteriaType CriteriaType{};
	std::string StageUid;
	int Grade = 1, Level = 1;
	std::array<std::string, 4> AffixUids;

private:
	void Read(const std::string &text);

	std::string _key;
};

/// Developers' fights run on the device. The party's room on the combat server is left for them, and joined again from the
/// world map.
class TestFight {
public:
	/// Open the popups that start the two kinds of fights.
	static void AskForDungeon(Callback<const TestDungeonSetting &> onStart);
	static void AskForArena();
	/// Both throw a TavroException when there can be no such fight; then everything stays as it was.
	static void EnterDungeon(const TestDungeonSetting &setting);
	static void EnterArena(const std::string &opponentJson);

	/// No server knows of it, so there is nobody to ask for its reward or its end.
	static bool IsUnderWay();
	static void Leave();
};

} // namespace Tavro
