#include "DevServer/Requests/Requests.h"

#include "Rules/Characters.h"
#include "Rules/Collections.h"
#include "Rules/Growth.h"

namespace Tavro::StandIn {

using namespace DBSchema;
using namespace GameData;
using namespace Protocol;

namespace {

/// Adds to the record's field that is named after the stat.
void AddToStat(google::protobuf::Message &record, int stat, int64_t amount)
{
	if(const auto *field = record.GetDescriptor()->FindFieldByName(StatType_Name(StatType(stat))))
		record.GetReflection()->SetInt32(&record, field, record.GetReflection()->GetInt32(record, field) + int32_t(amount));
}

void Upgrade(Visit &visit)
{
	DBCharacter &character = visit.Character();
	const auto *grade = GetCharacterGrade(ClassOf(visit), uint32_t(character.Grade()));
	const auto *next = GetCharacterGrade(ClassOf(visit), uint32_t(character.Grade()) + 1);
	if(!grade || !next || uint32_t(character.Level()) < grade->LevelCondition())
		throw Refusal{ResponseInfo::ER_TAVRO_ERROR};
	character.SetGrade(character.Grade() + 1);
	character.SetCommonTalentPoint(character.CommonTalentPoint() + int32_t(next->CommonTalent()));
	character.SetExpertTalentPoint(character.ExpertTalentPoint() + int32_t(next->ExpertTalent()));
}

/// Refuses a talent point that the character doesn't have, or that is spent on a stat or skill it wasn't offered for.
void CheckPick(int points, bool isOffered)
{
	if(points < 1)
		throw Refusal{ResponseInfo::ER_COMMONTALENT_COUNT_OVER};
	if(!isOffered)
		throw Refusal{ResponseInfo::ER_COMMONTALENT_COUNT_WRONG};
}

// ---- The collection book

/// The uid of the best item of each series, by the base uid of the series.
using Finds = std::map<uint64_t, uint64_t>;

template <class Spec> void NoteBest(Finds &finds, const auto &records)
{
	for(const auto &record : records)
		if(const Spec *spec = GameDataManager::GetData<Spec>(record.Uid()))
			if(uint64_t &best = finds[spec->BaseUid()]; !best || NumberOf(record.Uid()) > NumberOf(best))
				best = record.Uid();
}

void Collect(Visit &visit, const Finds &finds, const char *type, uint64_t uid, StatType stat, const auto &baseUids)
{
	auto &all = *visit.State().MutableAlmanacCollections();
	auto collection = std::ranges::find(all, uid, &DBAlmanacCollection::Uid);
	if(collection == all.end()) {
		DBAlmanacCollection &added = *all.Add();
		added.SetProc("load");
		added.SetDbid(visit.Ledger.NewId("B"));
		added.SetCharacterId(visit.Hero->Id());
		added.SetUid(uid);
		added.SetType(type);
		added.SetCollectionStatType(stat);
		for(const uint64_t baseUid : baseUids) {
			AlmanacCollectionInfo &member = *added.AddCollectionItems();
			member.SetBaseUid(baseUid);
			member.SetUid(baseUid);
		}
		collection = all.end() - 1;
	}
	for(AlmanacCollectionInfo &member : *collection->MutableCollectionItems())
		if(const auto best = finds.find(member.BaseUid()); best != finds.end() && NumberOf(best->second) > member.GradeIndex()) {
			member.SetUid(best->second);
			member.SetGradeIndex(NumberOf(best->second));
		}
}

/// Records the character's current possessions in the collection book; earlier entries stay.
void UpdateBook(Visit &visit)
{
	Finds finds;
	NoteBest<SkillItemSpec>(finds, visit.State().Skills());
	NoteBest<EquipSpec>(finds, visit.State().Equips());
	NoteBest<RelicInfoSpec>(finds, visit.State().Relics());
	const auto isOwn = [own = ClassOf(visit)](const auto &group) { return group.ClassType() == own; };
	for(const auto *group : GameDataManager::GetDataList<SkillItemGroupSpec>(isOwn))
		Collect(visit, finds, SkillCollection, group->Uid(), group->CollectionStatType(), group->SkillItemBaseUids());
	for(const auto *set : GameDataManager::GetDataList<EquipSetSpec>(isOwn))
		Collect(visit, finds, EquipCollection, set->Uid(), set->CollectionStatType(), set->EquipBaseUids());
	for(const auto *relic : GetCollectibleRelics(ClassOf(visit)))
		Collect(visit, finds, RelicCollection, relic->Uid(), relic->CollectionStatType(), std::array{relic->Uid()});
}

/// Sets the collection's stat bonus, which depends on the lowest grade that was claimed among its members.
template <class Spec> void RateGroup(DBAlmanacCollection &collection)
{
	const Spec *spec = GameDataManager::GetData<Spec>(collection.Uid());
	if(!spec)
		return;
	int grade = spec->CollectionStatValues().size();
	for(const AlmanacCollectionInfo &member : collection.CollectionItems())
		grade = std::min(grade, int(member.RewardIndex()));
	collection.SetCollectionStatValue(grade ? int32_t(spec->CollectionStatValues()[grade - 1]) : 0);
}

void Reward(Visit &visit, const ReqAlmanacReward &request)
{
	DBAlmanacStat &sums = *visit.State().MutableAlmanacStat();
	sums.Clear();
	sums.SetProc("load");
	sums.SetCharacterId(visit.Hero->Id());
	for(DBAlmanacCollection &collection : *visit.State().MutableAlmanacCollections()) {
		for(AlmanacCollectionInfo &member : *collection.MutableCollectionItems())
			if(request.RewardAll()
			       ? collection.Type() == request.Type()
			       : collection.Uid() == request.CollectionUid() && member.BaseUid() == request.CollectionItemBaseUid()) {
				AddMoney(visit.Character(), Currency_BlueGem, GetCollectionReward(collection.Type(), member));
				member.SetRewardIndex(member.GradeIndex());
				member.SetStatValue(GetCollectionBonus(collection.Type(), member.Uid(), member.RewardIndex()));
			}
		RateGroup<SkillItemGroupSpec>(collection);
		RateGroup<EquipSetSpec>(collection);
		AddToStat(sums, collection.CollectionStatType(), collection.CollectionStatValue() + GetMembersBonus(collection));
	}
}

} // namespace

void AddGrowthRequests(GameServer &server)
{
	server.On<ReqCharacterUpgrade>([](Visit &visit, const auto &, auto &) { Upgrade(visit); });
	server.On<ReqCharacterCommonTalent>([](Visit &visit, const ReqCharacterCommonTalent &request, auto &) {
		DBCharacter &character = visit.Character();
		for(const int stat : request.Stat()) {
			const auto *offer = GetCommonTalentOffer(ClassOf(visit), uint32_t(GetSpentTalentPoints(character)));
			CheckPick(character.CommonTalentPoint(), offer && std::ranges::count(offer->StatTypes(), stat));
			character.SetCommonTalentPoint(character.CommonTalentPoint() - 1);
			AddToStat(character, stat, 1);
		}
	});
	server.On<ReqCharacterExpertTalent>([](Visit &visit, const ReqCharacterExpertTalent &request, auto &) {
		DBCharacter &character = visit.Character();
		for(const uint64_t uid : request.TalentUids()) {
			const auto *offer = GetExpertTalentOffer(ClassOf(visit), uint32_t(character.ExpertTalents().size()));
			CheckPick(character.ExpertTalentPoint(), offer && std::ranges::count(offer->SkillUids(), uid));
			character.SetExpertTalentPoint(character.ExpertTalentPoint() - 1);
			character.AddExpertTalents(uid);
		}
	});
	server.On<ReqCharacterResetCommonTalent>([](Visit &visit, const auto &, auto &) {
		DBCharacter &character = visit.Character();
		if(const PriceList *price = GetTalentResetPrice("common", character.CommonTalentResetCount()).Price)
			Pay(visit, *price);
		character.SetCommonTalentResetCount(character.CommonTalentResetCount() + 1);
		character.SetCommonTalentPoint(character.CommonTalentPoint() + GetSpentTalentPoints(character));
		for(int stat = ST_MaxHP; stat <= ST_CritDmg; ++stat)
			AddToStat(character, stat, -GetTalentPoints(character, StatType(stat)));
	});
	server.On<ReqCharacterResetExpertTalent>([](Visit &visit, const auto &, auto &) {
		DBCharacter &character = visit.Character();
		if(const PriceList *price = GetTalentResetPrice("expert", character.ExpertTalentResetCount()).Price)
			Pay(visit, *price);
		character.SetExpertTalentResetCount(character.ExpertTalentResetCount() + 1);
		character.SetExpertTalentPoint(character.ExpertTalentPoint() + character.ExpertTalents().size());
		character.clear_experttalents();
	});

	server.On<ReqAlmanacInfo>([](Visit &visit, const auto &, ResAlmanacInfo &answer) {
		UpdateBook(visit);
		*answer.MutableAlmanacCollections() = visit.State().AlmanacCollections();
	});
	server.On<ReqAlmanacReward>([](Visit &visit, const ReqAlmanacReward &request, auto &) { Reward(visit, request); });
}

} // namespace Tavro::StandIn
