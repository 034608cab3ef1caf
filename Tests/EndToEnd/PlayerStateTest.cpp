#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "DevServer/DevServer.h"
#include "Engine/EngineTest.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Players/BuildFolder.h"
#include "Rules/Possessions.h"
#include "Utils/DeviceClock.h"

namespace Tavro {

/// The player's state against the stand-in game server and its world.
class PlayerAgainstServer : public EngineTest {
protected:
	PlayerAgainstServer()
	{
		DeviceClock::Stop(DateTime(2026, 5, 1, 12));
		Server.Join(Net);
		NetworkSystem::Instance().RefreshServerUrl(Server.Address());
		NetworkManager::Instance().RefreshServerUrl();
	}
	~PlayerAgainstServer() override
	{
		CombatSettingManager::Instance().Reset();
		DeviceClock::Resume();
		Network::Drop();
	}
	void Run(int frames = 60)
	{
		for(int i = 0; i < frames; ++i) {
			World::Frame(1 / 60.f);
			Server.Update();
			Net.Update(1 / 60.f);
		}
	}
	UserManager &User() { return *UserManager::Instance(); }

	LoopbackNetwork &Net = Network::Use<LoopbackNetwork>();
	StandIn::DevServer Server{PackedWorld()};
};

TEST_F(PlayerAgainstServer, FindsEverythingAgain)
{
	User().SignUp("Hilde");
	const auto signIn = [this] {
		User().SignIn("Hilde", {&User(), [this](const Protocol::ResUserSignIn &answer) {
			                        User().SetCharacterParties(answer.Parties());
			                        User().UpdateUserSettingItems(answer.UserSettingItems());
		                        }});
		Run();
	};
	signIn();
	EXPECT_EQ(User().CurrentCharacter(), nullptr);
	User().CharacterNew(UidOf("character.pc.1"), "", "힐데", false);
	Run();
	ASSERT_TRUE(User().CurrentCharacter());
	const std::string id = User().CharacterId;
	User().CharacterSelect(id);
	Run();

	EXPECT_TRUE(User().IsCharacterSelected && User().IsSoloParty && User().IsPartyLeader);
	EXPECT_EQ(User().CurrentClass(), GameData::CT_Warrior);
	EXPECT_EQ(User().AdventureStageIndex(User().AdventureStageUid), 1u);
	EXPECT_EQ(User().Equips.size(), 6u);
	for(const auto &[type, pieces] : User().EquipInventory)
		EXPECT_EQ(User().GetCurrentEquipForSlot(type), pieces[0]) << type;
	const auto loadout = CombatSettingManager::Instance().GetMyCombatSetting();
	ASSERT_TRUE(loadout);
	for(int i = 0; i < CombatSetting::SkillCount; ++i)
		EXPECT_TRUE(loadout->GetSkill(i) && loadout->GetSkillSlot(i)) << i;

	User().SetSettingItem("StaffRollShown", 1, "yes");
	User().SendAnalyticEvent(AnalyticEvent::LoginComplete);
	Run();
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::LoginComplete));

	UserManager::Reload();
	CombatSettingManager::Instance().Reset();
	signIn();
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::LoginComplete));
	EXPECT_TRUE(User().GetCharacterParty(id));
	User().CharacterSelect(id);
	Run();
	EXPECT_EQ(User().GetSettingItem("StaffRollShown")->StrValue(), "yes");
	EXPECT_EQ(User().Equips.size(), 6u);
	EXPECT_EQ(User().GetLastOnlineCharacterId(), id);
}

} // namespace Tavro
