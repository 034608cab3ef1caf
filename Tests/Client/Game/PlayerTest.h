/*
 * Runs the client in tests against a fake server inside the same process. Tests put answers into
 * Envelope; the handler set up by the constructor sends the whole envelope in reply to whichever
 * request comes next, stamps it with the stopped clock and empties it. Asked and Bodies log the
 * requests in step. Time and network advance through Run, so an answer has to be queued before the
 * request that should fetch it.
 */
#pragma once

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Engine/EngineTest.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "HttpConnection/WebText.h"
#include "Players/BuildFolder.h"
#include "SampleTables.h"
#include "Utils/DeviceClock.h"

#include <filesystem>

namespace Tavro {

/// A player whose game server is inside the process and says what the test wants.
class PlayerTest : public EngineTest {
protected:
	// Counted in milliseconds: Minute is 60'000.
	static constexpr uint64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour, Now = 20'000 * Day;

	PlayerTest()
	{
		Device::Use<Device>(Folder);
		DeviceClock::Stop(TavroTime::ToDateTime(Now));
		Network::Use<LoopbackNetwork>().Serve("http://game/api", [this](const WebRequest &request) {
			// The served prefix is 15 characters long, so what stays is the part of the address
			// after it.
			Asked.push_back(request.Address.substr(15));
			Bodies.push_back(FromWebText(request.Body.value_or("")).value_or(""));
			Envelope.MutableResInfo()->SetResTimestamp(TavroTime::FromDateTime(DeviceClock::UtcNow()));
			const std::string answer = Envelope.SerializeAsString();
			// Emptied once serialized, so a queued response goes out a single time and later
			// requests get an envelope without it.
			Envelope.MutableResponses()->Clear();
			return WebAnswer{200, ToWebText(answer)};
		});
		NetworkSystem::Instance().RefreshServerUrl("http://game");
		NetworkManager::Instance().RefreshServerUrl();
		NetworkManager::Instance().StoreToken("token");
		UserManager::Load();
	}
	~PlayerTest() override
	{
		CombatSettingManager::Instance().Reset();
		NetworkManager::Instance().StoreToken("");
		Network::Drop();
		Device::Drop();
		DeviceClock::Resume();
		std::filesystem::remove_all(Folder);
	}

	void TearDown() override
	{
		// No request stays pending for the next test.
		Run();
		EngineTest::TearDown();
		UnloadScenes();
	}

	UserManager &User() { return *UserManager::Instance(); }
	void Run()
	{
		// Twenty frames of 1/60 s advance the game by a third of a second.
		for(int frame = 0; frame < 20; ++frame) {
			World::Frame(1 / 60.f);
			Network::Get().Update(1 / 60.f);
		}
	}
	/// The server's next answer brings what `fill` puts into it.
	void Receive(const std::function<void(Protocol::Response &)> &fill)
	{
		fill(*Envelope.AddResponses());
		// The kind of request doesn't matter, as the handler answers without looking at it, but it
		// does add an entry to Asked and Bodies.
		NetworkManager::Instance().SendRequest(Protocol::ReqItemList());
		Run();
	}
	/// An account with a character, which is selected.
	void SignIn(const std::function<void(Protocol::ResCharacterSelect &)> &fill = [](auto &) {})
	{
		Protocol::ResCharacterSelect &answer = *Envelope.AddResponses()->MutableCharacterSelect();
		answer.MutableUser()->SetDbid("U1");
		answer.MutableCharacter()->SetDbid("C1");
		answer.MutableCharacter()->SetUserId("U1");
		answer.MutableCharacter()->SetLevel(10);
		// Runs after the defaults are set, so a test can override them, such as the level of 10.
		fill(answer);
		User().CharacterSelect("C1");
		// No polling: the test sends all requests itself.
		RedDotManager::Instance()->BlockCheck = true;
		Run();
	}

	const std::filesystem::path Folder = std::filesystem::temp_directory_path() / ("player_" + std::to_string(getpid()));
	SampleTables Tables;
	std::vector<std::string> Asked, Bodies;
	Protocol::ResMultiItems Envelope;
};

template <class T> std::vector<std::string> IdsOf(const RecordList<T> &records)
{
	std::vector<std::string> ids;
	// A null record gives an empty id, which keeps positions in step with the list.
	for(const auto &record : records)
		ids.push_back(record ? record->Dbid() : "");
	return ids;
}

} // namespace Tavro
