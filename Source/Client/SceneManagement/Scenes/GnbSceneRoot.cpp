#include "GnbSceneRoot.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Screens/Fill.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(GnbSceneRoot, AssistanceSceneRoot, TopInfoBar, GnbUI, GnbCanvas, TopCanvas, GnbVfxs, OnClickTerritoryButton,
         OnClickCharacterButton, OnClickWorldButton, OnClickCombatButton, OnClickDisabledTerritoryButton,
         OnClickDisabledCharacterButton, OnClickDisabledWorldButton, OnClickDisabledGuildButton, OnClickGuildButton,
         OnClickMailButton, OnClickOptionButton)

void GnbSceneRoot::InitScene()
{
	Instance = this;
	if(TopCanvas)
		_topInfoBarSortingOrder = TopCanvas->Order;
	Invalidate();
}

void GnbSceneRoot::Invalidate()
{
	TopInfoBar.If([](GlobalTopInfoBar &bar) { bar.Invalidate(); });
}

void GnbSceneRoot::Reset()
{
	_gnbPushCount = _topPushCount = 0;
	_slide.Cancel();
	GnbUI.If([](Object &bar) { bar.Offset = {}; });
	GnbCanvas.If([](Canvas &canvas) { canvas.SetEnabled(true); });
	ShowTop(true);
}

void GnbSceneRoot::Show(bool show)
{
	ShowTop(show);
	SetActive(GnbUI, show);
	ChatView::Instance.If([=](ChatView &chat) { chat.Show(show); });
}

void GnbSceneRoot::ShowGnbVfx(Tavro::SceneType sceneType)
{
	const std::array scenes = {Tavro::SceneType::Lobby, Tavro::SceneType::Character, Tavro::SceneType::Combat,
	                           Tavro::SceneType::World};
	for(size_t i = 0; i < GnbVfxs.size() && i < scenes.size(); ++i)
		SetActive(GnbVfxs[i], scenes[i] == sceneType);
}

void GnbSceneRoot::Slide(float offset, float seconds, Callback<> then)
{
	_slide.Cancel();
	GnbUI.If([&](Object &bar) {
		_slide = Tween::Offset(bar, {0, offset}, seconds).SetEase(Ease::OutQuad).OnComplete(std::move(then));
	});
}

void GnbSceneRoot::PushGNB()
{
	if(_gnbPushCount++ > 0 || !GnbUI)
		return;
	Slide(-GnbUI->Size().y, .01f, {this, [this] { GnbCanvas.If([](Canvas &canvas) { canvas.SetEnabled(false); }); }});
}

void GnbSceneRoot::PopGNB()
{
	if(_gnbPushCount == 0 || --_gnbPushCount > 0)
		return;
	GnbCanvas.If([](Canvas &canvas) { canvas.SetEnabled(true); });
	Slide(0, .2f);
}

void GnbSceneRoot::PushTop()
{
	if(_topPushCount++ == 0)
		ShowTop(false);
}

void GnbSceneRoot::PopTop()
{
	if(_topPushCount > 0 && --_topPushCount == 0)
		ShowTop(true);
}

void GnbSceneRoot::ShowTop(bool show)
{
	SetActive(TopInfoBar, show);
}

void GnbSceneRoot::PushPortrait()
{
	TopInfoBar.If([](GlobalTopInfoBar &bar) { bar.PushPortrait(); });
}

void GnbSceneRoot::PopPortrait()
{
	TopInfoBar.If([](GlobalTopInfoBar &bar) { bar.PopPortrait(); });
}

void GnbSceneRoot::SetGnbCurrency(GnbCurrencyType type)
{
	TopInfoBar.If([=](GlobalTopInfoBar &bar) { bar.SetCurrency(type); });
}

void GnbSceneRoot::ResetGnbCurrency(GnbCurrencyType type)
{
	TopInfoBar.If([=](GlobalTopInfoBar &bar) { bar.ResetCurrency(type); });
}

void GnbSceneRoot::ForwardTopInfoBar(const Ref<Canvas> &canvas)
{
	if(canvas)
		SetTopInfoBarSortingOrder(canvas->Order + 1);
}

void GnbSceneRoot::BackwardTopInfoBar()
{
	SetTopInfoBarSortingOrder(_topInfoBarSortingOrder);
}

void GnbSceneRoot::SetTopInfoBarSortingOrder(int sortingOrder)
{
	if(TopCanvas)
		TopCanvas->Order = sortingOrder;
}

void GnbSceneRoot::Go(Tavro::SceneType sceneType)
{
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	if(scenes.CurrentSceneType != sceneType)
		scenes.LoadScene(sceneType, sceneType == Tavro::SceneType::Combat ? Scene::Single : Scene::Additive);
}

void GnbSceneRoot::OnClickDisabledTerritoryButton()
{
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.lobby.desc.button.block");
}
void GnbSceneRoot::OnClickDisabledCharacterButton()
{
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.character.desc.button.block");
}
void GnbSceneRoot::OnClickDisabledWorldButton()
{
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.world.desc.button.block");
}
void GnbSceneRoot::OnClickDisabledGuildButton()
{
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.guild.desc.button.block");
}

void GnbSceneRoot::OnClickGuildButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickGuildButton");
}

void GnbSceneRoot::OnClickMailButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickMailButton");
}

void GnbSceneRoot::OnClickOptionButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickOptionButton");
}

} // namespace Tavro
