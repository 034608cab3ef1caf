#include "DevServer/DevServer.h"

#include "DevServer/Requests/Requests.h"
#include "DevServer/Requests/Tries.h"
#include "DevServer/SideFight.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/MessageRecord.h"
#include "GameLogic/Log/RecordJson.h"
#include "Rules/Growth.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

#include <nlohmann/json.hpp>

#include <fstream>
#include <sstream>

namespace Tavro::StandIn {

namespace {

std::optional<std::string> ReadFile(const std::filesystem::path &path)
{
	std::ifstream in(path, std::ios::binary);
	std::ostringstream bytes;
	if(!in || !(bytes << in.rdbuf()))
		return {};
	return std::move(bytes).str();
}

nlohmann::json ReadList(const std::filesystem::path &path)
{
	return nlohmann::json::parse(ReadFile(path).value_or("{}"));
}

/// Describes the party of the character with this name, for duels that developers run on the device.
WebAnswer GetPvpCharacter(GameServer &game, const std::string &body)
{
	const auto asked = nlohmann::json::parse(body, nullptr, false);
	for(auto &[id, hero] : game.Ledger.Heroes) {
		if(!asked.contains("characterNickname") || asked["characterNickname"] != hero.State.Character().Nickname())
			continue;
		MatchFormations(game.Ledger, hero);
		nlohmann::ordered_json answer;
		for(const Hero *member : game.Ledger.PartyOf(hero)) {
			auto record = FromMessage<SharedMemberInfo>(DescribeRival(game, *member));
			record.characterSoloPartySetting = FromMessage<SharedPartySettingInfo>(member->State.CharacterSoloPartySetting());
			for(DeckPlace &place : record.characterSoloPartySetting.Places)
				if(!place.characterId.empty())
					place.characterId.insert(0, RivalPrefix);
			if(member == &hero)
				answer["character"] = ToJson(*record.character);
			answer["members"].push_back(ToJson(record));
		}
		return {200, answer.dump()};
	}
	return {404};
}

} // namespace

DevServer::DevServer(std::filesystem::path world) : _world(std::move(world))
{
	if(!GameDataManager::Instance().LoadLocalGameDataFilesFromPath(_world / "GameData", 1))
		throw std::runtime_error("no game data in " + (_world / "GameData").string());
}

DevServer::~DevServer()
{
	// Stop accepting connections before the servers are destroyed.
	_door.reset();
	// The file has no place for fights that wait for their player.
	for(auto &[id, hero] : Game.Ledger.Heroes) {
		if(hero.Tries.empty())
			continue;
		// A fight that the server breaks off costs nothing.
		for(auto &[key, one] : hero.Tries)
			if(one.State == Hero::Try::Joined)
				one.State = Hero::Try::Paid;
		Context context{Game, Game.Ledger, nullptr, &hero};
		SettleTries(context);
		Game.ShareParty(hero);
		Game.HasChanged = true;
	}
	Save();
}

void DevServer::Open(Network &network, int port)
{
	_address = "http://127.0.0.1:" + std::to_string(port);
	_door = network.Listen(0, [this](std::shared_ptr<TcpSocket> socket) {
		const std::lock_guard guard(_lock);
		TcpHandlers handlers = _combat.Accept(std::move(socket));
		return TcpHandlers{.Received =
		                       [this, received = std::move(handlers.Received)](std::string_view bytes) {
			                       const std::lock_guard guard(_lock);
			                       received(bytes);
		                       },
		                   .Closed =
		                       [this, closed = std::move(handlers.Closed)] {
			                       const std::lock_guard guard(_lock);
			                       closed();
		                       }};
	});
	Game.CombatPort = _door->Port;

	Protocol::ResRevisionInfo &revisions = Game.Revisions;
	const auto data = ReadList(_world / "GameData" / "file_list.json"),
	           texts = ReadList(_world / "Lang" / "text_file_list_en.json");
	revisions.SetRevision(data.value("revision", 0u));
	revisions.SetPath(_address + "/data");
	revisions.SetRevisionLang(texts.value("revision", 0u));
	revisions.SetPathLang(_address + "/lang");
	for(const std::string &name : data.value("file_list", std::vector<std::string>()))
		revisions.AddFileList(name);
	for(const std::string &name : texts.value("file_list", std::vector<std::string>()))
		revisions.AddFileListLang(name);
}

void DevServer::Join(LoopbackNetwork &network, int port)
{
	Open(network, port);
	network.Serve(_address, [this](const WebRequest &request) { return Serve(request); });
}

WebAnswer DevServer::Serve(const WebRequest &request)
{
	std::string_view path = request.Address;
	if(path.starts_with(_address))
		path.remove_prefix(_address.size());
	if(path.starts_with("/api/")) {
		const std::lock_guard guard(_lock);
		std::string answer = Game.Answer(path.substr(4), request.Body.value_or(""));
		// Money was paid for it.
		if(path.ends_with("/package/buy"))
			Save();
		return {200, std::move(answer)};
	}
	if(path == "/webapi/cheat/getPvpCharacter") {
		const std::lock_guard guard(_lock);
		return GetPvpCharacter(Game, request.Body.value_or(""));
	}
	auto file = Read(path);
	return file ? WebAnswer{200, std::move(*file)} : WebAnswer{404};
}

std::optional<std::string> DevServer::Read(std::string_view path) const
{
	if(path.starts_with("/connect/"))
		return "<connect><element url=\"" + _address +
		       "\" name_en=\"This machine\" name_ko=\"이 컴퓨터\" server_id=\"GLOBAL\"/></connect>\n";
	if(path == "/version/version.xml")
		return "<version><element device=\"win32\" min=\"0.0.1\" cur=\"99.0.0\" review=\"0.0.1\" review2=\"0.0.1\" "
		       "download=\"\"/>"
		       "<element device=\"android\" min=\"0.0.1\" cur=\"99.0.0\" review=\"0.0.1\" review2=\"0.0.1\" "
		       "download=\"\"/></version>\n";
	// File names have no folders, so a request cannot escape the served directory.
	for(const auto &[beginning, folder] : {std::pair{"/data/", "GameData"}, {"/lang/", "Lang"}})
		if(path.starts_with(beginning)) {
			const std::string_view name = path.substr(std::string_view(beginning).size());
			if(name.find_first_of("/\\") == name.npos && !name.starts_with('.'))
				return ReadFile(_world / folder / name);
		}
	return {};
}

void DevServer::Update()
{
	const std::lock_guard guard(_lock);
	_combat.Update();
	Neighbours.Update();
	// Not after every request, since the file has all players' data. Unsigned: after the clock was set back it saves at once.
	if(Game.HasChanged && TavroTime::UtcNowULong() - _lastSave > 5000)
		Save();
}

bool DevServer::Keep(std::filesystem::path file)
{
	_keepFile = std::move(file);
	if(!Game.Ledger.Load(_keepFile))
		return false;
	// By now levels may cost more, and equipment and collections may be worth more.
	for(auto &[id, hero] : Game.Ledger.Heroes) {
		std::ranges::for_each(*hero.State.MutableEquips(), SetStats);
		Context context{Game, Game.Ledger, nullptr, &hero};
		UpdateBook(context);
		RateBook(context);
		DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
		character.SetExp(std::max(character.Exp(), GetExpBefore(uint32_t(character.Level()))));
	}
	return true;
}

void DevServer::Save()
{
	if(!_keepFile.empty() && Game.HasChanged) {
		Game.HasChanged = !Game.Ledger.Save(_keepFile);
		if(Game.HasChanged)
			TavroLog::LogError("The players can't be written to {0}", _keepFile.string());
	}
	_lastSave = TavroTime::UtcNowULong();
}

} // namespace Tavro::StandIn
