#pragma once

#include "Client/Game/User/Settings/SettingsFile.h"

namespace Tavro {

/// A value that a screen keeps; the one of the kind that was set last counts.
struct KeyValueData {
	std::string Key;
	std::optional<std::string> Value;
	bool BoolValue = false;
	int32_t IntValue = 0;
	float FloatValue = 0;
	uint64_t UlongValue = 0;

	void Fields(auto &a)
	{
		a("Key", Key), a("Value", Value), a("BoolValue", BoolValue), a("IntValue", IntValue), a("FloatValue", FloatValue);
		a("UlongValue", UlongValue);
	}
};

/// What the client remembers of a character on this device: which alerts were shown, and small values of the screens.
class CharacterSetting : public SettingsFile<CharacterSetting> {
public:
	static constexpr std::string_view Filename = "character_settings";

	std::optional<std::string> CurrentLanguage, Nickname;
	/// When the alert about missions was last shown, in epoch milliseconds of the local clock; 0 for never.
	uint64_t MissionCheckDate = 0;
	/// The season of missions that was announced last.
	std::optional<std::string> MissionRewardDbId;
	std::vector<KeyValueData> DataList;

	void Fields(auto &a)
	{
		a("CurrentLanguage", CurrentLanguage), a("Nickname", Nickname), a("MissionCheckDate", MissionCheckDate);
		a("MissionRewardDbId", MissionRewardDbId), a("DataList", DataList);
	}

	void SetValue(std::string_view key, std::string_view value) { Make(key).Value = value; }
	void SetValue(std::string_view key, const char *value) { Make(key).Value = value; }
	void SetValue(std::string_view key, int32_t value) { Make(key).IntValue = value; }
	void SetValue(std::string_view key, uint64_t value) { Make(key).UlongValue = value; }
	void SetValue(std::string_view key, float value) { Make(key).FloatValue = value; }
	void SetValue(std::string_view key, bool value) { Make(key).BoolValue = value; }
	/// Empty for a key without a value.
	std::string GetValue(std::string_view key) const { return Get(key).Value.value_or(""); }
	int32_t GetIntValue(std::string_view key) const { return Get(key).IntValue; }
	float GetFloatValue(std::string_view key) const { return Get(key).FloatValue; }
	uint64_t GetULongValue(std::string_view key) const { return Get(key).UlongValue; }
	bool GetBoolValue(std::string_view key) const { return Get(key).BoolValue; }

private:
	/// The later of two entries with one key.
	const KeyValueData &Get(std::string_view key) const;
	KeyValueData &Make(std::string_view key);
};

} // namespace Tavro
