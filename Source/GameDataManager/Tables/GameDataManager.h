#pragma once

#include "GameDataManager/Tables/GameDataTables.h"
#include "GameDataManager/Tables/Key.h"
#include "GameDataManager/Tables/LoadState.h"
#include "Utils/Callback.h"
#include "Utils/EnumNames.h"
#include "Utils/Singleton.h"
#include "Utils/TavroString.h"

#include <map>

namespace Tavro {

namespace GameData {
class ConfigInfoSpec;
class ConfigValue;
class InstanceGradeInfoSpec;
class InstanceLevelInfoSpec;
class MsgGameData;
class PushMessageInfoSpec;
enum InstanceRewardType : int;
enum ValueType : int;
} // namespace GameData

/// The game data of one revision.
struct GameDataPack {
	using Keys = UidTable<std::string>;

	/// The key of each uid.
	std::shared_ptr<Keys> UidMap = std::make_shared<Keys>();
	std::shared_ptr<GameDataTables> DataMap = std::make_shared<GameDataTables>();
};

/// The game's tables: what a skill does, what a stage holds, what things cost. They come in files at every start
/// and are only read from then on, by every screen and by the simulation, through the static look-ups below:
///   GameDataManager::GetData<SkillInfoSpec>(uid)
/// Records are borrowed. They outlive the load that replaces them, but not the one after it.
class GameDataManager : public Singleton<GameDataManager>, public LoadState {
public:
	bool CheckRevision = false;
	bool GameDataLoading = false;
	bool GameDataReady = false;

	template <class T> static const T *GetData(uint64_t uid)
	{
		const GameDataTable *table = GetGameDataMap<T>();
		if(!table) {
			ReportNoTable(*T::descriptor(), uid);
			return nullptr;
		}
		const auto *record = table->Find(uid);
		return record ? static_cast<const T *>(*record) : nullptr;
	}
	template <class T> static const T *GetData(Key key) { return GetData<T>(key.Uid); }
	/// The look-up for a type that is known only at run time.
	static const google::protobuf::Message *FindData(const google::protobuf::Descriptor &type, uint64_t uid)
	{
		const GameDataTable *table = Instance()._live.DataMap->Find(GameDataTables::IndexOf(&type));
		const auto *record = table ? table->Find(uid) : nullptr;
		return record ? *record : nullptr;
	}
	/// The whole table in the order of loading; empty when there is none.
	template <class T> static GameDataList<T> GetDataList()
	{
		const GameDataTable *table = GetGameDataMap<T>();
		return table ? GameDataList<T>(*table) : GameDataList<T>();
	}
	template <class T, std::predicate<const T &> F> static std::vector<const T *> GetDataList(F isWanted)
	{
		std::vector<const T *> list;
		for(const T *record : GetDataList<T>())
			if(isWanted(*record))
				list.push_back(record);
		return list;
	}
	template <class T> static const GameDataTable *GetGameDataMap()
	{
		static const size_t index = GameDataTables::IndexOf(T::descriptor());
		return Instance()._live.DataMap->Find(index);
	}
	/// The parsed description of a skill or relic; null when it has no placeholders.
	static const GameDataLang *GetGameDataLang(uint64_t uid);

	/// All tables loaded now. Holding the pointer keeps their records alive across later loads.
	static std::shared_ptr<const GameDataTables> GetTables() { return Instance()._live.DataMap; }

	static uint64_t GetUidByString(std::string_view key) { return UidOf(key); }
	/// The key of a uid; empty when unknown.
	static const std::string &GetStrByUid(uint64_t uid);
	static const std::string &GetStringByUid(uint64_t uid) { return GetStrByUid(uid); }
	void AddUid(uint64_t uid, std::string_view key);

