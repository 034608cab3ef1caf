#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/Canvas.h"
#include "GameLogic/ObjectId.h"

namespace Tavro {

/// What somebody says, over his bar. It stays on the screen with its bar at the edge.
class TalkBalloon : public Component {
public:
	void Describe(Description &d) override;

	/// Of the bar that shows this unit.
	static Ref<TalkBalloon> Of(const ObjectId &unitId);

	/// Until it is hidden, or for so many seconds.
	void Show(const std::string &text, float duration);
	void Hide();
	/// What is said goes on unseen.
	void EnableTalk(bool enable);

	Ref<FitToChildText> TalkText;
	Ref<Object> TalkBg;
	Ref<ClipPlayer> TalkBalloonAnimation;

private:
	void HideComplete();
	void AdjustTalkBgPosition();
};

} // namespace Tavro
