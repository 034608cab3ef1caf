#pragma once

#include "Client/SceneManagement/Scenes/CharacterCreateStage.h"
#include "Client/SceneManagement/Scenes/CharacterEntryRoot.h"
#include "Client/UI/Character/UidCharacterView.h"
#include "Client/UI/Popup/MessagePopupResult.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/TextInput.h"

namespace Tavro::Protocol {
class ResCharacterNew;
}

namespace Tavro {

/// Where a new hero is made: all classes on a stage, then one of them close by, with a name to give and a league to choose.
/// Once the hero exists he goes straight into the adventure.
class CharacterCreateSceneRoot : public CharacterEntryRoot {
public:
	enum class CreatePhase { Lobby, Character };

	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::CharacterCreate; }
	void InitScene() override;
	void Invalidate()
	{
		if(_phase == CreatePhase::Lobby)
			InvalidateLobbyPhase();
		else
			InvalidateCharacterPhase();
	}

	CreatePhase Phase() const { return _phase; }
	int CharacterSpecCount() const { return int(_characterSpecUids.size()); }
	/// The index of the chosen class in the data.
	int CharacterIndex() const;
	/// 0 when there is no such class.
	uint64_t CurrentCharacterUid() const { return UidAt(CharacterIndex()); }

	/// By its place on the stage.
	void OnClickCharacterModel(int lobbyIndex);
	void OnClickBackButton();
	void OnClickBackToCharacterSelectButton();
	void OnClickPrevCharacterButton() { Step(-1, AnimLeftTrigger); }
	void OnClickNextCharacterButton() { Step(1, AnimRightTrigger); }
	void OnClickCharacterCreateButton();
	void OnClickChangeLeague();
	/// Empty for the main server.
	void OnLeagueChanged(const std::string &leagueId);

	static constexpr ParameterName AnimRightTrigger = "right", AnimLeftTrigger = "left";
	Ref<UidCharacterView> CharacterView;
	Ref<Animator> CharacterViewAnimator;
	Ref<TextInput> NickNameInput;
	Ref<TavroView> CharacterChoiceView, CharacterCreateView;
	/// The names of the classes. They fade out after a few seconds.
	Ref<CanvasGroup> CharacterSlotRoot;
	std::vector<Ref<UidCharacterView>> CharacterSlots;
	Ref<Tavro::CharacterCreateStage> CharacterCreateStage;
	Ref<TavroButton> BackToCharacterSelectButton, CharacterCreateButton;
	Ref<TavroText> LeagueName;
	static inline Ref<CharacterCreateSceneRoot> Instance;

private:
	uint64_t UidAt(int index) const { return index >= 0 && index < CharacterSpecCount() ? _characterSpecUids[size_t(index)] : 0; }
	void InitCharacterSlots();
	void InvalidateLobbyPhase();
	void InvalidateCharacterPhase();
	void Step(int step, ParameterName trigger);
	void SelectDefaultLeague();

	void RequestCharacterNew(bool skipTutorial);
	void OnCharacterNew(const Protocol::ResCharacterNew &answer);
	void OnCharacterCreateComplete(const std::string &characterId);
	void EnableCreating(bool enable);
	void OnStartFailed() override { EnableCreating(true); }
	void OnRetry() override { OnCharacterCreateComplete(_characterId); }
	void OnGiveUp() override { OnClickBackButton(); }

	/// The uids of the playable classes.
	std::vector<uint64_t> _characterSpecUids;
	int _lobbyIndex = 0;
	CreatePhase _phase = CreatePhase::Lobby;
	std::string _characterId, _currentLeague;
	Errand _creation;
};

} // namespace Tavro
