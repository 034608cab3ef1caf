#include "VisitTest.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/Playback/TimelineTracks.h"
#include "Client/UI/Arena/ArenaPartyView.h"
#include "Client/UI/Combat/CharacterHpView.h"
#include "Client/UI/Combat/HeroCard.h"
#include "Client/UI/Combat/SctText.h"
#include "Engine/Rendering/StageCamera.h"
#include "Players/Visits/Contests.h"

namespace Tavro {
namespace {

struct FightAreaTest : VisitTest {
	static bool IsFighting() { return DungeonManager::Instance().State() == DungeonState::InCombat; }

	/// The squares of the living fighters' pictures on the screen.
	static std::vector<Rect> Figures()
	{
		const Camera camera = StageCamera::Main()->View();
		const CombatModelView &field = *CombatViewManager::Instance->CombatModelView;
		std::vector<Rect> figures;
		for(const auto *side : {&field.CharacterModeViews, &field.MonsterModelViews})
			for(const Ref<UnitModelView> &view : *side)
				if(view->Resource() && view->Unit() && view->Unit()->IsLive()) {
					const Vec3 feet = camera.ToScreen(view->Owner().Position());
					const float size = view->GetScale() * camera.ZoomAt(feet.z);
					figures.push_back({feet.x - size / 2, feet.y, size, size});
				}
		return figures;
	}

	/// Where the heads of the fallen lie on the screen.
	static std::vector<Vec2> FallenHeads()
	{
		const Camera camera = StageCamera::Main()->View();
		std::vector<Vec2> heads;
		for(const Ref<UnitModelView> &view : CombatViewManager::Instance->CombatModelView->MonsterModelViews) {
			if(!view->Resource() || view->Resource()->Owner().Get<FigureBody>()->Look.Posture.Fall < 45)
				continue;
			const Figure figure = view->Resource()->Owner().Get<FigureBody>()->Standing();
			const Vec3 feet = camera.ToScreen(figure.At);
			heads.push_back(feet.Flat() + figure.Bent(0, 1) * camera.ZoomAt(feet.z));
		}
		return heads;
	}

	/// How many numbers lie on the bar or the name of a boss.
	static int NumbersOnABoss()
	{
		int covering = 0;
		for(const Ref<MonsterHpView> &bar : World::FindAll<MonsterHpView>())
			for(const Ref<SctText> &number : World::FindAll<SctText>()) {
				const Vec2 size = number->MainText->PreferredSize() * number->Owner().Scale.x * Vec2{1, .6f};
				const Vec2 corner = number->MainText->Owner().Position().Flat() - size / 2;
				const bool isSeen = number->MainText->Owner().Parent()->Alpha > 0;
				covering +=
				    isSeen && bar->BossTitle->IsActive() && bar->Owner().ScreenArea().Meets({corner.x, corner.y, size.x, size.y});
			}
		return covering;
	}

	Rect Control(const std::string &name) const { return Player.Find(name)->ScreenArea(); }

	/// Follows the fight that is under way, for ten seconds at most.
	void Watch(const char *fight, const std::vector<Rect> &panels)
	{
		SCOPED_TRACE(fight);
		ASSERT_GT(Figures().size(), 4u);
		int looks = 0, heaps = 0, covering = 0;
		for(; looks < 50 && IsFighting(); ++looks, Player.Run(.2f)) {
			for(const Vec2 head : FallenHeads()) {
				EXPECT_TRUE(Layout::Screen.Contains(head)) << "at " << head.x;
				++_fallen;
			}
			covering += NumbersOnABoss();
			const std::vector<Rect> figures = Figures();
			for(const Rect &figure : figures) {
				ASSERT_TRUE(Layout::Screen.Contains(figure.At({0, 0})) && Layout::Screen.Contains(figure.At({1, 1})));
				for(const Rect &panel : panels)
					ASSERT_FALSE(figure.Meets(panel)) << "under the panel at " << panel.x << ", " << panel.y;
				for(const Rect &other : figures)
					heaps += &other < &figure && (other.Center() - figure.Center()).Length() < figure.w / 2;
			}
		}
		// Two may pass each other, but they don't stay in each other.
		EXPECT_LE(heaps, looks / 4);
		EXPECT_LE(covering, looks / 10);
	}

	int _fallen = 0;
};

TEST_F(FightAreaTest, EveryFighterIsSeenWholeAndTheLivingStandApart)
{
	Player.Arrive();
	Player.WaitUntil("a melee", IsFighting);
	Player.Run(.2f);
	const std::vector<Rect> road = {Control("StageInfoButton"), Control("Body"), Control("ChallengeButton"),
	                                Player.Find("ChatScrollRect")->Parent()->ScreenArea()};
	Watch("melee", road);

	Player.Tap("ChallengeButton");
	Player.WaitUntil("the boss", [] { return DungeonManager::Instance().IsChallenging(); });
	Player.WaitUntil("his fight", IsFighting);
	Player.Run(.2f);
	Watch("boss", road);

	EnterArena(Player);
	BeginDuel(Player);
	Player.Run(.2f);
	Watch("duel", {World::FindAll<ArenaPartyView>().at(0)->Owner().ScreenArea(),
	               World::FindAll<HeroCard>().at(0)->Owner().Parent()->ScreenArea()});
	EXPECT_GT(_fallen, 0);

	// A boss's skill shakes the picture, but nobody out of it.
	CombatLogPlayer::Instance().StartShakingCamera(0, 999, CameraShake::Explosion);
	for(int look = 0; look < 10; ++look) {
		Player.Run(.05f);
		for(const Rect &figure : Figures())
			EXPECT_TRUE(Layout::Screen.Contains(figure.Center())) << "at " << figure.Center().x;
	}
}

} // namespace
} // namespace Tavro
