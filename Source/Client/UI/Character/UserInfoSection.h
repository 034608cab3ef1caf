#pragma once

#include "Client/UI/Equipment/EquipSelectSlot.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class CharacterBackground;
class CharacterStatViewer;
class EquipInfoSection;

/// A character's model, equipment and stats. The equipment can be changed only on the player's own character.
class UserInfoSection : public TavroView {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::UserCharacterInfo &userCharacterInfo);
	/// Shows the player's own character.
	void Invalidate() override;
	void UpdateStats();
	void OnClickEquipSlot(GameData::EquipType type, const std::string &equipId);
	void OnEquipChanged();
	void OnExitButton();
	bool BindUnit(const std::string &unitId);

	Ref<Tavro::CharacterBackground> CharacterBackground;
	Ref<CharacterStatViewer> StatViewer;
	Ref<Tavro::EquipInfoSection> EquipInfoSection;
	Ref<EquipSelectSlot> Prefab;
	Ref<Object> EquipLeft, EquipRight;
	std::string UnitId;

private:
	void SetCharacterEquips();
	void ShowModel(const DBCharacter &character);

	Outfit _outfit;
};

} // namespace Tavro