	// Values of the configuration table. A missing one, or one of another type, reads as the default.
	static const GameData::ConfigInfoSpec *GetConfig(Key key);
	static bool GetConfigBool(Key key, bool defaultValue);
	static int GetConfigNumber(Key key, int defaultValue);
	static float GetConfigFloat(Key key, float defaultValue);
	static std::string GetConfigString(Key key, std::string_view defaultValue);
	static uint64_t GetConfigUid(Key key, uint64_t defaultValue);
	/// The setting spells the member as the schema does ("EGT_Legendary").
	template <class E> static E GetConfigEnum(Key key)
	{
		return static_cast<E>(NamesOf<E>().Parse(TavroString::PascalCase(GetConfigText(key)), false).value_or(0));
	}

	/// The notification's text in the current language.
	static const GameData::PushMessageInfoSpec *GetPushMessageSpec(std::string_view code);
	static uint32_t GetInstanceLevelInfoValue(const GameData::InstanceLevelInfoSpec &spec, GameData::InstanceRewardType type);
	static float GetInstanceGradeInfoValue(const GameData::InstanceGradeInfoSpec &spec, GameData::InstanceRewardType type);
	/// The item that stands for a reward kind; 0 when there is none.
	static uint64_t RewardTypeToItemUid(GameData::InstanceRewardType type);

	/// Resets the load state that the start-up screen shows.
	void InitLoad();
	/// Clears the tables before a load. The old records stay valid until the next call.
	void EmptyTables();
	void Clear();
	/// Replaces the keys of all uids by those of a uid list. False when the folder's "uid.pb" can't be read.
	void LoadUids(GameData::MsgGameData &&uidList);
	bool LoadUidFiles(std::string_view folder);
	/// Adds a container's lists to the tables, with their texts in the current language. False when the bytes are
	/// no container.
	bool LoadGameData(std::string_view bytes);
	void LoadGameData(const GameData::MsgGameData &gameData);
	/// Like `LoadGameData`, for an encrypted local file.
	bool LoadGameDataAsset(std::string_view path, std::string_view filename);
	/// Loads all files of a folder at once, as that revision.
	bool LoadLocalGameDataFilesFromPath(std::string folder, uint32_t revision);
	bool LoadLocalGameDataFilesForRevision(uint32_t revision);
	/// Adds records to one table.
	template <class T> void LoadData(const std::vector<T> &records)
	{
		std::vector<google::protobuf::Message *> copies;
		for(const T &record : records) {
			copies.push_back(google::protobuf::Arena::CreateMessage<T>(&_live.DataMap->Memory()));
			copies.back()->CopyFrom(record);
		}
		AddRecords(*_live.DataMap, _live.UidMap.get(), *T::descriptor(), copies);
	}
	/// Runs over each description after a load.
	void SetPostProcess(Callback<GameDataLang &> hook) { _postProcessGameDataLang = std::move(hook); }
	void PostProcessForLoad();

	/// Keeps the tables as they are now under a revision's number.
	void KeepRevision(uint32_t revision) { _revisionPack[revision] = _live; }
	/// Reads another revision from its folder without touching the live tables; its texts stay as they are stored.
	void LoadGameDataRevision(uint32_t revision);
	// Of a revision that was kept, or else has a folder; null when there is neither.
	const GameDataTables *GetDataMap(uint32_t revision);
	const GameDataPack::Keys *GetUidMap(uint32_t revision);
	std::string GetStrByUid(uint32_t revision, uint64_t uid);

private:
	static void ReportNoTable(const google::protobuf::Descriptor &type, uint64_t uid);
	static const GameData::ConfigValue *GetConfigValue(Key key, GameData::ValueType type);
	static std::string GetConfigText(Key key);

	/// Without keys the texts stay as they are stored.
	static void AddLists(GameDataTables &tables, const GameDataPack::Keys *keys, GameData::MsgGameData &gameData);
	static void AddRecords(GameDataTables &tables, const GameDataPack::Keys *keys, const google::protobuf::Descriptor &type,
	                       std::span<google::protobuf::Message *const> records);
	const GameDataPack *GetPack(uint32_t revision);

	GameDataPack _live;
	/// The previous tables, kept because their records may still be referenced.
	std::shared_ptr<GameDataTables> _former;
	std::map<uint32_t, GameDataPack> _revisionPack;
	Callback<GameDataLang &> _postProcessGameDataLang;
};

} // namespace Tavro
