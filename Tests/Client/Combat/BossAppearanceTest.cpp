/*
 * Loads the troll's appearance camera and shows the popup that announces it, using a monster added
 * to the test's tables. The popup's body stays hidden after Init and appears with Invalidate,
 * which brings the monster and its level. With FIGHT_PICTURES set, the result is also drawn and
 * saved in that folder.
 */
#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/BossAppearanceCamera.h"
#include "Client/UI/Combat/BossAppearPopup.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

class BossAppearanceTest : public PlayerTest {};

TEST_F(BossAppearanceTest, HasACameraOfItsOwnAndSaysWhoComes)
{
	const char *folder = std::getenv("FIGHT_PICTURES");
	if(folder)
		Drawing::Use(Graphics::Open(1080, 1920, true));
	// Templates name colours of its theme.
	Painter &painter = Drawing::Get().Painter;
	// The counter is shared and may not start at zero, so the end of the test compares it with
	// this value.
	const int mistakes = Template::mistakes;
	const auto camera = std::dynamic_pointer_cast<Object>(Assets::Get().LoadNow("appearcamera.monster.troll"));
	ASSERT_TRUE(camera && camera->Get<BossAppearanceCamera>());
	EXPECT_TRUE(camera->Get<BossAppearanceCamera>()->AppearanceCamera);

	auto &troll = Tables.Add<GameData::MonsterInfoSpec>("monster.troll");
	troll.SetName("Ludo, Collector of Bridges");
	troll.SetFireValue(20);
	Object &screen = Object::Make("Screen");
	screen.Add<Canvas>();
	const Ref<BossAppearPopup> popup = Template::Make("UI/Popup/BossAppearPopup", &screen)->Get<BossAppearPopup>();
	popup->Init();
	EXPECT_FALSE(popup->PopupBody->IsActive());
	popup->Invalidate({&troll, 42});
	EXPECT_TRUE(popup->PopupBody->IsActive());
	EXPECT_EQ(popup->InfoUi->LevelText->Text(), "42");
	EXPECT_EQ(popup->InfoUi->Name->ChildText->Text(), "Ludo, Collector of Bridges");
	// Forty frames, two thirds of a second, let the popup's animation move on before the picture.
	for(int i = 0; i < 40; ++i)
		GameLoop::Frame(1 / 60.f);
	if(folder) {
		painter.Begin();
		GameLoop::Draw();
		painter.Capture().Save(std::string(folder) + "/boss.png");
		painter.End();
	}
	EXPECT_EQ(Template::mistakes, mistakes);
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
