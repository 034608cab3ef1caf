#pragma once

#include "Client/UI/Combat/UnitBaseView.h"

namespace Tavro {

/// The card of one fighter of a duel; it is covered when the fighter dies.
class ArenaUnitView : public UnitBaseView {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { UnbindUnit(); }

	void Init() override;
	bool BindUnit(const ObjectId &objectId) override;
	bool UnbindUnit() override;
	/// False when the unit is dead; the card then shows that.
	bool CheckUnitAlive();
	void PerformDead() { ShowDeathCover(true); }
	void ShowDeathCover(bool isDead);

	Ref<Object> DeathCover;
};

/// Over a duel: who stands on either side, and how long it has lasted.
class ArenaPartyView : public Component {
public:
	void Describe(Description &d) override;

	void Init();
	/// The player's own character comes first.
	void InitCharacterList(const TavroList<SharedCharacter> *characters);
	void InitEnemyList(const std::vector<const SharedUnit *> &enemies);
	void SetTimeLabel(int seconds);
	void Invalidate();
	void Refresh();

	/// The opponent's, and the player's.
	std::vector<Ref<ArenaUnitView>> LeftUnitViews, RightUnitViews;
	Ref<Label> TimeLabel;

private:
	void ForAll(const auto &operation);
};

} // namespace Tavro
