#pragma once

#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/UI/Combat/UnitHpViewFollow.h"

namespace Tavro {

/// The HP bar of a party member, with a speech balloon.
class CharacterHpView : public UnitHpViewFollow {
public:
	void Describe(Description &d) override;

	/// Companions have health of another colour.
	bool BindUnit(const ObjectId &unitId) override;
	void SetCurrentActionUnit(bool show) override;
	/// Makes it something that the tutorial can point to.
	void SetHighlightShortCut(const std::string &key);
	void SetOnline(bool online);
	/// Until it is hidden, or for so many seconds.
	void ShowTalk(const std::string &text, float duration);
	void HideTalk();
	void EnableTalk(bool enable);

	Ref<Object> HighlightSection;
	Ref<TavroImage> OfflineImage, CurrentActionImage;
	Ref<Tavro::TalkBalloon> TalkBalloon;
	/// How the health of a player's character looks, and that of a companion.
	Ref<TavroImage> PcHpImage, NpcHpImage;
};

/// The HP bar of an enemy. It can be reused as soon as the enemy dies.
class MonsterHpView : public UnitHpViewFollow {
public:
	void Describe(Description &d) override;

	bool BindUnit(const ObjectId &unitId) override;
	void PerformDead() override;

	Ref<TavroImage> BossImage;
	/// Of a boss's bar; 0: like all others.
	float BossWidth = 0;

private:
	std::optional<Length> _width;
};

} // namespace Tavro
