#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Surroundings.h"
#include "Engine/Objects/Object.h"
#include "Utils/EnumNames.h"

namespace Tavro {

class Animator;
class DecomposeAnvil;
class EnhanceAnvil;
class EquipCellData;
class EquipGridView;
class SynthesisAnvil;
class TaggedTabButton;
class TavroText;

NAMED_ENUM(RefineryType, None = 0, Enhance = 1, Synthesis = 2, Decompose = 3)

/// The refinery, with a tab for enhancing, synthesizing and decomposing equipment. The popup lists the pieces and applies the
/// rules for selecting them; the workbench of the tab shows the costs and sends the request.
///
///     PopUp<RefineryPopup, UILayer::LowerLayer>(RefineryType::Synthesis, equipId, callback);
class RefineryPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }

	/// Opens a tab, optionally with a piece selected. On closing, the callback receives whether anything has changed.
	void Invalidate(RefineryType type = RefineryType::Enhance, const std::string &equipId = "", Callback<bool> callback = {});

	void OnSort();
	void OnSortAll(bool set) { Filter(set, 0); }
	void OnSortWeapon(bool set) { Filter(set, 1); }
	void OnSortArmor(bool set) { Filter(set, 2); }
	void OnSortHelmet(bool set) { Filter(set, 3); }
	void OnSortCloak(bool set) { Filter(set, 4); }
	void OnSortGauntlets(bool set) { Filter(set, 5); }
	void OnSortBoots(bool set) { Filter(set, 6); }
	void OnAutoSelect();
	void OnInfoButton();
	void BlacksmithShortcut();
	void OnCloseButton();

	Ref<TaggedTabButton> EnhancementButton, SynthesisButton, DecomposeButton;
	Ref<Animator> AnvilAnimator;
	Ref<EnhanceAnvil> EnhanceAnvilController;
	Ref<SynthesisAnvil> SynthesisAnvilController;
	Ref<DecomposeAnvil> DecomposeAnvilController;
	Ref<EquipGridView> GridView;
	Ref<Object> NoEquipObject, AutoSelectButton, SortPopup;
	Ref<TavroText> NoEquipMessage, MaxEquipCount, SortCaption;

private:
	using Entry = std::shared_ptr<EquipCellData>;

	/// Shows a tab and rebuilds its list. Only the given piece is selected then.
	void Prepare(RefineryType tab, const std::string &equipId = "", bool skipEffect = false);
	void Filter(bool set, int equipType);
	void UpdateEquipCount();
	std::vector<Entry> MakeEntries();
	bool IsListed(const DBEquip &equip) const;

	void OnPick(const std::string &equipId, bool skipEffect);
	void Animate(const char *trigger);
	void EnhanceEquipSelected(const Entry &entry, bool skipEffect);
	void SynthesisEquipSelected(const Entry &entry);
	void SynthesisMaterialSelected(const Entry &entry);
	void SynthesisTutorialEquipSelected(const Entry &entry);
	void DropMaterial();
	/// Dims the pieces that can't be the material for the target; without a target, none.
	void EmphasizeAvailableEquips();
	void DecomposeEquipSelected(const Entry &entry);
	void OnAutoSelectResult(uint32_t grade, bool excludeEnhance);

	void OnEnhanceComplete(const Record<DBEquip> &result);
	void OnSynthesisComplete(const Record<DBEquip> &result);
	void OnDecomposeComplete();

	Surroundings _around;
	RefineryType _currentTab = RefineryType::None;
	/// The `EquipType` that the list is filtered by; 0 for all.
	int _sortOption = 0;
	/// The piece to improve, and the material of a synthesis.
	Entry _target1, _target2;
	Callback<bool> _callback;
	bool _invalidate = false;
};

} // namespace Tavro
