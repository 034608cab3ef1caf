#include "CollectionPage.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Collection/CollectionPopup.h"
#include "Client/UI/Collection/CollectionSetStatPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Rules/Collections.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CollectionSlot, Component, Slot, BonusStatText, RewardText, UpdateText, DecoFrame, RewardSection, OnClickBonusButton)
DESCRIBE(CollectionCell, Component, Slots, GroupName, StatBonus, OnClick, OnClickStatInfoButton)
DESCRIBE(CollectionScrollView, RecyclingList)
DESCRIBE(CollectionPage, TavroView, Type, GridView)

CollectionGroup::CollectionGroup(const SkillItemGroupSpec &group)
    : Type(SkillCollection), Name(group.Name()), Uid(group.Uid()),
      Members(group.SkillItemBaseUids().begin(), group.SkillItemBaseUids().end()), Stat(group.CollectionStatType()),
      SetBonuses(group.CollectionStatValues().begin(), group.CollectionStatValues().end())
{
	const auto places = RegenerateSkillDataOrder(group);
	Places.assign(places.begin(), places.end());
}

CollectionGroup::CollectionGroup(const EquipSetSpec &set)
    : Type(EquipCollection), Name(set.Name()), Uid(set.Uid()), Members(set.EquipBaseUids().begin(), set.EquipBaseUids().end()),
      Places(Members), Stat(set.CollectionStatType()),
      SetBonuses(set.CollectionStatValues().begin(), set.CollectionStatValues().end())
{
}

CollectionGroup::CollectionGroup(const RelicInfoSpec &relic)
    : Type(RelicCollection), Name(relic.Name()), Uid(relic.Uid()), Members{relic.Uid()}, Places(Members),
      Stat(relic.CollectionStatType())
{
}

int64_t CollectionGroup::PartsBonus(const std::vector<uint64_t> &baseUids) const
{
	const auto record = UserManager::Instance()->GetAlmanacCollection(Uid);
	if(!record)
		return 0;
	int64_t sum = 0;
	for(const AlmanacCollectionInfo &member : record->CollectionItems())
		if(Type == EquipCollection)
			sum += member.StatValue();
		else if(std::ranges::count(baseUids, member.BaseUid()))
			sum += GetCollectionBonus(Type, member.Uid(), member.RewardIndex());
	return sum;
}

int64_t CollectionGroup::SetBonus() const
{
	const auto record = UserManager::Instance()->GetAlmanacCollection(Uid);
	return record ? record->CollectionStatValue() : 0;
}

std::string CollectionGroup::Describe(int64_t bonus) const
{
	return TavroString::Format("{0} +{1}", TextDataManager::StatToString(Stat), bonus);
}

void CollectionSlot::Clear()
{
	SetActive(Slot, true);
	SetActive(DecoFrame, true);
	SetActive(RewardSection, false);
	for(const Ref<TavroText> &label : {BonusStatText, RewardText, UpdateText})
		SetText(label, "");
}

void CollectionSlot::SetEmpty()
{
	Clear();
	SetActive(Slot, false);
	SetActive(DecoFrame, false);
	SetLang(UpdateText, "lang.common.update.notyet");
}

void CollectionSlot::SetEquipSilhouette(EquipType equipType)
{
	Clear();
	SetLang(BonusStatText, "lang.collectionbook.item.not");
	Slot.If([=](GenericItemSlot &slot) {
		slot.EnableDefaultTooltip = false;
		slot.SetItem(std::make_shared<GenericItemData>(0, SlotDataType::EquipSilhouette, int64_t{equipType}));
	});
}

void CollectionSlot::SetMember(const CollectionGroup &group, uint64_t baseUid)
{
	Clear();
	_collectionUid = group.Uid;
	_collectionItemBaseUid = baseUid;
	const auto record = UserManager::Instance()->GetAlmanacCollection(group.Uid);
	const AlmanacCollectionInfo *member = record ? FindMember(*record, baseUid) : nullptr;
	const bool isCollected = member && member->GradeIndex();
	const SlotDataType kind = group.Type == SkillCollection   ? SlotDataType::Skill
	                          : group.Type == EquipCollection ? SlotDataType::Equip
	                                                          : SlotDataType::Relic;
	Slot.If([&](GenericItemSlot &slot) {
		slot.SetItem(std::make_shared<GenericItemData>(0, kind, "", isCollected ? member->Uid() : baseUid));
		slot.HideLevel();
		slot.EnableDefaultTooltip = true;
	});
	SetCollected(isCollected);

	if(!isCollected)
		return SetLang(BonusStatText, "lang.collectionbook.item.not");
	if(HasReward(*member)) {
		SetActive(RewardSection, true);
		return SetText(RewardText, std::to_string(GetCollectionReward(group.Type, *member)));
	}
	const std::string name =
	    kind == SlotDataType::Relic ? TextDataManager::StatToString(StatType(record->CollectionStatType())) + "\n" : "";
	SetText(BonusStatText, TavroString::Format("<color=#7FD06A>{0}+{1}</color>", name,
	                                           GetCollectionBonus(group.Type, member->Uid(), member->GradeIndex())));
}

void CollectionSlot::SetCollected(bool isCollected)
{
	Slot.If([=](GenericItemSlot &slot) {
		slot.Owner().Alpha = isCollected ? 1 : .7f;
		slot.SetIconColor(isCollected ? Color{255, 255, 255} : Color{114, 114, 114});
	});
}

void CollectionSlot::OnClickBonusButton()
{
	Owner().Above<CollectionPopup>().If(
	    [this](CollectionPopup &book) { book.RequestAlmanacReward(false, "", _collectionUid, _collectionItemBaseUid); });
}

void CollectionCell::UpdateContent(const CollectionGroup &group)
{
	_group = group;
	SetText(GroupName, group.Name);
	SetText(StatBonus, group.Describe(group.PartsBonus(group.Places) + group.SetBonus()));
	for(size_t i = 0; i < Slots.size(); ++i)
		Slots[i].If([&](CollectionSlot &slot) {
			if(i < group.Places.size() && group.Places[i])
				slot.SetMember(group, group.Places[i]);
			else
				slot.SetEmpty();
		});
}

void CollectionCell::OnClickStatInfoButton()
{
	PopUp<CollectionSetStatPopup>(_group);
}

void CollectionPage::Invalidate()
{
	if(!GridView)
		return;
	GridView->Shared.OnCellClicked = {this, [this](int index) { ClickCell(index); }};
	GridView->UpdateContents(GenerateCells());
}

void CollectionPage::ClickCell(int index)
{
	if(!GridView || index < 0 || index >= GridView->DataCount())
		return;
	if(std::exchange(GridView->Shared.SelectedIndex, index) != index)
		GridView->Refresh();
	GridView->ScrollTo(index, .4f, Ease::InOutQuint, .5f);
}

std::vector<CollectionGroup> CollectionPage::GenerateCells() const
{
	const ClassType own = UserManager::Instance()->CurrentClass();
	const auto isOwn = [=](const auto &group) { return group.ClassType() == own; };
	const auto listOf = [](const auto &records) {
		std::vector<CollectionGroup> groups;
		for(const auto *record : records)
			groups.emplace_back(*record);
		return groups;
	};
	return Type == SkillCollection   ? listOf(GameDataManager::GetDataList<SkillItemGroupSpec>(isOwn))
	       : Type == EquipCollection ? listOf(GameDataManager::GetDataList<EquipSetSpec>(isOwn))
	                                 : listOf(GetCollectibleRelics(own));
}

} // namespace Tavro
