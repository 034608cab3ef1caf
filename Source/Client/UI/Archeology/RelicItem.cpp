#include "RelicItem.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Rules/Growth.h"

namespace Tavro {

using GameData::RelicInfoSpec;

DESCRIBE(RelicItem, Component, GradeBg, Icon, NewTag, PlusTag, UpgradeTag, Equipped, Count, ShowDetailInfo, OnTouch)
DESCRIBE(RelicDetail, Component, RelicIcon, Name, ItemType, MainStat, MainStatCaption, Grade, Description)
DESCRIBE(RelicInfoPopup, Component, RelicDetail)

const GameData::RelicGradeInfoSpec *FindRelicGrade(const RelicInfoSpec &relic)
{
	const auto *grade = GameDataManager::GetData<GameData::RelicGradeInfoSpec>(UidOf("relic_grade.", int(relic.RelicGrade())));
	if(!grade)
		TavroLog::LogError("Fail to get relic grade spec for uid relic_grade.{0}", int(relic.RelicGrade()));
	return grade;
}

void RelicItem::Invalidate(Record<DBRelic> relic, RelicCallback callback)
{
	Relic = std::move(relic);
	_callback = std::move(callback);
	Upgradable = false;
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(Relic->Uid());
	if(!spec)
		return TavroLog::LogError("Fail to get relic spec for uid {0}", Relic->Uid());
	if(!FindRelicGrade(*spec))
		return;

	const uint32_t needed = GetPromotionCount(*spec), grade = spec->RelicGrade();
	Upgradable = needed && Relic->Count() >= needed;
	SetActive(Equipped, CombatSettingManager::Instance().IsEquippedRelic(Relic->Dbid(), CombatSettingType::MyOwn,
	                                                                     UserManager::Instance()->CharacterId));
	SetText(Count, TavroString::Format(needed ? "{0}/{1}" : "{0}", Relic->Count(), needed));
	SetActive(NewTag, Relic->CountDelta() > 0);
	SetActive(UpgradeTag, Upgradable);
	SetIcon(Icon, spec->IconName());
	SetSprite(GradeBg, TavroString::Format("slot_itemT{0:00}", GradeTier(grade)));
	SetActive(PlusTag, IsPlusTier(grade));
	Relic->SetCountDelta(0);
}

void RelicItem::OnTouch()
{
	if(_callback)
		_callback(Relic);
	else if(ShowDetailInfo && Relic)
		PopUp<RelicInfoPopup>(Relic);
}

void RelicDetail::Invalidate(const Record<DBRelic> &relic)
{
	Fill(RelicIcon, relic);
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relic->Uid());
	if(spec)
		Show(*spec);
	else
		TavroLog::LogError("Fail to get gamedata {0}", relic->Uid());
}

void RelicDetail::Invalidate(const std::string &relicKey)
{
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(UidOf(relicKey));
	if(spec)
		Show(*spec);
	else
		TavroLog::LogError("Fail to get gamedata {0}", relicKey);
}

void RelicDetail::Show(const RelicInfoSpec &spec)
{
	SetText(Name, spec.Name());
	Fill(Grade, spec.RelicGrade());
	SetLang(ItemType, "lang.common.relic");
	SetText(MainStat, std::to_string(spec.MainStatValue()));
	SetText(MainStatCaption, TextDataManager::StatToString(spec.MainStatType()));
	SetText(Description, TavroSkillHelper::GetRelicDesc(spec.Uid()));
}

void RelicInfoPopup::Invalidate(const Record<DBRelic> &relic)
{
	Fill(RelicDetail, relic);
}

} // namespace Tavro
