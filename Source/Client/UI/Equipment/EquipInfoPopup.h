#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class EquipDetailInfoSection;

/// One piece of equipment, only to be looked at.
class EquipInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// One of the player's own; it closes when there is none of this id.
	void Invalidate(const std::string &equipId);
	void InvalidateDialog(const std::string &equipId) { Invalidate(equipId); }
	void Invalidate(const Record<DBEquip> &equip);
	/// One out of the data, which knows its grade itself.
	void Invalidate(uint64_t uid, uint32_t grade, uint32_t level);
	void OnOk() { Close(); }

	Ref<EquipDetailInfoSection> EquipInfo;
};

} // namespace Tavro
