#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

#include <messages.h>

#include <map>

namespace Tavro {

class ClipPlayer;
struct SharedRift;

/// The rift's state on the combat server; null until that has sent it.
const SharedRift *GetRiftSnapshot(const DBSchema::DBInstanceRift &rift);

/// What one member has done to the boss of a rift.
struct RiftMemberRank {
	RiftMemberRank() = default;
	/// The record says who takes part, the combat server how it goes.
	RiftMemberRank(const GameData::RiftMemberInfo &member, const SharedRift *rift);

	struct Who {
		/// Without those who have left the party.
		bool PartyOnly = false;
		/// Damage without a try earns no rank.
		bool NeedsTry = true;
	};
	/// The greatest damage first.
	static std::vector<RiftMemberRank> GenerateRiftMemberRanks(const DBSchema::DBInstanceRift &rift, Who who);

	std::string CharacterId, Nickname;
	uint64_t Damage = 0;
	uint32_t TryCount = 0;
	bool IsChallenging = false;
	/// From 1; 0 for none.
	uint32_t Rank = 0;
};

/// One line of that ranking.
class DungeonPartyRankElem : public Component {
public:
	void Describe(Description &d) override;

	/// A null member hides the row.
	void Invalidate(const RiftMemberRank *member, int64_t maxHp);
	void ShowRank(uint32_t rank);
	void ShowRankUpEffect();
	/// In their order; rows that are left over hide.
	static void FillAll(const std::vector<Ref<DungeonPartyRankElem>> &rows, const std::vector<RiftMemberRank> &members);

	Ref<TavroImage> Emblem;
	Ref<TavroText> Ranking, Title, TryCount, Point, Percentage;
	Ref<Object> Fighting;
	Ref<ClipPlayer> RankUpEffect;
};

/// Who has hurt the boss of the rift most, at the end of a fight.
class RiftRankView : public TavroView {
public:
	void Describe(Description &d) override;

	virtual void Init();
	/// Hides when the player is in no rift.
	void Invalidate() override;
	virtual void SetPartyInfo(const DBSchema::DBInstanceRift &rift);
	/// The record of the rift in which the player fights.
	static const DBSchema::DBInstanceRift *GetRift();

	std::vector<Ref<DungeonPartyRankElem>> PartyRankElements;
};

/// The same during the fight. Each member keeps a row, which slides to the member's place.
class DynamicRiftRankView : public RiftRankView {
public:
	void Describe(Description &d) override;

	void SetPartyInfo(const DBSchema::DBInstanceRift &rift) override;

	/// From one place to the next. The rows all lie at the first.
	float RowDistance = 70;

private:
	struct Seat {
		Ref<DungeonPartyRankElem> Row;
		size_t Place = 0;
	};
	Ref<DungeonPartyRankElem> GetPartyRankElement() const;
	void MoveToPosition(Seat &seat, size_t place);
	Vec2 GetElemPositionY(size_t place) const { return {0, -RowDistance * float(place)}; }

	/// By character.
	std::map<std::string, Seat> _seats;
};

} // namespace Tavro
