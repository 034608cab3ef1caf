#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

/// Two characters talk to each other; the one who speaks stands out.
class GuideStoryView : public TavroView {
public:
	void Describe(Description &d) override;
	void OnEnable() override { Focus(_side); }

	/// `nameKey`: the text key of the name. Without a sprite that side stays empty.
	void SetLeftCharacter(const std::string &nameKey, const std::string &spriteName);
	void SetRightCharacter(const std::string &nameKey, const std::string &spriteName);
	/// `focus`: "left" or "right".
	void SetMessage(const std::string &focus, const std::string &message);
	void FocusLeft() { Focus(1); }
	void FocusRight() { Focus(2); }
	/// Hides the view after a second, unless another line follows.
	void Close();

	Ref<Animator> StoryAnimator;
	Ref<TavroImage> LeftCharacter, RightCharacter;
	Ref<TavroText> LeftCharacterName, RightCharacterName, LeftMessage, RightMessage;

private:
	void Focus(int side);

	/// Who speaks.
	int _side = 0;
};

} // namespace Tavro
