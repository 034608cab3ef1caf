#include "ArenaPartyDetailPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Party/PartyInfoElem.h"
#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Rules/Loadouts.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaPartyMemberInfo, Component, Portrait, Name, CombatPoint, SkillSlots, PartyLeader, PartyManager, TopDeco)
DESCRIBE(ArenaPartyDetailPopup, TavroPopup, CurrentParty, Content, MemberInfo)

void ArenaPartyMemberInfo::Invalidate(const DBParty &party, const Protocol::MemberInfo &memberInfo, bool firstElement)
{
	SetActive(TopDeco, !firstElement);
	const DBCharacter &character = memberInfo.Character();
	if(GameDataManager::GetData<GameData::CharacterInfoSpec>(character.Uid())) {
		SetText(Name, character.Nickname());
		Fill(Portrait, &character);
		SetText(CombatPoint, std::to_string(character.CombatPoint()));
	}
	else
		TavroLog::LogError("Fail to get CharacterInfoSpec {0}", character.Uid());
	SetActive(PartyLeader, UserManager::CheckPartyLeader(character.Dbid(), &party));
	SetActive(PartyManager, UserManager::CheckPartyManager(character.Dbid(), &party));
	InvalidateSkills(memberInfo);
}

static Record<DBSkill> GetDbSkill(const Protocol::MemberInfo &member, uint64_t uid)
{
	for(const DBSkill &skill : member.Skills())
		if(uid && (skill.Uid() == uid || skill.BaseUid() == uid))
			return std::make_shared<DBSkill>(skill);
	return nullptr;
}

void ArenaPartyMemberInfo::InvalidateSkills(const Protocol::MemberInfo &memberInfo)
{
	const auto uids = GetNames(memberInfo.CharacterSetting()).SkillUids;
	for(size_t i = 0; i < std::min(uids.size(), SkillSlots.size()); ++i)
		SkillSlots[i].If([&](UI::SkillSlot &slot) {
			slot.SetDbSkill(GetDbSkill(memberInfo, uids[i]), false);
			slot.EnableDefaultTooltip = true;
		});
}

void ArenaPartyDetailPopup::Invalidate(const Protocol::ArenaTarget &target)
{
	_members.Clear(MemberInfo);
	if(!target.HasParty())
		return;
	Fill(CurrentParty, target.Party());
	for(const Protocol::MemberInfo &member : target.MemberInfo()) {
		const bool isFirst = _members.empty();
		Fill(_members.Add(MemberInfo, Content), target.Party(), member, isFirst);
	}
}

} // namespace Tavro
