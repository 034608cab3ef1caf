/*
 * Lets a developer look at the local tables beside those of a data server. GetServerList picks the
 * server, ReloadRevision asks which revisions it has, ReloadEntireGameData loads both sides, and
 * RefreshGameDataList looks up the tables from which UpdateSelectedGameData makes the rows.
 * ReloadRevision has to come before the load, which takes ServerRevision as it stands. Requests
 * share _answer, so a result must be read before the next Ask. Programs run on a thread of their
 * own; OnFrame collects their result and starts the reload.
 */
#include "GameDataManager/Update/LocalGameDataLoader.h"

#include "Engine/Net/Network.h"
#include "HttpConnection/DownloadManager.h"
#include "HttpConnection/ServerSetting.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/Text.h"

#include <google/protobuf/util/json_util.h>
#include <nlohmann/json.hpp>

#include <fcntl.h>
#include <filesystem>
#include <set>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>

namespace Tavro {

using namespace GameData;
using google::protobuf::Descriptor;
using google::protobuf::Message;
using nlohmann::json;

DESCRIBE(LocalGameDataLoader, Component, GetServerList, ReloadEntireGameData, RefreshGameDataList, UpdateSelectedGameData)

namespace {

/// The servers write "currentRevision", older ones "CurrentRevision". Null when there is no such member.
const json &Member(const json &object, std::string_view name)
{
	// Static, so that the reference stays valid after the return. Other results point into
	// `object` and live no longer than it does.
	static const json none;
	if(object.is_object())
		for(const auto &[key, value] : object.items())
			if(std::equal(key.begin(), key.end(), name.begin(), name.end(),
			              [](char a, char b) { return ToLower(a) == ToLower(b); }))
				return value;
	return none;
}

template <class T> T Read(const json &object, std::string_view name)
{
	// A missing or null member gives T's default, such as 0 or an empty list. A member of another
	// type makes get throw.
	const json &value = Member(object, name);
	return value.is_null() ? T() : value.get<T>();
}

std::string RevisionObject(uint32_t revision)
{
	return "{\"revision\":" + std::to_string(revision) + "}";
}

std::string ToJson(const Message &message)
{
	std::string text;
	(void)google::protobuf::util::MessageToJsonString(message, &text);
	return text;
}

} // namespace

// The servers and their revisions

void LocalGameDataLoader::GetServerList()
{
	const auto setting = ServerSetting::Load();
	// Where developers run a data server of their own.
	const std::vector<ServerName> usual{{"Test", "http://127.0.0.1:3001", ""}, {"Data", "http://127.0.0.1:3000", ""}};
	IsLocalMode = !setting;
	// Entry 0 of ServerUrls is the local data, so the setting's server 0 is entry 1 here.
	ServerIndex = setting ? setting->ServerIndex + 1 : 0;
	CurrentUrl = setting ? setting->ServerUrl() : usual.back().Url;
	ServerUrls.push_back("로컬");
	for(const ServerName &server : setting ? setting->ServerList : usual) {
		std::string address = server.Url;
		// Only the label loses its scheme; CurrentUrl keeps it, because Ask builds its requests
		// from that.
		for(const std::string_view scheme : {"http://", "https://"})
			for(size_t at; (at = address.find(scheme)) != address.npos;)
				address.erase(at, scheme.size());
		ServerUrls.push_back(server.Name + " (" + address + ")");
	}
}

Routine LocalGameDataLoader::Ask(std::string path, std::string body)
{
	// Cleared first, so that a failed request can't leave an earlier answer to be taken for its
	// own. Path and body are taken by value because the routine still needs them after its
	// caller's temporaries are gone.
	_answer = nullptr;
	WebRequest request{CurrentUrl + "/webapi/gameData/revision/" + path, body};
	if(!body.empty())
		request.Headers = {{"Content-Type", "application/json"}};
	const auto exchange = Network::Get().Send(std::move(request));
	while(!exchange->IsDone())
		co_await NextFrame();
	const WebAnswer &answer = exchange->Answer;
	// A body that isn't JSON doesn't throw here: parse gives a discarded value, so _answer is set
	// but Member finds nothing in it. Callers therefore check the members as well as the pointer.
	if(answer.IsSuccess() && 200 <= answer.Status && answer.Status <= 206)
		_answer = std::make_shared<json>(json::parse(answer.Body, nullptr, false));
	else
		TavroLog::LogError("{0} ({1})\n{2}", answer.Status ? "ServerError" : "Fail to connect server", CurrentUrl, answer.Error);
}

Routine LocalGameDataLoader::ReloadRevision()
{
	if(IsLocalMode) {
		const auto text = TavroFile::ReadFile(DownloadManager::DownloadPathRoot(), "rev_info.json");
		Protocol::ResRevisionInfo info;
		google::protobuf::util::JsonParseOptions options;
		// Lets a file with fields that this message doesn't have still be read.
		options.ignore_unknown_fields = true;
		if(!text)
			TavroLog::LogError("No local data file.");
		else if(text->empty())
			TavroLog::LogError("[GameDataManager] Cannot read rev_info.json file");
		else if(!google::protobuf::util::JsonStringToMessage(*text, &info, options).ok())
			TavroLog::LogError("Fail to load rev_info.json file");
		else {
			// The file names a single revision, so the list has one entry and the selection is 0.
			// After any of the errors above, the earlier values stay.
			ServerRevision = CurrentRevision = info.Revision();
			Revisions = {static_cast<int>(CurrentRevision)};
			RevisionLabels = {std::to_string(CurrentRevision)};
			SelectedRevisionIndex = 0;
		}
		co_return;
	}
	co_await Ask("list", "");
	if(!_answer || Member(*_answer, "revisions").is_null())
		co_return;
	// Everything is read into locals before a field changes: a member of the wrong type throws
	// here and leaves the old revisions whole.
	const int current = Read<int>(*_answer, "currentRevision"), recent = Read<int>(*_answer, "recentRevision");
	std::vector<int> revisions = Read<std::vector<int>>(*_answer, "revisions");
	ServerRevision = CurrentRevision = current;
	LatestRevision = recent;
	Revisions = std::move(revisions);
	RevisionLabels.clear();
	// The current revision gets a star, and the first of the list gets brackets unless it is the
	// current one. With 9, 8, 7 and current 8, the labels are " [9]", "* 8" and "  7".
	for(const int revision : Revisions) {
		const std::string number = std::to_string(revision);
		RevisionLabels.push_back(revision == current      ? "* " + number
		                         : RevisionLabels.empty() ? " [" + number + "]"
		                                                  : "  " + number);
	}
	if(const auto chosen = std::find(Revisions.begin(), Revisions.end(), current); chosen != Revisions.end())
		SelectedRevisionIndex = static_cast<int>(chosen - Revisions.begin());
}

Routine LocalGameDataLoader::ReqChangeRevision(uint32_t revision)
{
	const std::string body = RevisionObject(revision);
	// The list is asked for again after a successful change, so that the star and ServerRevision
	// come from the server and not from the number requested.
	co_await Ask("change", body);
	if(_answer)
		co_await ReloadRevision();
}

// Loading

void LocalGameDataLoader::ReloadEntireGameData(bool force)
{
	// What they point to is about to be replaced.
	Rows.clear();
	GameDataTypes.clear();
	UidSelected = GameDataSelected = 0;
	IsSettingSelected = false;
	// An earlier load is stopped before the new one starts, since both would work on _answer and
	// the same store.
	_loadProc.Stop();
	_loadProc = StartRoutine(LoadGameDataProc(force));
}

Routine LocalGameDataLoader::LoadGameDataProc(bool force)
{
	GameDataManager &store = GameDataManager::Instance();
	// The local side is loaded in every case; the server's side follows only when it has a
	// revision of its own.
	store.LoadLocalGameDataFilesForRevision(LocalRevision);
	// Until the server has named a revision, its folder would be the one with the developer's own data.
	if(!IsLocalMode && ServerRevision != LocalRevision && !DownloadManager::DownloadPathRoot().empty()) {
		const std::string folder = DownloadManager::GameDataDownloadPathRoot(ServerRevision);
		// Without its folder the revision counts as not downloaded, which is how `force` brings
		// about a new download below.
		if(force)
			std::filesystem::remove_all(folder);
		if(!std::filesystem::exists(folder))
			co_await DownloadGameDataProc(ServerRevision);
		// Looked up again, because a failed request leaves no folder. The server's side then isn't
		// loaded, but the list is still refreshed.
		if(std::filesystem::exists(folder))
			store.LoadLocalGameDataFilesForRevision(ServerRevision);
	}
	RefreshGameDataList();
}

Routine LocalGameDataLoader::DownloadGameDataProc(uint32_t revision)
{
	const std::string body = RevisionObject(revision);
	co_await Ask("info", body);
	if(!_answer)
		co_return;
	// A reference into _answer, so path and files are copied out of it before the routine waits.
	const json &info = Member(*_answer, "revisionInfo");
	const std::string path = Read<std::string>(info, "path");
	const std::vector<std::string> files = Read<std::vector<std::string>>(info, "fileList");
	// With no files there is no last one to set the flag, so it starts out true and the loop below
	// ends at once.
	const auto isDone = std::make_shared<bool>(files.empty());
	// The callback holds a bare pointer; the shared flag is passed along beside it.
	bool *const raw = isDone.get();
	// The download is done when its last file has ended, successfully or not.
	const DownloadManager::OnDownloaded onLast{isDone, [raw](const std::string &) { *raw = true; }};
	const Ref<DownloadManager> queue = DownloadManager::Instance();
	queue->DownloadGameData(path, DownloadManager::GameDataDownloadPathRoot(revision), files, onLast);
	while(!*isDone)
		co_await NextFrame();
}

// The tables and their records

void LocalGameDataLoader::RefreshGameDataList()
{
	GameDataManager &store = GameDataManager::Instance();
	if(IsLocalMode)
		ServerRevision = LocalRevision;
	// The second look-up may read files, but it never drops what the first has given.
	_localDataMap = store.GetDataMap(LocalRevision);
	_localUidMap = store.GetUidMap(LocalRevision);
	_serverDataMap = store.GetDataMap(ServerRevision);
	_serverUidMap = store.GetUidMap(ServerRevision);
	// The set sorts by name, which gives the list its order. Only types with a local table enter,
	// and UpdateSelectedGameData relies on that when it uses the local table without a check.
	std::set<std::pair<std::string, const Descriptor *>> types;
	const Descriptor &container = *MsgGameData::descriptor();
	for(int i = 0; i < container.field_count(); ++i) {
		const Descriptor *type = container.field(i)->message_type();
		if(_localDataMap && _localDataMap->Find(GameDataTables::IndexOf(type)))
			types.emplace(type->name(), type);
	}
	GameDataTypes.clear();
	for(const auto &[name, type] : types)
		GameDataTypes.push_back(type);
	IsSettingSelected = false;
	GameDataSelected = 0;
	UpdateSelectedGameData();
}

std::string LocalGameDataLoader::KeyOf(uint64_t uid, std::string_view unknown) const
{
	// The server's key wins when both sides know the uid. When neither does, an empty `unknown`
	// gives an empty text, by which callers recognise a missing key; "UNKNOWN UID " with uid 42
	// gives "UNKNOWN UID 42".
	for(const auto *keys : {_serverUidMap, _localUidMap})
		if(const std::string *key = keys ? keys->Find(uid) : nullptr)
			return *key;
	return unknown.empty() ? std::string() : std::string(unknown) + std::to_string(uid);
}

void LocalGameDataLoader::UpdateSelectedGameData()
{
	if(GameDataTypes.empty())
		return;
	// The window sets the index, so it may lie outside the list: with 3 types, 7 becomes 2 and -1
	// becomes 0.
	GameDataSelected = std::clamp(GameDataSelected, 0, static_cast<int>(GameDataTypes.size()) - 1);
	const Descriptor *type = GameDataTypes[GameDataSelected];
	const size_t index = GameDataTables::IndexOf(type);
	const GameDataTable &local = *_localDataMap->Find(index);
	// Revision 0 is the local data itself, so in local mode there is no server table, and all
	// records count as unchanged with an empty server side.
	const GameDataTable *server = ServerRevision && _serverDataMap ? _serverDataMap->Find(index) : nullptr;
	IsSettingSelected = type == ConfigInfoSpec::descriptor();
	UidSelected = 0;
	Rows.clear();
	if(IsSettingSelected) {
		// Settings are paired by position, not by uid. The loop runs to the longer table's end,
		// and the shorter side gives null from there on.
		for(size_t i = 0; i < std::max(local.Count(), server ? server->Count() : 0); ++i)
			Rows.push_back({"", i < local.Count() ? local.begin()[i].Value : nullptr,
			                server && i < server->Count() ? server->begin()[i].Value : nullptr});
		return;
	}

	const auto find = [](const GameDataTable *table, uint64_t uid) {
		const auto *record = table ? table->Find(uid) : nullptr;
		return record ? *record : nullptr;
	};
	// Deleted records go straight into Rows; the others wait here, so that the order is deleted,
	// common, added. With local uids 1 and 2 and server uids 2 and 3, the rows are 3, 2, 1.
	std::vector<Row> same, added;
	for(const auto &[uid, record] : local) {
		const std::string label = KeyOf(uid, "UNKNOWN UID");
		if(!server || server->Find(uid))
			same.push_back({label, record, find(server, uid)});
		else
			added.push_back({"<color=#aaaaff><b>" + label + "</b></color> [Added]", record, nullptr});
	}
	if(server)
		for(const auto &[uid, record] : *server)
			if(!local.Find(uid))
				Rows.push_back({"<color=RED>" + KeyOf(uid, "UNKNOWN UID") + "</color> [Deleted]", nullptr, record});
	std::move(same.begin(), same.end(), std::back_inserter(Rows));
	std::move(added.begin(), added.end(), std::back_inserter(Rows));
}

std::optional<std::array<std::string, 3>> LocalGameDataLoader::GetSettingInfo(const Message &info) const
{
	// This check is what makes the static_cast below valid.
	if(info.GetDescriptor() != ConfigInfoSpec::descriptor())
		return std::nullopt;
	const auto &setting = static_cast<const ConfigInfoSpec &>(info);
	const std::string key = KeyOf(setting.Uid(), "UNKNOWN UID ");
	const auto kind = [](ValueType type) -> std::string_view {
		// Indexed by the enum's value, so the order must follow ValueType. Types outside the range
		// give an empty text, which tells callers that `plain` can't show them.
		constexpr std::string_view kinds[] = {"", "Uid", "Number", "Real Number", "Text", "Bool"};
		return type > VT_ZERO && type <= VT_BOOL ? kinds[type] : "";
	};
	const auto plain = [](const ConfigValue &value) -> std::string {
		switch(value.Type()) {
		case VT_INT:
			return std::to_string(value.IntValue());
		case VT_FLOAT:
			return TavroString::Format("{0}", value.FloatValue());
		case VT_STRING:
			return value.StringValue();
		// Stands for Bool alone: callers pass only types that `kind` names, and deal with uids
		// before.
		default:
			return value.BoolValue() ? "True" : "False";
		}
	};

	if(setting.has_value()) {
		const ConfigValue &value = setting.Value();
		if(value.Type() == VT_UID) {
			const std::string known = KeyOf(value.UidValue(), "");
			return {{key, "Uid",
			         known.empty()
			             ? TavroString::Format("<color=#ff0000>UNKNOWN UID</color> <color=RED>({0})</color>", value.UidValue())
			             : TavroString::Format("{0} <color=#888888>({1})</color>", known, value.UidValue())}};
		}
		if(!kind(value.Type()).empty())
			return {{key, std::string(kind(value.Type())), plain(value)}};
		if(value.Type() == VT_CONSUME) {
			std::string list;
			// The currencies are joined by hand into a JSON array, such as [{...},{...}]; with
			// none it is [].
			for(const Currency &currency : value.ConsumeValue())
				list += (list.empty() ? "" : ",") + ToJson(currency);
			return {{key, "VT_CONSUME", "[" + list + "]"}};
		}
		// Protobuf gives an empty name for a number that the enum doesn't have, so the number
		// itself is shown.
		const std::string name = ValueType_Name(value.Type());
		return {{key, TavroString::Format("<color=RED>{0}</color>", name.empty() ? std::to_string(value.Type()) : name),
		         "<color=RED>" + ToJson(value) + "</color>"}};
	}

	const auto &values = setting.ArrayValue();
	if(values.empty())
		return {{key, "<color=#888888>Blank Array</color>", "[]"}};
	std::string lines;
	for(int i = 0; i < values.size(); ++i) {
		const ConfigValue &value = values[i];
		const std::string known = value.Type() == VT_UID ? KeyOf(value.UidValue(), "") : "";
		lines += TavroString::Format("{0}<color=#888888>[{1}]</color> ", i ? "\n" : "", i);
		if(value.Type() == VT_UID)
			lines += known.empty() ? TavroString::Format("UNKNOWN UID <color=RED>({0})</color>", value.UidValue())
			                       : TavroString::Format("{0} <color=#888888>({1})</color>", known, value.UidValue());
		else
			lines += kind(value.Type()).empty() ? "<color=RED>UNKNOWN VALUE</color>" : plain(value);
	}
	// The first element names the whole array, while each line above is formatted by its own
	// element's type.
	const std::string_view first = kind(values[0].Type());
	return {{key, first.empty() ? "<color=RED>UNKNOWN ARRAY</color>" : std::string(first) + " Array", lines}};
}

std::string LocalGameDataLoader::ConvertToExcelType(std::string_view typeName)
{
	constexpr std::pair<std::string_view, std::string_view> names[] = {{"String", "Text"},
	                                                                   {"Int32", "Number"},
	                                                                   {"Int64", "Long Number"},
	                                                                   {"Single", "Real Number"},
	                                                                   {"Double", "Long Real Number"},
	                                                                   {"Boolean", "Bool"}};
	// Exact, case-sensitive match: "Int64" becomes "Long Number", and a name not listed comes back
	// unchanged.
	for(const auto &[name, excel] : names)
		if(name == typeName)
			return std::string(excel);
	return std::string(typeName);
}

std::string LocalGameDataLoader::GetProtoNameFromUid(std::string_view uidString)
{
	// Without a dot, find gives npos and substr takes the whole text.
	return TavroString::PascalCase(uidString.substr(0, uidString.find('.'))) + "Spec";
}

// Programs

void LocalGameDataLoader::ExecuteProgram(const std::string &filename, const std::string &argument)
{
	// The future stays valid until OnFrame has taken its result, so a second call before that does
	// nothing.
	if(_job.valid())
		return;
	// The task holds copies of both texts and calls a static method, so it needs nothing of this
	// object. Unlike one from std::async, its future doesn't wait when it is destroyed.
	std::packaged_task<std::string()> job([filename, argument] { return RunProgram(filename, argument); });
	_job = job.get_future();
	// It may outlive this window.
	std::thread(std::move(job)).detach();
}

void LocalGameDataLoader::OnFrame(float)
{
	// A wait of zero seconds only asks for the state and never holds up the frame.
	if(!_job.valid() || _job.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
		return;
	// get also empties the future, which allows the next program. An exception from the thread
	// would be rethrown here.
	JobErrorMessage = _job.get();
	if(JobErrorMessage.empty())
		StartRoutine(Reload());
}

Routine LocalGameDataLoader::Reload()
{
	// Comes first because the load compares against ServerRevision. `false` keeps a revision that
	// is already on disk.
	co_await ReloadRevision();
	ReloadEntireGameData(false);
}

namespace {

/// Arguments stand between blanks; one in quotes may hold some.
std::vector<std::string> SplitArguments(std::string_view text)
{
	std::vector<std::string> arguments;
	bool isQuoted = false, isNew = true;
	for(const char c : text)
		if(c == '"')
			isQuoted = !isQuoted;
		else if(c == ' ' && !isQuoted)
			isNew = true;
		else {
			// An argument begins with its first character, not with the blank, so several blanks
			// in a row make no empty ones. The text -o "a b"  c gives -o, a b and c; the quotes
			// are dropped.
			if(std::exchange(isNew, false))
				arguments.emplace_back();
			arguments.back() += c;
		}
	return arguments;
}

} // namespace

std::string LocalGameDataLoader::RunProgram(const std::string &filename, const std::string &argument)
{
	std::vector<std::string> words = SplitArguments(argument);
	// Made absolute because the child changes to the program's folder before it starts, where a
	// relative path would lead elsewhere.
	const std::string program = std::filesystem::absolute(filename).string(), folder = TavroString::PathOnly(program);
	words.insert(words.begin(), program);
	std::vector<char *> arguments;
	// These pointers lead into `words`, which must not change until the program has been started.
	// The list has to end with null.
	for(std::string &word : words)
		arguments.push_back(word.data());
	arguments.push_back(nullptr);

	int ends[2] = {-1, -1};
	// Close-on-exec keeps both ends out of programs started elsewhere; the copy that dup2 makes
	// for standard output stays open in the child.
	int error = pipe2(ends, O_CLOEXEC) ? errno : 0;
	pid_t process = 0;
	if(!error) {
		posix_spawn_file_actions_t actions;
		posix_spawn_file_actions_init(&actions);
		posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
		posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
		// Returns its error number instead of setting errno.
		error = posix_spawn(&process, program.c_str(), &actions, nullptr, arguments.data(), environ);
		posix_spawn_file_actions_destroy(&actions);
		// The parent must give up its writing end, or the reading below would never come to an
		// end.
		close(ends[1]);
	}
	if(error)
		TavroLog::LogError("{0}: {1}", program, std::strerror(error));

	std::string lastError;
	// Null when there was no pipe, hence the checks of `output` below.
	FILE *const output = fdopen(ends[0], "r");
	char *line = nullptr;
	size_t room = 0;
	// getline reuses and enlarges one buffer, which is freed once after the loop. Each error line
	// replaces the one before, so the last remains.
	while(output && getline(&line, &room, output) > 0)
		if(std::strstr(line, "[Error]")) {
			lastError = Trimmed(line);
			TavroLog::LogError("{0}", lastError);
		}
	free(line);
	if(output)
		fclose(output);
	// Waits only after the output has been read to its end: a child that fills the pipe would
	// otherwise block, and both would wait for each other.
	if(process)
		waitpid(process, nullptr, 0);
	return lastError;
}

} // namespace Tavro
