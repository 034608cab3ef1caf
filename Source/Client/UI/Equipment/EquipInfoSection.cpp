#include "EquipInfoSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/CanvasGroup.h"

namespace Tavro {

DESCRIBE(EquipInfoSection, Component, SelectedEquipPanel, NothingSelected, NoEquipMessage, PlaceName, SelectedEquipItem, GridView,
         CombatPoint, EquipButton, EquippedButton, EnhanceButton, SynthesisButton, OnEquip, OnUnEquip, OnEnhanceButton,
         OnSynthesisButton)

void EquipInfoSection::OnEnable()
{
	UserManager::Instance()->OnEquipUpdate.Add({WhileEnabled(), [this](const auto &) {
		                                            if(!GuideManager::Instance().IsPlayingGuide())
			                                            OnEquipUpdate();
	                                            }});
	if(_dirty)
		Refresh();
}

void EquipInfoSection::Invalidate(std::string equipId, GameData::EquipType type, Callback<> callback)
{
	_dirty = false;
	_type = type;
	_callback = std::move(callback);
	_currentEquipId = _selectedEquipId = std::move(equipId);
	SetText(PlaceName, TextDataManager::GetEquipTypeText(type));
	if(const auto character = UserManager::Instance()->CurrentCharacter())
		SetText(CombatPoint, TavroString::NumberFormat(character->CombatPoint()));
	SetActive(NoEquipMessage,
	          !_wardrobe.ShowSpares(GridView, type, {this, [this](const std::string &id, bool) { EquipSelected(id); }}));
	ShowSelection();
}

/// Looks the worn piece up again: after a synthesis it may be another one.
void EquipInfoSection::Refresh()
{
	Invalidate(UserManager::Instance()->GetCurrentEquipIdForSlot(_type), _type, _callback);
}

/// Each stage's answer brings an update, also while the player is choosing: the selection stays, and so does the list.
void EquipInfoSection::OnEquipUpdate()
{
	const std::string chosen = _selectedEquipId == _currentEquipId ? "" : _selectedEquipId;
	const Vec2 place = GridView ? GridView->Pushed() : Vec2();
	Refresh();
	GridView.If([=](EquipGridView &grid) { grid.SetPushed(place); });
	if(UserManager::Instance()->GetEquip(chosen)) {
		_selectedEquipId = chosen;
		ShowSelection();
	}
}

void EquipInfoSection::ShowSelection()
{
	const Record<DBEquip> equip = UserManager::Instance()->GetEquip(_selectedEquipId);
	_wardrobe.Mark(_selectedEquipId);
	SetActive(SelectedEquipPanel, bool(equip));
	SetActive(NothingSelected, !equip);
	SetActive(EquipButton, equip && _selectedEquipId != _currentEquipId);
	SetActive(EquippedButton, equip && _selectedEquipId == _currentEquipId);
	SetActive(EnhanceButton, false);
	SetActive(SynthesisButton, false);
	if(!equip)
		return;
	Fill(SelectedEquipItem, equip, nullptr, true, false);
	UpdateEnhanceButton(*equip, EnhanceButton, SynthesisButton);
}

void EquipInfoSection::EquipSelected(const std::string &equipId)
{
	if(!Wardrobe::Pick(equipId))
		return;
	_selectedEquipId = equipId;
	ShowSelection();
}

void EquipInfoSection::OnEquip()
{
	SoundManager::Instance().PlaySound("Snd_UI_Item_Equip");
	_wardrobe.Equip(_type, _selectedEquipId, [this] { OnChanged(); });
}

void EquipInfoSection::OnUnEquip()
{
	SoundManager::Instance().PlaySound("Snd_UI_Item_Unequip");
	_wardrobe.Unequip(_type, [this] { OnChanged(); });
}

void EquipInfoSection::OnEnhanceButton()
{
	_dirty = true;
	const Callback<bool> onRefineryResult(this, [this](bool hasChanged) {
		if(hasChanged)
			OnChanged();
	});
	Wardrobe::Refine(_selectedEquipId, onRefineryResult);
}

void EquipInfoSection::OnChanged()
{
	Refresh();
	// "Take off" stands where "Wear" was.
	SelectedEquipPanel.If(CanvasGroup::AwaitSight);
	_callback();
}

} // namespace Tavro
