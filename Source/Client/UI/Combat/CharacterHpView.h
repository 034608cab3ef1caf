#pragma once

#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/UI/Combat/UnitHpViewFollow.h"

namespace Tavro {

/// The HP bar of a party member, with a speech balloon.
class CharacterHpView : public UnitHpViewFollow {
public:
	void Describe(Description &d) override;

	/// The health of a computer-controlled companion has another colour.
	bool BindUnit(const ObjectId &unitId) override;
	void SetCurrentActionUnit(bool show) override;
	/// Makes it something that the tutorial can point to.
	void SetHighlightShortCut(const std::string &key);
	void SetOnline(bool online);
	/// `duration`: in seconds; below 0 the balloon stays until it is hidden.
	void ShowTalk(const std::string &text, float duration);
	void HideTalk();
	void EnableTalk(bool enable);

	Ref<Object> HighlightSection;
	Ref<TavroImage> OfflineImage, CurrentActionImage;
	Ref<Tavro::TalkBalloon> TalkBalloon;
	/// Templates for the health fill: of a player's character, and of a companion.
	Ref<TavroImage> PcHpImage, NpcHpImage;
};

/// The HP bar of an enemy. It can be reused as soon as the enemy dies.
class MonsterHpView : public UnitHpViewFollow {
public:
	void Describe(Description &d) override;

	bool BindUnit(const ObjectId &unitId) override;
	float Width() const override;
	void PerformDead() override;

	Ref<TavroImage> BossImage;
	/// Says who a boss is. Between the bars of its minions there is no room for words.
	Ref<Object> BossTitle;
	/// The width and height of a boss's bar; 0 means the same as all others.
	Vec2 BossSize;

private:
	std::optional<std::pair<Length, Length>> _size;
};

} // namespace Tavro
