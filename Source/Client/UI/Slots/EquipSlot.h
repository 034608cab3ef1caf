#pragma once

#include "Client/UI/Slots/BaseSlot.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

/// A piece of equipment: the player's own, one out of the data, or the place where one belongs.
class EquipSlot : public BaseSlot {
public:
	void Describe(Description &d) override;

	bool IsAvailable() const override { return _slotEquipType || BaseSlot::IsAvailable(); }
	/// Changes only what is shown: the piece and its place on the body stay until the next fill.
	void Clear() override;
	void HideLevel() override;
	CommonItem Shown() const override;
	void ShowTooltip() override;

	/// `isSlot`: it lies where the character wears it.
	void SetEquip(const Record<DBEquip> &equip, bool isSlot);
	/// As it would be at another level.
	void SetEquip(const Record<DBEquip> &equip, uint32_t level);
	/// One that nobody owns; without a level it shows none.
	void Invalidate(uint64_t uid, uint32_t level);
	/// By its key: without its soul, and level 0 is written too. An unknown key hides the slot.
	void Invalidate(const std::string &uidString, uint32_t level);
	using OnEquip = Callback<GameData::EquipType, const std::string &>;
	void Invalidate(const std::string &equipId, bool isSlot, const OnEquip &callback);
	/// A click tells the place and the piece's id.
	void Invalidate(const Record<DBEquip> &equip, bool isSlot, const OnEquip &callback);

	void InitDefaultSlot(GameData::EquipType type);
	void InitSilhouetteSlot(GameData::EquipType type);
	void InitSlotChoicePopupSlot(GameData::EquipType type);
	void SetDefaultIcon(GameData::EquipType type);
	void SetSilhouetteIcon(GameData::EquipType type);
	void SetSlotChoicePopupIcon(GameData::EquipType type);
	/// Without a grade there is no frame.
	void SetGrade(uint32_t grade);
	void ShowQuestionMark();
	/// Whether it is better than what the character wears, and whether it can be made better.
	void ShowUpgradeStatus();

	// A click tells what is shown; without a callback it no longer does.
	void SetUidCallback(Callback<uint64_t, int> callback);
	void SetCallback(Callback<const std::string &> callback);

	Ref<TavroImage> EquipGradeBg, EquipSlotTypeBg, NewTag, Silhouette, SlotFrame, EquipIcon, QuestionMark;
	/// The six elements, and one for the souls that are found in the adventure.
	std::vector<Ref<Object>> SoulPrisms;
	Ref<Object> BetterTag, EquipGradePlusTag, EnhanceBG, UpgradeIndicator, SoulForgeDimmed;
	Ref<FitToChildText> EnhanceText;

	Record<DBEquip> Equip;
	std::string EquipId;

private:
	/// Its icon and frame. Returns the record of the grade, if there is one.
	const GameData::EquipGradeSpec *ShowPiece(const GameData::EquipSpec &spec, uint32_t grade);
	/// Remembers a piece that nobody owns, and returns its record, if there is one.
	const GameData::EquipSpec *KeepUnowned(uint64_t uid, uint32_t level);
	void ShowLevel(const std::string &text);
	void ShowSoul(const GameData::EquipSpec &spec);
	void SetOwnCallback(Callback<BaseSlot &> listener);

	GameData::EquipType _slotEquipType{};
	/// Of a piece that nobody owns.
	uint64_t _uid = 0;
	uint32_t _grade = 0, _level = 0;
	ListenerToken _callback = 0;
};

} // namespace Tavro
