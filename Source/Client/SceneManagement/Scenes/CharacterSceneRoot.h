#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Equipment/EquipSelectSlot.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class CharacterBackground;
class CharacterStatSection;
class CharacterStatViewer;
class DbCharacterView;
class EquipInfoSection;

/// The character scene: the hero and its equipment, with access to stats, talents and skills. The fight keeps running behind it.
class CharacterSceneRoot : public AdditiveSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Character; }
	void EnterScene() override;
	void OnEnable() override;
	void OnDisable() override { Instance = nullptr; }

	/// Reactivates the interface, so that all of its parts refresh.
	void ReopenScene();
	/// Returns from the growth section to the equipment, and refreshes the stats.
	void UpdateStats();
	/// Returns the character's grade, or -1 without a character.
	int UpdateCharacterModel();
	void ApplyModelOffsetChange();
	bool BindUnit(const std::string &unitId);
	bool UnbindUnit() { return false; }

	void OnClickEquipSlot(GameData::EquipType type, const std::string &equipId);
	/// Closes the details of the selected slot.
	void OnExitButton();
	void OnChangeEquip();
	void OnClickCharacterStatsButton();
	void OnPassiveSkills();
	void OnActiveSkills();

	/// Callbacks for the cut-scene in which a hero gets a new appearance: when the screen is fully white, and at the end.
	void SetClassTransferringCallback(Callback<> callback, Callback<> completeCallback);
	void OnClassTransferringWhiteOut() { _classTransferringWhiteOutCallback(); }
	void OnClassTransferringComplete() { _classTransferringCompleteCallback(); }

	Ref<Object> SceneView, EquipManageSection, EquipLeft, EquipRight;
	Ref<CharacterBackground> ModelView;
	Ref<DbCharacterView> CharacterView;
	Ref<CharacterStatViewer> StatViewer;
	Ref<Tavro::EquipInfoSection> EquipInfoSection;
	Ref<CharacterStatSection> StatSection;
	Ref<EquipSelectSlot> Prefab;
	std::string UnitId;
	/// Only while it is shown.
	static inline Ref<CharacterSceneRoot> Instance;

private:
	void EnterCharacterScene();
	void ShowStats();
	void SetCharacterEquips();
	void OnEquipChanged();

	Outfit _outfit;
	Errand _settings;
	Callback<> _classTransferringWhiteOutCallback, _classTransferringCompleteCallback;
};

/// Sets how bright the heroes are drawn while its scene is shown.
class CharacterRenderingController : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { Brightness = CharacterBrightness; }
	void OnDisable() override { Brightness = 0; }

	float CharacterBrightness = 0;
	static inline float Brightness = 0;
};

} // namespace Tavro
