/*
 * Draws one piece of equipment, or the empty place for one, in layers that are switched on and
 * off. A piece comes either from a player's record, which SetEquip keeps in Equip, or from the
 * data, which KeepUnowned keeps in _uid, _grade and _level; Shown and ShowTooltip choose by
 * whether Equip is set. Both ways go through ShowPiece, which clears the slot before it draws icon
 * and frame, so soul, level and tags must be added after it.
 */
#include "EquipSlot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Equipment/EquipInfoPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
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
		SetActive(part, false);
	for(const Ref<Object> &prism : SoulPrisms)
		SetActive(prism, false);
	for(const Ref<TavroImage> &image : {EquipGradeBg, NewTag, EquipIcon, SlotFrame, Silhouette, QuestionMark})
		image.If([](TavroImage &image) { image.Hide(); });
}

void EquipSlot::HideLevel()
{
	SetActive(EnhanceBG, false);
}

// ---- The place on the body

/// The pictures of helmets and cloaks are numbered the other way round.
static std::string PictureOf(EquipType type, std::string_view family)
{
	// Indexed by type: type 3 with slot_equipEmpty gives slot_equipEmpty04, and type 4 gives
	// slot_equipEmpty03. Types past 6 give an empty name, like ET_None.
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
	// Must come before the picture step, which shows the SlotFrame that Clear hides.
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
	SetActive(EquipGradePlusTag, IsPlusTier(grade));
}

void EquipSlot::ShowLevel(const std::string &text)
{
	SetActive(EnhanceBG, true);
	EnhanceText.If([&](FitToChildText &label) { label.SetText(text); });
}

// Equip must be up to date before this runs: an owned piece is judged by its own soul, any other
// by the soul in its spec. Soul attribute 3 lights the prism at index 2, and the in-game kind
// lights index 6.
void EquipSlot::ShowSoul(const EquipSpec &spec)
{
	// An index past the end means that no prism lights up.
	size_t prism = SoulPrisms.size();
	if(spec.EquipSoulType() == EquipSoulType_InGameSoul)
		prism = 6;
	else if(spec.EquipSoulType() == EquipSoulType_Soul)
		if(const auto *soul = GameDataManager::GetData<EquipDragonSoulSpec>(Equip ? Equip->SoulUidMain() : spec.SoulUid());
		   soul && soul->SoulAttribute() != SAT_None)
			prism = size_t(soul->SoulAttribute()) - 1;
	for(size_t i = 0; i < SoulPrisms.size(); ++i)
		SetActive(SoulPrisms[i], i == prism);
}

static const EquipGradeSpec *FindGradeSpec(uint32_t grade)
{
	return GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", grade));
}

/// Yellow at the grade's cap.
static std::string LevelText(uint32_t level, const EquipGradeSpec *grade)
{
	// At a cap of 50, level 50 becomes a yellow 50 followed by the max text, and 49 stays a bare
	// number. Without a grade record there is no cap to test.
	if(grade && level >= grade->MaxLevel())
		return TavroString::Format("<color=#ffe243>{0} {1}</color>", level, Lang("lang.common.level.max"));
	return std::to_string(level);
}

/// Also yellow at the character's level, beyond which nothing can be raised.
static std::string PreviewLevelText(uint32_t level, const EquipGradeSpec *grade)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	// With a character of level 30 and a cap of 50, 29 stays plain and 30 turns yellow; 50 fails
	// the cap test here and gets its max text from LevelText.
	if(grade && level < grade->MaxLevel() && character && int64_t(level) >= character->Level())
		return TavroString::Format("<color=#ffe243>{0}</color>", level);
	return LevelText(level, grade);
}

const EquipGradeSpec *EquipSlot::ShowPiece(const EquipSpec &spec, uint32_t grade)
{
	InitDefaultSlot(spec.Type());
	// Set after InitDefaultSlot, whose Clear puts DataType back to None.
	DataType = SlotDataType::Equip;
	Tavro::SetIcon(EquipIcon, spec.IconName());
	const EquipGradeSpec *gradeSpec = FindGradeSpec(grade);
	SetGrade(gradeSpec ? gradeSpec->EquipGrade() : 0);
	return gradeSpec;
}

