#include "DbCharacterView.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Growth.h"

namespace Tavro {

DESCRIBE(DbCharacterView, UidCharacterView, ShowCharacterInfo, NickNameText, LeagueView, ExpText, CombatPointText, ExpBar,
         OnClickPortrait)

Record<DBCharacter> DbCharacterView::Unit() const
{
	if(Dbid.empty())
		return nullptr;
	for(const auto &character : UserManager::Instance()->Characters)
		if(character->Dbid() == Dbid)
			return character;
	return UserManager::Instance()->GetPartyCharacter(Dbid);
}

bool DbCharacterView::BindUnit(const std::string &dbId)
{
	if(dbId.empty())
		return false;
	Dbid = dbId;
	if(const auto character = Unit())
		Uid = character->Uid();
	Invalidate();
	return true;
}

int32_t DbCharacterView::Grade() const
{
	const auto character = Unit();
	return character ? character->Grade() : 1;
}

int32_t DbCharacterView::UnitLevel() const
{
	const auto character = Unit();
	return character ? character->Level() : 0;
}

std::string DbCharacterView::NickName() const
{
	const auto character = Unit();
	return character ? character->Nickname() : "";
}

std::string DbCharacterView::LeagueId() const
{
	const auto character = Unit();
	return character ? character->LeagueId() : "";
}

void DbCharacterView::Invalidate()
{
	UidCharacterView::Invalidate();
	SetNickName(NickName());
	SetLeagueView(LeagueId());
	SetExp();
	CombatPointText.If([this](TavroText &text) {
		const auto character = Unit();
		text.SetNumber(character ? character->CombatPoint() : 0);
	});
}

void DbCharacterView::SetNickName(const std::string &text)
{
	NickNameText.If([&](TavroText &name) { name.SetText(text); });
}

void DbCharacterView::SetLeagueView(const std::string &leagueId)
{
	LeagueView.If([&](TavroText &text) {
		const auto league = UserManager::Instance()->GetLeague(leagueId);
		text.Owner().SetActive(bool(league));
		if(!league)
			return;
		const auto *schedule = GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(league->Uid());
		text.SetText(schedule ? schedule->Desc() : "");
	});
}

void DbCharacterView::SetExp()
{
	const auto character = Unit();
	if(!character)
		return;
	const float share = GetExpProgress(uint32_t(UnitLevel()), character->Exp());
	ExpBar.If([=](Slider &bar) { bar.SetValue(share); });
	ExpText.If([=](TavroText &text) { text.SetNumber(share); });
}

void DbCharacterView::OnClickPortrait()
{
	// This needs no `Errand`: `UserManager` opens the profile itself.
	if(ShowCharacterInfo && !Dbid.empty())
		UserManager::Instance()->RequestCharacterInfo(Dbid);
}

} // namespace Tavro
