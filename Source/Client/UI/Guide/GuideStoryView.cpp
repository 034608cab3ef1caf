/*
 * Plays a dialogue between two characters: a line's text goes to the label of the side that
 * speaks, and the animator's integer "Focus" makes that side stand out. The side is also kept in a
 * field, from which enabling the view sets the animator again.
 */
#include "GuideStoryView.h"

#include "Client/Game/Guide/GuideCommand.h"
#include "Utils/TavroEnum.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(GuideStoryView, TavroView, StoryAnimator, LeftCharacter, RightCharacter, LeftCharacterName, RightCharacterName,
         LeftMessage, RightMessage)

static void SetCharacter(Ref<TavroImage> picture, Ref<TavroText> name, const std::string &nameKey, std::string spriteName)
{
	// Sprites are asked for in lower case, so "Hero" in a command becomes "hero".
	std::ranges::transform(spriteName, spriteName.begin(), ToLower);
	picture.If([&](TavroImage &image) { image.SetSprite(TavroSpriteAtlasType::DialogCharacter, spriteName); });
	name.If([&](TavroText &label) { label.SetLangKey(Key(nameKey)); });
}

void GuideStoryView::SetLeftCharacter(const std::string &nameKey, const std::string &spriteName)
{
	SetCharacter(LeftCharacter, LeftCharacterName, nameKey, spriteName);
}

void GuideStoryView::SetRightCharacter(const std::string &nameKey, const std::string &spriteName)
{
	SetCharacter(RightCharacter, RightCharacterName, nameKey, spriteName);
}

void GuideStoryView::SetMessage(const std::string &focus, const std::string &message)
{
	const auto side = TavroEnum::ParseEnum<GuideSide>(focus);
	// A focus that parses to `None` leaves the view as it is, neither shown nor refocused.
	if(side == GuideSide::None)
		return;
	(side == GuideSide::Left ? LeftMessage : RightMessage).If([&](TavroText &label) { label.SetText(message); });
	// Comes before `Focus`: enabling the view focuses the side of the line before, which the new
	// side must then replace.
	Show();
	Focus(int(side));
}

void GuideStoryView::Focus(int side)
{
	_side = side;
	if(!StoryAnimator)
		return;
	StoryAnimator->SetInteger("Focus", side);
	// A line that follows `Close` takes it back, also when the speaker is the same as before.
	StoryAnimator->ResetTrigger("Close");
	if(StoryAnimator->State() == "Close")
		StoryAnimator->Play(GuideSide(side) == GuideSide::Left ? "Left" : "Right");
}

void GuideStoryView::Close()
{
	StoryAnimator.If([](Animator &animator) { animator.SetTrigger("Close"); });
	HideAfter(1);
}

} // namespace Tavro
