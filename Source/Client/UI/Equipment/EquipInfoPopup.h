#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class EquipDetailInfoSection;

/// Shows one piece of equipment, without actions.
class EquipInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// Shows a piece that the player owns. Closes for an unknown id.
	void Invalidate(const std::string &equipId);
	void InvalidateDialog(const std::string &equipId) { Invalidate(equipId); }
	void Invalidate(const Record<DBEquip> &equip);
	/// Shows a piece of the equipment table. The grade is ignored: the record has its own.
	void Invalidate(uint64_t uid, uint32_t grade, uint32_t level);
	void OnOk() { Close(); }

	Ref<EquipDetailInfoSection> EquipInfo;
};

} // namespace Tavro
