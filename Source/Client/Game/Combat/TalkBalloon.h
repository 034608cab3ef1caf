#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/Canvas.h"
#include "GameLogic/ObjectId.h"

namespace Tavro {

/// A speech balloon over a unit's HP bar. It stays inside the screen when the bar is at the edge.
class TalkBalloon : public Component {
public:
	void Describe(Description &d) override;

	/// The balloon of the bar that shows this unit.
	static Ref<TalkBalloon> Of(const ObjectId &unitId);

	/// `duration`: in seconds; 0 or less keeps the balloon until `Hide`.
	void Show(const std::string &text, float duration);
	void Hide();
	/// While disabled, the balloon is hidden but its text keeps running.
	void EnableTalk(bool enable);

	Ref<FitToChildText> TalkText;
	Ref<Object> TalkBg;
	Ref<ClipPlayer> TalkBalloonAnimation;

private:
	void HideComplete();
	void AdjustTalkBgPosition();
};

} // namespace Tavro
