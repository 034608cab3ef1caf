#include "EquipSlot.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Equipment/EquipInfoPopup.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Engine/Objects/Switch.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EquipSlot, BaseSlot, EquipGradeBg, EquipSlotTypeBg, NewTag, Silhouette, SlotFrame, EquipIcon, QuestionMark, SoulPrisms,
         BetterTag, EquipGradePlusTag, EnhanceBG, UpgradeIndicator, SoulForgeDimmed, EnhanceText)

void EquipSlot::Clear()
{
	BaseSlot::Clear();
	for(const Ref<Object> &part : {UpgradeIndicator, BetterTag, EnhanceBG, EquipGradePlusTag, SoulForgeDimmed})
		Switch(part, false);
	for(const Ref<Object> &prism : SoulPrisms)
		Switch(prism, false);
	for(const Ref<TavroImage> &image : {EquipGradeBg, NewTag, EquipIcon, SlotFrame, Silhouette, QuestionMark})
		image.If([](TavroImage &image) { image.Hide(); });
}

void EquipSlot::HideLevel()
{
	Switch(EnhanceBG, false);
}

// ---- The place on the body

/// Helmets and cloaks changed places once, and their pictures didn't.
static std::string PictureOf(EquipType type, std::string_view family)
{
	static constexpr int PICTURES[] = {0, 1, 2, 4, 3, 5, 6};
	return type > ET_None && size_t(type) < std::size(PICTURES) ? TavroString::Format("{0}{1:00}", family, PICTURES[type]) : "";
}

void EquipSlot::SetDefaultIcon(EquipType type)
{
	EquipSlotTypeBg.If([=](TavroImage &image) { image.SetCommonSprite(PictureOf(type, "slot_equipEmpty")); });
}
void EquipSlot::SetSilhouetteIcon(EquipType type)
{
	Silhouette.If([=](TavroImage &image) { image.SetCommonSprite(PictureOf(type, "icon_equipSilhouette")); });
}
void EquipSlot::SetSlotChoicePopupIcon(EquipType type)
{
	Silhouette.If([=](TavroImage &image) { image.SetCommonSprite(PictureOf(type, "icon_equipCategory")); });
	SlotFrame.If([](TavroImage &frame) { frame.Show(); });
}

void EquipSlot::InitDefaultSlot(EquipType type)
{
	Clear();
	SetDefaultIcon(_slotEquipType = type);
}
void EquipSlot::InitSilhouetteSlot(EquipType type)
{
	Clear();
	SetSilhouetteIcon(_slotEquipType = type);
}
void EquipSlot::InitSlotChoicePopupSlot(EquipType type)
{
	Clear();
	SetSlotChoicePopupIcon(_slotEquipType = type);
}

// ---- A piece

void EquipSlot::SetGrade(uint32_t grade)
{
	EquipGradeBg.If([=](TavroImage &frame) {
		if(grade)
			frame.SetSprite(TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(int(GradeTier(grade))));
		else
			frame.Hide();
	});
	Switch(EquipGradePlusTag, IsPlusTier(grade));
}

void EquipSlot::ShowLevel(const std::string &text)
{
	Switch(EnhanceBG, true);
	EnhanceText.If([&](FitToChildText &label) { label.SetText(text); });
}

void EquipSlot::ShowSoul(const EquipSpec &spec)
{
	size_t prism = SoulPrisms.size();
	if(spec.EquipSoulType() == EquipSoulType_InGameSoul)
		prism = 6;
	else if(spec.EquipSoulType() == EquipSoulType_Soul)
		if(const auto *soul = GameDataManager::GetData<EquipDragonSoulSpec>(Equip ? Equip->SoulUidMain() : spec.SoulUid());
		   soul && soul->SoulAttribute() != SAT_None)
			prism = size_t(soul->SoulAttribute()) - 1;
	for(size_t i = 0; i < SoulPrisms.size(); ++i)
		Switch(SoulPrisms[i], i == prism);
}

/// Yellow once the character can't raise it any further.
static std::string LevelText(uint32_t level, const EquipGradeSpec &grade)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(level >= grade.MaxLevel())
		return TavroString::Format("<color=#ffe243>{0} {1}</color>", level, TextDataManager::GetText("lang.common.level.max"));
	return TavroString::Format(character && int64_t(level) >= character->Level() ? "<color=#ffe243>{0}</color>" : "{0}", level);
}

