#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/Canvas.h"

namespace Tavro {

/// The global navigation bar (GNB) below and the currency bar above, which frame the fight and the lobby. Popups and special
/// fights hide them with nested push and pop calls.
class GnbSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Gnb; }
	bool DontDestroyOnLoad() const override { return true; }
	void InitScene() override;

	/// Refreshes the currencies.
	void Invalidate();
	/// Shows both bars again, dropping all pushes.
	void Reset();
	void Exit() { _slide.Cancel(); }
	/// Does not change the number of pushes.
	void Show(bool show);
	/// Marks the button of the scene that the player is in.
	void ShowGnbVfx(Tavro::SceneType sceneType);
	void PushGNB();
	void PopGNB();
	void PushTop();
	void PopTop();
	void PushPortrait();
	void PopPortrait();
	void SetGnbCurrency(GnbCurrencyType type);
	void ResetGnbCurrency(GnbCurrencyType type);
	/// Raises the top bar above a popup's canvas, and puts it back.
	void ForwardTopInfoBar(const Ref<Canvas> &canvas);
	void BackwardTopInfoBar();
	void SetTopInfoBarSortingOrder(int sortingOrder);

	// The buttons of the lower bar, and those of scenes that the player may not enter yet.
	void OnClickTerritoryButton() { Go(Tavro::SceneType::Lobby); }
	void OnClickCharacterButton() { Go(Tavro::SceneType::Character); }
	void OnClickWorldButton() { Go(Tavro::SceneType::World); }
	void OnClickCombatButton() { Go(Tavro::SceneType::Combat); }
	void OnClickDisabledTerritoryButton();
	void OnClickDisabledCharacterButton();
	void OnClickDisabledWorldButton();
	void OnClickDisabledGuildButton();
	// These lead nowhere yet: they only log the press.
	void OnClickGuildButton();
	void OnClickMailButton();
	void OnClickOptionButton();

	Ref<GlobalTopInfoBar> TopInfoBar;
	Ref<Object> GnbUI;
	Ref<Canvas> GnbCanvas, TopCanvas;
	/// For the territory, the character, the fight and the world map.
	std::vector<Ref<Object>> GnbVfxs;
	static inline Ref<GnbSceneRoot> Instance;

private:
	void ShowTop(bool show);
	static void Go(Tavro::SceneType sceneType);
	void Slide(float offset, float seconds, Callback<> then = {});

	int _gnbPushCount = 0, _topPushCount = 0;
	Tween _slide;
	/// The order that the scene file gives it.
	int _topInfoBarSortingOrder = 1;
};

} // namespace Tavro
