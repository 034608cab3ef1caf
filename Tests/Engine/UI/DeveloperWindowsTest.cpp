/*
 * Shows an ImGui window through DeveloperWindows, presses its button with the mouse and lets the
 * callback throw, to see that touches and drawing still work afterwards.
 */
#include "Engine/UI/DeveloperWindows.h"

#include "Engine/UI/Hand.h"
#include "Engine/UI/Interface.h"

#include <imgui.h>

namespace Tavro {

class DeveloperWindowsTest : public InterfaceTest {};

TEST_F(DeveloperWindowsTest, TakeTheTouchesOnThemAndSurviveWhoThrows)
{
	Object &object = InterfaceTest::Show("<DeveloperWindows/>");
	// Layout counts y upwards and ImGui downwards, so this is 300, 250 for ImGui, inside the
	// button of the window at 100, 100.
	const Vec2 button{300, Layout::Screen.h - 250};
	EXPECT_TRUE(Interface::Hits(button).empty()) << "nobody has anything to show";

	int pressed = 0;
	DeveloperWindows::Show.Add({&object, [&pressed] {
		                            ImGui::SetNextWindowPos({100, 100});
		                            ImGui::SetNextWindowSize({600, 400});
		                            ImGui::Begin("Tools");
		                            pressed += ImGui::Button("Press", {500, 300});
		                            // Once pressed, it throws in each later frame as well and
		                            // skips ImGui::End, so the window is left open for its host to
		                            // close.
		                            if(pressed)
			                            throw std::runtime_error("on purpose");
		                            ImGui::End();
	                            }});
	Frames(2);
	Press(button);
	Frames(1);
	Release(button);
	EXPECT_EQ(pressed, 1);
	EXPECT_GT(Failures(), 0);
	EXPECT_EQ(Interface::Hits(button).size(), 1u);
	Drawing::Get().Painter.Begin();
	GameLoop::Draw();
	Drawing::Get().Painter.End();
	EXPECT_GT(Drawing::Get().Painter.LastEffort().Triangles, 10);
}

} // namespace Tavro