void EquipSlot::Show(const EquipSpec &spec, uint32_t grade, uint32_t level)
{
	Clear();
	DataType = SlotDataType::Equip;
	SetDefaultIcon(_slotEquipType = spec.Type());
	EquipIcon.If([&](TavroImage &icon) { icon.SetIcon(spec.IconName()); });
	ShowSoul(spec);
	const auto *gradeSpec = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", grade));
	if(!gradeSpec)
		TavroLog::LogError("[EquipSlot] Fail to retrieve grade spec for grade {0}", grade);
	SetGrade(gradeSpec ? gradeSpec->EquipGrade() : 0);
	if(level)
		ShowLevel(gradeSpec ? LevelText(level, *gradeSpec) : std::to_string(level));
}

void EquipSlot::SetEquip(const Record<DBEquip> &equip, bool isSlot)
{
	Equip = equip;
	EquipId = equip ? equip->Dbid() : "";
	_uid = 0;
	const auto *spec = equip ? GameDataManager::GetData<EquipSpec>(equip->Uid()) : nullptr;
	if(!spec) {
		Clear();
		return TavroLog::LogError("[EquipSlot] Cannot find EquipSpec for {0}", equip ? std::to_string(equip->Uid()) : "");
	}
	Show(*spec, equip->Grade(), equip->Level());
	SlotFrame.If([=](TavroImage &frame) { frame.Show(isSlot); });
	NewTag.If([&](TavroImage &tag) { tag.Show(UserManager::Instance()->IsNew(*equip)); });
	Switch(SoulForgeDimmed, equip->InTransaction());
}

void EquipSlot::SetEquip(const Record<DBEquip> &equip, uint32_t level)
{
	SetEquip(equip, false);
	const auto *grade = equip ? GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip->Grade())) : nullptr;
	ShowLevel(grade ? LevelText(level, *grade) : std::to_string(level));
}

void EquipSlot::Invalidate(uint64_t uid, uint32_t level)
{
	// A slot may have shown somebody's own piece before.
	Equip = nullptr;
	EquipId.clear();
	_uid = uid;
	const auto *spec = GameDataManager::GetData<EquipSpec>(uid);
	if(!spec) {
		Clear();
		return TavroLog::LogError("[EquipScrollItem] Cannot find EquipSpec for {0}", uid);
	}
	_grade = spec->EquipGrade();
	_level = level;
	Show(*spec, _grade, level);
}

void EquipSlot::Invalidate(const std::string &equipId, bool isSlot, const OnEquip &callback)
{
	EquipId = equipId;
	Invalidate(UserManager::Instance()->GetEquip(equipId), isSlot, callback);
}

void EquipSlot::Invalidate(const Record<DBEquip> &equip, bool isSlot, const OnEquip &callback)
{
	if(equip)
		SetEquip(equip, isSlot);
	SlotFrame.If([=](TavroImage &frame) { frame.Show(isSlot); });
	if(callback)
		SetClickListener({this, [this, callback, id = equip ? equip->Dbid() : ""](BaseSlot &) { callback(_slotEquipType, id); }});
}

void EquipSlot::ShowQuestionMark()
{
	QuestionMark.If([](TavroImage &mark) { mark.Show(); });
}

void EquipSlot::ShowUpgradeStatus()
{
	using Status = UserManager::EquipStatus;
	const Status status = Equip ? UserManager::Instance()->CheckEquipStatus(*Equip) : Status::None;
	Switch(UpgradeIndicator, status == Status::Upgradable || status == Status::Both);
	Switch(BetterTag, status == Status::BetterEquip || status == Status::Both);
}

CommonItem EquipSlot::Shown() const
{
	if(Equip)
		return Equip;
	return _uid ? CommonItem(SlotDataType::Equip, _uid, 1) : CommonItem();
}

void EquipSlot::ShowTooltip()
{
	if(!Shown())
		return;
	UIManager::Instance()->OpenPopup<EquipInfoPopup>(Layer).If([this](EquipInfoPopup &popup) {
		Equip ? popup.Invalidate(Equip) : popup.Invalidate(_uid, _grade, std::max(_level, 1u));
	});
}

void EquipSlot::SetOwnCallback(Callback<BaseSlot &> listener)
{
	OnClickListeners.Remove(std::exchange(_callback, 0));
	if(listener)
		_callback = OnClickListeners.Add(std::move(listener));
}

void EquipSlot::SetUidCallback(Callback<uint64_t, int> callback)
{
	SetOwnCallback(callback ? Callback<BaseSlot &>(this, [this, callback](BaseSlot &) { callback(_uid, int(_grade)); })
	                        : nullptr);
}

void EquipSlot::SetCallback(Callback<const std::string &> callback)
{
	SetOwnCallback(callback ? Callback<BaseSlot &>(this, [this, callback](BaseSlot &) { callback(EquipId); }) : nullptr);
}

} // namespace Tavro
