#pragma once

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"

#include <messages.h>

namespace Tavro {

/// Game data written by hand for one test; the tables are empty before and after it.
///   SampleTables tables;
///   tables.Add<EquipGradeSpec>("equip_grade.3").SetMaxLevel(30);
class SampleTables {
public:
	SampleTables() { GameDataManager::Instance().Clear(); }
	~SampleTables() { GameDataManager::Instance().Clear(); }
	SampleTables(const SampleTables &) = delete;
	SampleTables &operator=(const SampleTables &) = delete;

	/// A new record, in the table already; fill it in afterwards.
	template <class T> T &Add(std::string_view key)
	{
		T record;
		record.SetUid(UidOf(key));
		GameDataManager::Instance().LoadData(std::vector{record});
		GameDataManager::Instance().AddUid(record.Uid(), key);
		// The tables are this test's own, so it may write to them.
		return const_cast<T &>(*GameDataManager::GetData<T>(record.Uid()));
	}
	void SetConfig(std::string_view key, int value) { Config(key, GameData::VT_INT).SetIntValue(value); }
	void SetConfig(std::string_view key, float value) { Config(key, GameData::VT_FLOAT).SetFloatValue(value); }
	void SetConfig(std::string_view key, uint64_t uid) { Config(key, GameData::VT_UID).SetUidValue(uid); }
	void SetConfig(std::string_view key, std::string_view value) { Config(key, GameData::VT_STRING).SetStringValue(value); }

private:
	GameData::ConfigValue &Config(std::string_view key, GameData::ValueType type)
	{
		GameData::ConfigValue &value = *Add<GameData::ConfigInfoSpec>(key).MutableValue();
		value.SetType(type);
		return value;
	}
};

/// The texts that are loaded for one test, in English.
///   SampleTexts texts{{"lang.common.day", "{0} days"}};
class SampleTexts {
public:
	SampleTexts(std::initializer_list<std::pair<std::string_view, std::string_view>> texts)
	{
		GameData::LangData data;
		data.SetLanguage("en");
		for(const auto &[key, text] : texts) {
			GameData::LangText &entry = *data.AddArray();
			entry.SetUid(UidOf(key));
			entry.SetUidString(key);
			entry.SetText(text);
		}
		TextDataManager &store = TextDataManager::Instance();
		store.InitLoad();
		store.CurrentText = &store.LoadLang(data);
		store.LangDataReady = true;
	}
	~SampleTexts()
	{
		TextDataManager::Instance().InitLoad();
		TextDataManager::Instance().CurrentText = nullptr;
	}
	SampleTexts(const SampleTexts &) = delete;
	SampleTexts &operator=(const SampleTexts &) = delete;
};

} // namespace Tavro
