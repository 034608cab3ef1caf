#pragma once

#include "Client/UI/Slots/BaseSlot.h"

namespace Tavro {

class MonsterPortrait;

/// A stack of rift stones, with the portrait and element of their boss.
class RiftStoneSlot : public BaseSlot {
public:
	void Describe(Description &d) override;

	/// Receives the record's id (empty for unowned stones), and whether it was selected.
	using OnPick = Callback<const std::string &, bool>;
	/// `useDelta`: only as many as came last.
	void Invalidate(const Record<DBRiftStone> &stone, bool useDelta, OnPick callback = {});
	void Invalidate(uint64_t uid, int64_t count, OnPick callback = {});
	void Select(bool set);
	void SetGrade(GameData::RiftGradeType grade);
	void SetAttribute(GameData::SkillAttributeType attribute);

	void Clear() override;
	CommonItem Shown() const override { return {DataType, _uid, _count}; }
	void ShowTooltip() override;

	Ref<TavroImage> GradeBG, AttributeCover;
	Ref<MonsterPortrait> Portrait;
	Ref<Object> SelectFrame, NewTag;
	Ref<TavroText> Count;

private:
	Record<DBRiftStone> _riftStone;
	uint64_t _uid = 0;
	int64_t _count = 0;
	ListenerToken _callback = 0;
	bool _selected = false;
};

} // namespace Tavro