void EquipSlot::SetEquip(const Record<DBEquip> &equip, bool isSlot)
{
	Equip = equip;
	EquipId = equip ? equip->Dbid() : "";
	// Zero keeps Shown from falling back to the unowned piece of an earlier fill when the record
	// is null.
	_uid = 0;
	const auto *spec = equip ? GameDataManager::GetData<EquipSpec>(equip->Uid()) : nullptr;
	if(!spec) {
		Clear();
		return TavroLog::LogError("[EquipSlot] Cannot find EquipSpec for {0}", equip ? std::to_string(equip->Uid()) : "");
	}
	const EquipGradeSpec *grade = ShowPiece(*spec, equip->Grade());
	if(grade)
		ShowSoul(*spec);
	else
		TavroLog::LogError("[EquipSlot] Fail to retrieve grade spec for grade {0}", equip->Grade());
	// Reached without a grade record too: the level is then a plain number, with no frame or soul.
	ShowLevel(LevelText(equip->Level(), grade));
	SlotFrame.If([=](TavroImage &frame) { frame.Show(isSlot); });
	NewTag.If([&](TavroImage &tag) { tag.Show(UserManager::Instance()->IsNew(*equip)); });
	SetActive(SoulForgeDimmed, equip->InTransaction());
}

void EquipSlot::SetEquip(const Record<DBEquip> &equip, uint32_t level)
{
	// The literal false selects the bool overload. It writes the piece's real level, which the
	// next line replaces.
	SetEquip(equip, false);
	ShowLevel(PreviewLevelText(level, equip ? FindGradeSpec(equip->Grade()) : nullptr));
}

const EquipSpec *EquipSlot::KeepUnowned(uint64_t uid, uint32_t level)
{
	// A slot may have shown somebody's own piece before.
	Equip = nullptr;
	EquipId.clear();
	const auto *spec = GameDataManager::GetData<EquipSpec>(uid);
	_uid = uid;
	_grade = spec ? spec->EquipGrade() : EGT_None;
	_level = level;
	return spec;
}

void EquipSlot::Invalidate(uint64_t uid, uint32_t level)
{
	const EquipSpec *spec = KeepUnowned(uid, level);
	if(!spec) {
		Clear();
		return TavroLog::LogError("[EquipScrollItem] Cannot find EquipSpec for {0}", uid);
	}
	const EquipGradeSpec *grade = ShowPiece(*spec, _grade);
	if(!grade)
		return TavroLog::LogError("Fail to retrieve grade spec for grade {0}", _grade);
	ShowSoul(*spec);
	ShowLevel(level ? PreviewLevelText(level, grade) : "");
}

void EquipSlot::Invalidate(const std::string &uidString, uint32_t level)
{
	const EquipSpec *spec = KeepUnowned(UidOf(uidString), level);
	if(!spec) {
		// This switches off the owner, and no fill switches it on again, so reusing the slot takes
		// a call of Show.
		Hide();
		return TavroLog::LogError("[EquipScrollItem] Cannot find EquipSpec for {0}", uidString);
	}
	const EquipGradeSpec *grade = ShowPiece(*spec, _grade);
	if(!grade)
		TavroLog::LogError("Fail to retrieve grade spec for grade {0}", _grade);
	ShowLevel(PreviewLevelText(level, grade));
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
	// Repeated here because SetEquip is skipped for a null record and returns early for an unknown
	// piece.
	SlotFrame.If([=](TavroImage &frame) { frame.Show(isSlot); });
	// This replaces all click listeners, those of SetCallback and SetUidCallback included. The id
	// is fixed now, while the place is read at the click.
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
	SetActive(UpgradeIndicator, status == Status::Upgradable || status == Status::Both);
	SetActive(BetterTag, status == Status::BetterEquip || status == Status::Both);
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
	// The popup gets at least level 1, so an unowned piece filled with level 0 is explained as
	// level 1.
	UIManager::Instance()->OpenPopup<EquipInfoPopup>(Layer).If([this](EquipInfoPopup &popup) {
		if(Equip)
			popup.Invalidate(Equip);
		else
			popup.Invalidate(_uid, _grade, std::max(_level, 1u));
	});
}

void EquipSlot::SetOwnCallback(Callback<BaseSlot &> listener)
{
	// Only the callback set through here is replaced, unlike SetClickListener, which drops all. An
	// empty one leaves the token 0.
	RemoveClickListener(_callback);
	_callback = AddClickListener(std::move(listener));
}

void EquipSlot::SetUidCallback(Callback<uint64_t, int> callback)
{
	// _uid and _grade are read at the click, so the callback follows later fills by uid without
	// being set again.
	SetOwnCallback(callback ? Callback<BaseSlot &>(this, [this, callback](BaseSlot &) { callback(_uid, int(_grade)); })
	                        : nullptr);
}

void EquipSlot::SetCallback(Callback<const std::string &> callback)
{
	SetOwnCallback(callback ? Callback<BaseSlot &>(this, [this, callback](BaseSlot &) { callback(EquipId); }) : nullptr);
}

} // namespace Tavro
