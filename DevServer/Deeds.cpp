#include "DevServer/Deeds.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Missions.h"
#include "Utils/TavroTime.h"

#include <numeric>

namespace Tavro::StandIn {

using namespace GameData;

namespace {

/// The achievement type that a request counts for each time it is made.
AchieveType DeedOf(const std::string &request)
{
	static const std::map<std::string, AchieveType> deeds = {{"ReqAdventureAutoHuntingStart", Achieve_AutoHuntingStart},
	                                                         {"ReqCharacterUpgrade", Achieve_CharacterUpgrade},
	                                                         {"ReqEquipCompose", Achieve_EquipCompose},
	                                                         {"ReqEquipGacha2", Achieve_EquipGacha},
	                                                         {"ReqInstanceRiftOpen", Achieve_RiftOpen},
	                                                         {"ReqInstanceRiftStart", Achieve_RiftChallenge},
	                                                         {"ReqInstanceWorldBossStart", Achieve_WorldBossChallenge},
	                                                         {"ReqMysteryReward", Achieve_MysteryOpen},
	                                                         {"ReqShopBuyItem", Achieve_ShopBuy},
	                                                         {"ReqShopReset", Achieve_ShopReset},
	                                                         {"ReqSkillEnhanceSlot", Achieve_MasteryCount},
	                                                         {"ReqSkillGacha", Achieve_SkillGacha}};
	const auto deed = deeds.find(request);
	return deed == deeds.end() ? Achieve_None : deed->second;
}

using Counts = std::map<AchieveType, int64_t>;

/// Advances the missions and achievements by what was done `more`, and those that follow a number of the character to its
/// `total`.
void Advance(Protocol::ResCharacterSelect &state, const Counts &more, const Counts &total)
{
	const auto count = [&](AchieveType type, uint32_t now) {
		if(const auto whole = total.find(type); whole != total.end())
			return std::max(now, uint32_t(whole->second));
		const auto added = more.find(type);
		return added == more.end() ? now : uint32_t(std::min<int64_t>(now + added->second, INT32_MAX));
	};
	const uint64_t now = TavroTime::UtcNowULong();
	for(DBSchema::DBMission &mission : *state.MutableMissions())
		if(const auto *spec = GameDataManager::GetData<MissionInfoSpec>(mission.Uid());
		   spec && !mission.Complete() && now < mission.EndTimestamp()) {
			mission.SetCount(std::min(count(spec->achievetype(), mission.Count()), spec->AchieveCount()));
			mission.SetComplete(mission.Count() >= spec->AchieveCount());
		}
	for(DBSchema::DBAchievement &achievement : *state.MutableAchievements())
		if(const auto *spec = GameDataManager::GetData<AchievementInfoSpec>(achievement.Uid())) {
			achievement.SetCount(count(spec->achievetype(), achievement.Count()));
			// ProcessIndex is that of the highest goal reached; -1 before the first.
			const auto isReached = [&](uint32_t goal) { return achievement.Count() >= goal; };
			achievement.SetProcessIndex(int32_t(std::ranges::count_if(spec->AchieveCounts(), isReached)) - 1);
		}
}

} // namespace

void CountDeed(Protocol::ResCharacterSelect &state, AchieveType deed)
{
	Advance(state, {{deed, 1}}, {});
}

void CountDeeds(const std::string &request, const Protocol::ResCharacterSelect &before, Protocol::ResCharacterSelect &state)
{
	Counts more, total;
	if(const AchieveType deed = DeedOf(request); deed != Achieve_None)
		++more[deed];
	const auto gain = [&](int64_t delta, AchieveType acquired, AchieveType consumed) {
		more[delta > 0 ? acquired : consumed] += std::abs(delta);
	};
	gain(state.Character().Gold() - before.Character().Gold(), Achieve_GoldAcquire, Achieve_GoldConsume);
	gain(state.Character().AncientCoin() - before.Character().AncientCoin(), Achieve_AncientCoinAcquire,
	     Achieve_AncientCoinConsume);
	gain(state.Equips().size() - before.Equips().size(), Achieve_EquipAcquire, Achieve_None);
	gain(state.Skills().size() - before.Skills().size(), Achieve_SkillAcquire, Achieve_None);
	const auto copies = [](const auto &records) {
		const auto add = [](int64_t sum, const auto &record) { return sum + record.Count(); };
		return std::accumulate(records.begin(), records.end(), int64_t(0), add);
	};
	gain(copies(state.Antiques()) - copies(before.Antiques()), Achieve_AntiqueAcquire, Achieve_None);
	gain(copies(state.Relics()) - copies(before.Relics()), Achieve_RelicAcquire, Achieve_None);
	gain(copies(state.BindingStones()) - copies(before.BindingStones()), Achieve_BindingCount, Achieve_None);
	const DBSchema::DBCharacter &hero = state.Character();
	for(const std::string &worn :
	    {hero.WeaponId(), hero.ArmorId(), hero.CloakId(), hero.HelmetId(), hero.GauntletId(), hero.BootsId()})
		total[Achieve_EquipWear] += !worn.empty();
	total[Achieve_CharacterLevel] = state.Character().Level();
	total[Achieve_CombatPoint] = state.Character().CombatPoint();
	total[Achieve_ChapterClear] = GetPlace<ChapterInfoSpec>(state.Adventure().MaxChapterUid());
	Advance(state, more, total);
}

} // namespace Tavro::StandIn
