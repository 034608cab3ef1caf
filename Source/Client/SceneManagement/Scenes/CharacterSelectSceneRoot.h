#pragma once

#include "Client/SceneManagement/Scenes/CharacterEntryRoot.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/DbCharacterView.h"
#include "Client/UI/Party/PartyAdventureProgress.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "HttpConnection/ServerSetting.h"

namespace Tavro {

/// Shows the account's characters: one of them large on the stage, all of them as cards. From here the player starts the game,
/// creates a character or deletes one.
class CharacterSelectSceneRoot : public CharacterEntryRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::CharacterSelect; }
	void InitScene() override;

	void Invalidate();
	void SelectCharacter(const std::string &dbId);
	const std::string &CurrentCharacterId() const { return _currentCharacterId; }
	Ref<DbCharacterView> GetCharacterView(int index) const;
	void ApplyModelOffsetChange();

	void OnClickStartButton();
	void OnClickNewCharacterButton();
	void OnClickCharacterDeleteButton();
	/// For developers.
	void OnLocalMode(bool isOn);
	/// Restarts the client.
	void HiddenBackKey();

	Ref<DbCharacterView> CurrentCharacterView;
	Ref<Tavro::CharacterBackground> CharacterBackground;
	Ref<Tavro::PartyAdventureProgress> PartyAdventureProgress;
	/// A card and a toggle for each place.
	std::vector<Ref<DbCharacterView>> CharacterViews;
	Ref<TavroToggleGroup> CharacterToggleGroup;
	Ref<TavroButton> CharacterCreateButton, CharacterStartButton;
	/// A developers' switch, off and hidden.
	Ref<Toggle> UseLocalGameData;
	static inline Ref<CharacterSelectSceneRoot> Instance;

private:
	/// The one that was played last comes first, then the strongest.
	void InitCharacterViews();
	void OnCharacterDelete();
	void OnCharacterSelect(const Protocol::ResCharacterSelect &answer) override;
	void OnStartFailed() override;
	void OnRetry() override { OnClickStartButton(); }

	std::string _currentCharacterId;
	std::optional<ServerSetting> _serverSetting;
	Errand _delete;
};

} // namespace Tavro
