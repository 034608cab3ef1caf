#include "LoadingSceneRoot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Assets/Assets.h"
#include "Utils/TavroRandom.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(LoadingSceneRoot, AssistanceSceneRoot, LoadingBg, LoadingBar, LoadingPercentText, TipCaption, LoadingTipText)

void LoadingSceneRoot::InitScene()
{
	_rootCanvas = Owner().Below<Canvas>(true);
	TipCaption.If([](TavroText &caption) { caption.CheckFont(); });
	SetLoadingBg(UserManager::Instance()->LoadingBg());
	SetLoadingPercentUi(0);
	TavroSceneManager::Instance().SetAsyncOperationProgressViewer(*this);
	Hide();
}

void LoadingSceneRoot::Show()
{
	_loadPhase = LoadPhase::Loading;
	LoadingTextPrefix = TextDataManager::GetText("lang.common.loading");
	TipTextPrefix = TextDataManager::GetText("lang.common.tip");
	if(!_rootCanvas || _rootCanvas->IsEnabled())
		return;
	SetLoadingBg(UserManager::Instance()->LoadingBg());
	_rootCanvas->SetEnabled(true);
}

void LoadingSceneRoot::Hide()
{
	ClearParams();
	_loadPhase = LoadPhase::Sleeping;
	_rootCanvas.If([](Canvas &canvas) { canvas.SetEnabled(false); });
}

bool LoadingSceneRoot::IsLoading() const
{
	return (_rootCanvas && _rootCanvas->IsActiveAndEnabled()) || _loadPhase == LoadPhase::Loading;
}

bool LoadingSceneRoot::BindAsyncOperation(std::shared_ptr<AsyncOperation> operation, float amount)
{
	if(!operation) {
		TavroLog::LogError("An operationHandle is invalid.");
		return false;
	}
	_loadedAmount += std::exchange(_operationAmount, amount);
	_loadingOperation = std::move(operation);
	SetLoadingPercent();
	return true;
}

void LoadingSceneRoot::BindAddressableManager(float amount, bool hideOnComplete)
{
	_loadedAmount += std::exchange(_assetAmount, amount);
	_loadingAssetCount = std::max<size_t>(Assets::Get().LoadingCount(), 1);
	_lastRemainedRatio = 1;
	_hideOnComplete = hideOnComplete;
	SetLoadingPercent();
}

void LoadingSceneRoot::OverrideMessage(const std::string &message)
{
	_overrideMessage = true;
	LoadingPercentText.If([&](TavroText &text) { text.SetText(message); });
}

void LoadingSceneRoot::SetLoadingBg(const std::string &bgKey)
{
	LoadingBg.If([&](TavroImage &picture) {
		picture.SetSprite(TavroSpriteAtlasType::LoadingBg, bgKey.starts_with("loadingBG") ? bgKey : "loadingBG01", Color());
	});
}

void LoadingSceneRoot::SetRandomLoadingBg()
{
	SetLoadingBg("loadingBG0" + std::to_string(TavroRandom::Range(0, 10000) % 3 + 1));
}

void LoadingSceneRoot::OnFrame(float)
{
	switch(_loadPhase) {
	case LoadPhase::Loading:
		SetLoadingTipText();
		if((_loadingOperation && !_loadingOperation->IsDone()) || (_assetAmount > 0 && Assets::Get().LoadingCount()) ||
		   !_hideOnComplete)
			return SetLoadingPercent();
		// The full bar is seen for a frame.
		_loadPhase = LoadPhase::LoadComplete;
		SetLoadingPercentUi(1);
		break;
	case LoadPhase::LoadComplete: {
		const auto onLoadComplete = _onLoadComplete;
		Hide();
		onLoadComplete();
		break;
	}
	case LoadPhase::Sleeping:
		break;
	}
}

void LoadingSceneRoot::SetLoadingPercent()
{
	float sum = _loadedAmount;
	if(_loadingOperation)
		sum += _loadingOperation->Progress() * _operationAmount;
	if(_assetAmount > 0) {
		_lastRemainedRatio = std::min(_lastRemainedRatio, float(Assets::Get().LoadingCount()) / float(_loadingAssetCount));
		sum += (1 - _lastRemainedRatio) * _assetAmount;
	}
	SetLoadingPercentUi(std::clamp(sum * .01f, 0.f, 1.f));
}

void LoadingSceneRoot::SetLoadingPercentUi(float percent)
{
	LoadingBar.If([=](Slider &bar) { bar.SetValue(percent); });
	if(!_overrideMessage)
		LoadingPercentText.If(
		    [&](TavroText &text) { text.SetText(TavroString::Format("{0} {1:p0}", LoadingTextPrefix, percent)); });
}

void LoadingSceneRoot::SetLoadingTipText()
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(!_loadingTipKey.empty() && ElapsedMs(now, _loadingTipTimestamp) < TipTime)
		return;
	_loadingTipTimestamp = now;
	for(const std::string former = _loadingTipKey; _loadingTipKey == former;)
		_loadingTipKey = "lang.loading.desc.text" + std::to_string(TavroRandom::Range(1, TipCount + 1));
	SetLoadingTip(TipTextPrefix + " " + TextDataManager::GetText(_loadingTipKey));
}

void LoadingSceneRoot::SetLoadingTip(const std::string &tipText)
{
	LoadingTipText.If([&](FitToChildText &text) { text.SetText(tipText); });
}

void LoadingSceneRoot::ClearParams()
{
	_loadingOperation = nullptr;
	_operationAmount = _assetAmount = _loadedAmount = 0;
	_loadingAssetCount = 1;
	_lastRemainedRatio = 1;
	_onLoadComplete = {};
	_loadingTipKey.clear();
	_loadingTipTimestamp = 0;
	_hideOnComplete = true;
	_overrideMessage = false;
}

} // namespace Tavro
