#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class BindingStoneData;
class BindingStoneSlot;
class CurrencyButton;
class FitToChildText;
class GradeTag;
class TavroText;

/// Describes a binding stone at one level.
class BindingStoneDetailSection : public Component {
public:
	void Describe(Tavro::Description &d) override;

	/// Hides itself for null, and for a stone without a record in the tables.
	void Invalidate(const Record<DBBindingStone> &record);
	/// Shows the stone at its next level.
	void InvalidateNext(const Record<DBBindingStone> &record);
	static int64_t GetStatValue(const GameData::BindingStoneInfoSpec &spec, int32_t level);
	/// Empty for a stone without a skill.
	static std::string GetPassiveDesc(const GameData::BindingStoneInfoSpec &spec, int32_t level);

	Ref<BindingStoneSlot> Icon;
	Ref<TavroText> Name, ItemType, MainStatCaption, MainStat;
	Ref<GradeTag> Grade;
	Ref<FitToChildText> Description;
};

/// Compares a stone with its next level, and upgrades it.
class BindingStoneDetailPopup : public Component {
public:
	void Describe(Description &d) override;

	/// The callback runs after an upgrade. Null closes the popup.
	void Invalidate(const std::shared_ptr<BindingStoneData> &data, Callback<const std::shared_ptr<BindingStoneData> &> callback);
	void OnEnhanceButton(bool yes);

	Ref<BindingStoneDetailSection> From, To;
	Ref<Object> ButtonSection;
	Ref<CurrencyButton> EnhanceButton;

private:
	std::shared_ptr<BindingStoneData> _data;
	Callback<const std::shared_ptr<BindingStoneData> &> _callback;
	Errand _raise;
};

} // namespace Tavro
