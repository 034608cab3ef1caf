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

void Upgrade(Context &context)
{
	DBCharacter &character = context.Character();
	const auto *grade = GetCharacterGrade(ClassOf(context), uint32_t(character.Grade()));
	const auto *next = GetCharacterGrade(ClassOf(context), uint32_t(character.Grade()) + 1);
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

void Collect(Context &context, const Finds &finds, const char *type, uint64_t uid, StatType stat, const auto &baseUids)
{
	auto &all = *context.State().MutableAlmanacCollections();
	auto collection = std::ranges::find(all, uid, &DBAlmanacCollection::Uid);
	if(collection == all.end()) {
		DBAlmanacCollection &added = *all.Add();
		added.SetProc("load");
		added.SetDbid(context.Ledger.NewId("B"));
		added.SetCharacterId(context.Hero->Id());
		added.SetUid(uid);
		added.SetType(type);
		for(const uint64_t baseUid : baseUids) {
			AlmanacCollectionInfo &member = *added.AddCollectionItems();
			member.SetBaseUid(baseUid);
			member.SetUid(baseUid);
		}
		collection = all.end() - 1;
	}
	collection->SetCollectionStatType(stat);
	for(AlmanacCollectionInfo &member : *collection->MutableCollectionItems())
		if(const auto best = finds.find(member.BaseUid()); best != finds.end() && NumberOf(best->second) > member.GradeIndex()) {
			member.SetUid(best->second);
			member.SetGradeIndex(NumberOf(best->second));
		}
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

void Reward(Context &context, const ReqAlmanacReward &request)
{
	for(DBAlmanacCollection &collection : *context.State().MutableAlmanacCollections())
		for(AlmanacCollectionInfo &member : *collection.MutableCollectionItems())
			if(request.RewardAll()
			       ? collection.Type() == request.Type()
			       : collection.Uid() == request.CollectionUid() && member.BaseUid() == request.CollectionItemBaseUid()) {
				AddMoney(context.Character(), Currency_BlueGem, GetCollectionReward(collection.Type(), member));
				member.SetRewardIndex(member.GradeIndex());
			}
	RateBook(context);
}

} // namespace

void RateBook(Context &context)
{
	DBAlmanacStat &sums = *context.State().MutableAlmanacStat();
	sums.Clear();
	sums.SetProc("load");
	sums.SetCharacterId(context.Hero->Id());
	for(DBAlmanacCollection &collection : *context.State().MutableAlmanacCollections()) {
		for(AlmanacCollectionInfo &member : *collection.MutableCollectionItems())
			member.SetStatValue(GetCollectionBonus(collection.Type(), member.Uid(), member.RewardIndex()));
		RateGroup<SkillItemGroupSpec>(collection);
		RateGroup<EquipSetSpec>(collection);
		AddToStat(sums, collection.CollectionStatType(), collection.CollectionStatValue() + GetMembersBonus(collection));
	}
}

void UpdateBook(Context &context)
{
	Finds finds;
	NoteBest<SkillItemSpec>(finds, context.State().Skills());
	NoteBest<EquipSpec>(finds, context.State().Equips());
	NoteBest<RelicInfoSpec>(finds, context.State().Relics());
	const auto isOwn = [own = ClassOf(context)](const auto &group) { return group.ClassType() == own; };
	for(const auto *group : GameDataManager::GetDataList<SkillItemGroupSpec>(isOwn))
		Collect(context, finds, SkillCollection, group->Uid(), group->CollectionStatType(), group->SkillItemBaseUids());
	for(const auto *set : GameDataManager::GetDataList<EquipSetSpec>(isOwn))
		Collect(context, finds, EquipCollection, set->Uid(), set->CollectionStatType(), set->EquipBaseUids());
	for(const auto *relic : GetCollectibleRelics(ClassOf(context)))
		Collect(context, finds, RelicCollection, relic->Uid(), relic->CollectionStatType(), std::array{relic->Uid()});
}

void AddGrowthRequests(GameServer &server)
{
	server.On<ReqCharacterUpgrade>([](Context &context, const auto &, auto &) { Upgrade(context); });
	server.On<ReqCharacterCommonTalent>([](Context &context, const ReqCharacterCommonTalent &request, auto &) {
		DBCharacter &character = context.Character();
		for(const int stat : request.Stat()) {
			const auto *offer = GetCommonTalentOffer(ClassOf(context), uint32_t(GetSpentTalentPoints(character)));
			CheckPick(character.CommonTalentPoint(), offer && std::ranges::count(offer->StatTypes(), stat));
			character.SetCommonTalentPoint(character.CommonTalentPoint() - 1);
			AddToStat(character, stat, 1);
		}
	});
	server.On<ReqCharacterExpertTalent>([](Context &context, const ReqCharacterExpertTalent &request, auto &) {
		DBCharacter &character = context.Character();
		for(const uint64_t uid : request.TalentUids()) {
			const auto *offer = GetExpertTalentOffer(ClassOf(context), uint32_t(character.ExpertTalents().size()));
			CheckPick(character.ExpertTalentPoint(), offer && std::ranges::count(offer->SkillUids(), uid));
			character.SetExpertTalentPoint(character.ExpertTalentPoint() - 1);
			character.AddExpertTalents(uid);
		}
	});
	server.On<ReqCharacterResetCommonTalent>([](Context &context, const auto &, auto &) {
		DBCharacter &character = context.Character();
		if(const PriceList *price = GetTalentResetPrice("common", character.CommonTalentResetCount()).Price)
			Pay(context, *price);
		character.SetCommonTalentResetCount(character.CommonTalentResetCount() + 1);
		character.SetCommonTalentPoint(character.CommonTalentPoint() + GetSpentTalentPoints(character));
		for(int stat = ST_MaxHP; stat <= ST_CritDmg; ++stat)
			AddToStat(character, stat, -GetTalentPoints(character, StatType(stat)));
	});
	server.On<ReqCharacterResetExpertTalent>([](Context &context, const auto &, auto &) {
		DBCharacter &character = context.Character();
		if(const PriceList *price = GetTalentResetPrice("expert", character.ExpertTalentResetCount()).Price)
			Pay(context, *price);
		character.SetExpertTalentResetCount(character.ExpertTalentResetCount() + 1);
		character.SetExpertTalentPoint(character.ExpertTalentPoint() + character.ExpertTalents().size());
		character.clear_experttalents();
	});

	server.On<ReqAlmanacInfo>([](Context &context, const auto &, ResAlmanacInfo &answer) {
		UpdateBook(context);
		*answer.MutableAlmanacCollections() = context.State().AlmanacCollections();
	});
	server.On<ReqAlmanacReward>([](Context &context, const ReqAlmanacReward &request, auto &) { Reward(context, request); });
}

} // namespace Tavro::StandIn
