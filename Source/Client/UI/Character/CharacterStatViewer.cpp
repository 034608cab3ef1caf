#include "CharacterStatViewer.h"

#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Combat/Records/CombatStatusInfoPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CombatPointWidget, Component, Point)
DESCRIBE(CharacterStatViewer, TavroView, CharacterCombatPoint, MythrilBonusObject, MythrilBonus, StatViews, DetailButton,
         UnknownStats, OnStatDetailButton)

void CombatPointWidget::SetText(const std::string &text)
{
	Tavro::SetText(Point, "<color=#D0C3B4>" + text + "</color>");
}

void CharacterStatViewer::Invalidate(const Record<DBCharacter> &character, const Preview &previewCount, bool isCritDmgShow)
{
	if(!character)
		return;
	_character = character;
	const int32_t bonus = UserManager::Instance()->MythrilMiningBonus();
	SetActive(MythrilBonusObject, bonus > 0);
	SetLang(MythrilBonus, "lang.mithril.bonus.info", bonus);
	SetText(CharacterCombatPoint, TavroString::NumberFormat(character->CombatPoint()));

	InitStats();
	UnitCombat unit;
	const bool isKnown = UserManager::Instance()->GetMember(character->Dbid()) && unit.Load(character->Dbid());
	SetActive(DetailButton, isKnown);
	SetActive(UnknownStats, !isKnown);
	if(!isKnown)
		return;
	if(!GameDataManager::GetData<CharacterInfoSpec>(character->Uid()))
		return TavroLog::LogError("Invalid character uid {0}", character->Uid());
	const StatType order[] = {ST_MaxHP,       ST_Hit,        ST_Defence, ST_Evasion,
	                          ST_AttackPower, ST_Resilience, ST_Crit,    isCritDmgShow ? ST_CritDmg : ST_AttackSpeed};
	for(size_t i = 0; i < std::size(order) && i < StatViews.size(); ++i)
		if(StatViews[i])
			ShowStat(*StatViews[i], order[i], unit.GetStat(order[i]), unit.GetCharacterValue(order[i]), previewCount);
	if(StatViews.size() < std::size(order))
		TavroLog::LogError("{0} StatViews for {1} stats", StatViews.size(), std::size(order));
}

void CharacterStatViewer::Invalidate(const Protocol::UserCharacterInfo &userCharacterInfo, const Preview &previewCount)
{
	Invalidate(std::make_shared<DBCharacter>(userCharacterInfo.Character()), previewCount);
}

void CharacterStatViewer::InitStats()
{
	for(const Ref<StatValueUI> &row : StatViews)
		SetActive(row, false);
}

static std::string Plus(uint64_t amount)
{
	return amount ? "<color=#FFE243>+" + TavroString::NumberFormat(amount) + "</color>" : "";
}

void CharacterStatViewer::ShowStat(StatValueUI &ui, StatType type, uint32_t statValue, uint32_t characterValue,
                                   const Preview &previewCount)
{
	const auto picked = previewCount.find(type);
	const uint64_t gain = picked == previewCount.end() ? 0 : uint64_t(picked->second) * StatHelper::CommonStatPoint(type);
	ui.Show();
	ui.SetValue(TextDataManager::StatToString(type) + Plus(characterValue), TavroString::NumberFormat(statValue) + Plus(gain));
	SetIcon(ui.Owner().Below<TavroImage>(), StatHelper::GetIcon(type));
}

void CharacterStatViewer::OnStatDetailButton()
{
	if(_character)
		PopUp<CombatStatusInfoPopup>(_character.get());
}

} // namespace Tavro
