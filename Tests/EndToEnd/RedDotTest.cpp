#include "EndToEnd/VisitTest.h"

#include "Client/Managers/RedDotManager.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {
namespace {

struct RedDotTest : VisitTest {
	static bool IsLit(RedDotTag tag)
	{
		const TagStatus *status = RedDotManager::Instance()->GetStatus(tag);
		return status && status->Check(false, 0);
	}
};

TEST_F(RedDotTest, NewsOfThePartyDoNotPutOffThePoll)
{
	Player.Arrive();
	Player.Run(5);
	const int mails = Player.Asked["/mail/list"], friends = Player.Asked["/friend/list"];
	for(int minute = 0; minute < 11; ++minute) {
		User().OnPartyUpdate(*User().Party);
		for(float time = 0; time < 60; time += GameTime::FixedStep)
			RedDotManager::Instance()->OnFixedStep();
		Player.Run(.5f);
	}
	EXPECT_EQ(Player.Asked["/mail/list"], mails + 1);
	EXPECT_EQ(Player.Asked["/friend/list"], friends + 1);
}

TEST_F(RedDotTest, OthersAndOffersLightTheirDots)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.MutableCharacter()->SetCommonTalentPoint(1); });
	Player.Run(5);
	using enum RedDotTag;
	for(const RedDotTag tag : {NewStat, Note, PartyInvite, PartyApplicant, FriendList, FriendRequested, PackageFree, PackageNew})
		EXPECT_TRUE(IsLit(tag)) << NamesOf<RedDotTag>().NameOf(int(tag));

	// The rules follow the records also while the polls are blocked.
	RedDotManager::Instance()->BlockCheck = true;
	for(const auto *package : GameDataManager::GetDataList<GameData::ShopPackageInfoSpec>()) {
		auto &bought = *User().PackageInfo->AddPackagePurchaseCounts();
		bought.SetUid(package->Uid());
		bought.SetCnt(std::max(package->LimitCount(), 1u));
	}
	User().OnPackageShopInfoUpdate();
	EXPECT_FALSE(IsLit(PackageFree) || IsLit(PackageNew));
}

} // namespace
} // namespace Tavro
