#pragma once

#include "Client/UI/Combat/CharacterHpView.h"
#include "Client/UI/Widgets/Layout/Aligner.h"

namespace Tavro {

/// The bars of one side of the fight. They are made once, and bound anew to whoever comes.
class UnitHpViewGroup : public Aligner {
public:
	void Describe(Description &d) override;
	void InvalidateNow() override;
	void ScaleAll(float scale) override;

	void ReleaseAll();
	Ref<UnitHpViewFollow> GetHpView(int index) const
	{
		return index >= 0 && index < int(_views.size()) ? _views[size_t(index)] : nullptr;
	}
	Ref<UnitHpView> GetVacantHpView() const;
	Ref<UnitHpView> GetUnitHpView(const ObjectId &unitId) const;
	Ref<UnitHud> GetUnitHud(const ObjectId &unitId) const;
	void SetCurrentActionUnit(const ObjectId &unitId);
	/// Shows the bars of living units and looks up their models again; hides all other bars.
	void Refresh();
	const std::vector<Ref<UnitHpViewFollow>> &HpViews() const { return _views; }

protected:
	/// A bar stays hidden until it is bound: a growing row creates more bars than it needs.
	void InitAlignee(int, Object &item) override { item.SetActive(false); }
	void OnInitComplete() override;
	/// The bars follow their models instead of lying in a grid.
	void Align(int, int, int, float, float) override {}
	virtual void AddShortCut(UnitHpViewFollow &first) = 0;

private:
	std::vector<Ref<UnitHpViewFollow>> _views;
};

class CharacterHpViewGroup : public UnitHpViewGroup {
public:
	void Describe(Description &d) override;

	Ref<CharacterHpView> GetCharacterHpView(int index) const;
	void SetCharacterList(const TavroList<SharedCharacter> &characters);
	void EnableTalk(bool enable);

protected:
	void AddShortCut(UnitHpViewFollow &first) override;
};

class MonsterHpViewGroup : public UnitHpViewGroup {
public:
	void Describe(Description &d) override;

	Ref<MonsterHpView> GetMonsterHpView(int index) const;
	/// The place of a dead monster stays vacant, so that a summoned minion can take it.
	void SetMonsterList(const std::vector<const SharedUnit *> &monsters);

protected:
	void AddShortCut(UnitHpViewFollow &first) override;
};

/// All HP bars of a fight; the view manager's only access to them.
class CombatHpView : public Component {
public:
	void Describe(Description &d) override;
	/// Where fighters stand close together, their bars make room for each other.
	void OnLateFrame() override;

	/// Shows or hides all bars at once.
	void ShowCanvas(bool show);
	void InitCharacterList(const TavroList<SharedCharacter> *characters);
	/// `bossUid`: the monster that gets the boss's bar; 0 for none.
	void InitMonsterList(const std::vector<const SharedUnit *> &monsters, uint64_t bossUid = 0);
	/// Minions beyond the vacant bars get none.
	void SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions);
	Ref<UnitHpView> GetVacantHpView(bool isCharacter) const;
	void SetAffixList(const std::vector<uint64_t> &affixes);
	void ReleaseCharacters();
	void ReleaseMonsters();
	void SetCurrentActionUnit(const ObjectId &unitId);
	void SetCharacterHpViewScale(float scale);
	void SetMonsterHpViewScale(float scale);
	/// Refreshes once in the next frame, however often it is called.
	void Invalidate();
	void InvalidateNow();
	void Refresh();
	void EnableTalk(bool enable);

	Ref<CharacterHpViewGroup> CharHpViewGroup;
	Ref<MonsterHpViewGroup> MonHpViewGroup;
	Ref<UnitHpView> BossHpView;
	/// Where the panels along the top of the screen end, as a part of its height. The bar of a giant stays below it.
	float UpperEdge = 1;
};

} // namespace Tavro
