#pragma once

#include "Engine/Objects/Component.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <nlohmann/json_fwd.hpp>

#include <future>

namespace Tavro {

/// A tool for data designers: compares the tables in their own folder (revision 0) with a revision that a data server offers, and
/// shows what was added, removed or changed. A window of the developer's tools shows all this; it sets what is selected and calls
/// the operations. The game then runs on the data that was loaded last.
class LocalGameDataLoader : public Component {
public:
	static constexpr uint32_t LocalRevision = 0;

	void Describe(Description &d) override;

	// The data servers. Without a list of them only the local data is there to look at.
	std::vector<std::string> ServerUrls;
	int ServerIndex = 0;
	std::string CurrentUrl;
	bool IsLocalMode = false;
	void GetServerList();

	// The revisions of the chosen server.
	uint32_t CurrentRevision = 0, ServerRevision = 0, LatestRevision = 0;
	std::vector<int> Revisions;
	std::vector<std::string> RevisionLabels;
	int SelectedRevisionIndex = 0;
	Routine ReloadRevision();
	/// Makes this the revision that the server gives to all clients.
	Routine ReqChangeRevision(uint32_t revision);

	/// Loads both sides; with `force` the server's is fetched again.
	void ReloadEntireGameData(bool force);

	// The tables of the local side, by name.
	std::vector<const google::protobuf::Descriptor *> GameDataTypes;
	int GameDataSelected = 0;
	/// The settings are shown as they are, record beside record.
	bool IsSettingSelected = false;
	void RefreshGameDataList();

	/// One record on both sides; null where a side has none.
	struct Row {
		std::string Label;
		const google::protobuf::Message *Local, *Server;
	};
	std::vector<Row> Rows;
	int UidSelected = 0;
	void UpdateSelectedGameData();

	/// A setting, readable: key, kind and value. Nothing for a record that is no setting.
	std::optional<std::array<std::string, 3>> GetSettingInfo(const google::protobuf::Message &info) const;
	/// What the spreadsheets call a type.
	static std::string ConvertToExcelType(std::string_view typeName);
	/// The record type of a key: "equip.sword.1" is an EquipSpec.
	static std::string GetProtoNameFromUid(std::string_view uidString);

	/// Starts a program, such as the one that makes the data files, and loads everything again when it ends well. One at
	/// a time.
	void ExecuteProgram(const std::string &filename, const std::string &argument);
	/// The last error line in the last program's output.
	std::string JobErrorMessage;
	/// Runs a program to its end and returns its last error line.
	static std::string RunProgram(const std::string &filename, const std::string &argument);

	void OnFrame(float) override;

private:
	Routine Reload();
	Routine LoadGameDataProc(bool force);
	Routine DownloadGameDataProc(uint32_t revision);
	/// Asks the data server; the answer comes to `_answer`, null after a failure.
	Routine Ask(std::string path, std::string body);
	std::string KeyOf(uint64_t uid, std::string_view unknown) const;

	const GameDataTables *_localDataMap = nullptr, *_serverDataMap = nullptr;
	const GameDataPack::Keys *_localUidMap = nullptr, *_serverUidMap = nullptr;
	std::shared_ptr<nlohmann::json> _answer;
	RoutineHandle _loadProc;
	std::future<std::string> _job;
};

} // namespace Tavro
