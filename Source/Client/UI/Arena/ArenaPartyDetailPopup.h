#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class PartyInfoElem;
class PartyMemberPortrait;

/// One member of the opponent's party, with the skills of the member's loadout.
class ArenaPartyMemberInfo : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const DBParty &party, const Protocol::MemberInfo &memberInfo, bool firstElement);

	Ref<PartyMemberPortrait> Portrait;
	Ref<TavroText> Name, CombatPoint;
	std::vector<Ref<UI::SkillSlot>> SkillSlots;
	Ref<Object> PartyLeader, PartyManager;
	/// The line between this row and the one above.
	Ref<Object> TopDeco;

private:
	void InvalidateSkills(const Protocol::MemberInfo &memberInfo);
};

/// The details of the arena opponent's party.
class ArenaPartyDetailPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::ArenaTarget &target);

	Ref<PartyInfoElem> CurrentParty;
	Ref<Object> Content;
	Ref<ArenaPartyMemberInfo> MemberInfo;

private:
	Rows<ArenaPartyMemberInfo> _members;
};

} // namespace Tavro
