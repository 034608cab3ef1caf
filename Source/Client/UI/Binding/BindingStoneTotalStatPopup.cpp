#include "BindingStoneTotalStatPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Binding/BindingStoneDetailPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(BindingStoneTotalStatPopup, Component, Stats, PassiveDesc, NoPassiveMessage)

void BindingStoneTotalStatPopup::Invalidate()
{
	std::vector<std::pair<StatType, int64_t>> sums;
	for(const StatType type : {ST_MaxHP, ST_Hit, ST_Defence, ST_Evasion, ST_AttackPower, ST_Resilience, ST_Crit, ST_CritDmg})
		sums.emplace_back(type, 0);
	std::vector<std::string> passives;
	for(const Record<DBBindingStone> &stone : UserManager::Instance()->BindingStones) {
		const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(stone->Uid());
		if(!spec)
			continue;
		auto sum = std::ranges::find(sums, spec->StatType(), &std::pair<StatType, int64_t>::first);
		if(sum == sums.end())
			sum = sums.insert(sum, {spec->StatType(), 0});
		sum->second += BindingStoneDetailSection::GetStatValue(*spec, stone->Level());
		if(std::string passive = BindingStoneDetailSection::GetPassiveDesc(*spec, stone->Level()); !passive.empty())
			passives.push_back(std::move(passive));
	}
	for(size_t i = 0; i < Stats.size(); ++i) {
		SetActive(Stats[i], i < sums.size());
		if(Stats[i] && i < sums.size())
			Stats[i]->SetValue(TextDataManager::StatToString(sums[i].first), TavroString::NumberFormat(sums[i].second));
	}
	_inflate.Stop();
	_passives.Clear(PassiveDesc);
	SetActive(NoPassiveMessage, passives.empty());
	_inflate = StartRoutine(CreatePassiveProc(std::move(passives)));
}

Routine BindingStoneTotalStatPopup::CreatePassiveProc(std::vector<std::string> passives)
{
	for(const std::string &passive : passives) {
		SetText(_passives.Add(PassiveDesc), passive);
		co_await Seconds(.05f);
	}
}

} // namespace Tavro
