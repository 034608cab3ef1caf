#pragma once

#include "Client/SceneManagement/IAsyncOperationProgressViewer.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

/// Covers the screen while scenes and their assets load, with a picture of the place that the player goes to and a new
/// tip every two seconds. It is there for the whole life of the program.
class LoadingSceneRoot : public AssistanceSceneRoot, public IAsyncOperationProgressViewer {
public:
	enum class LoadPhase { Loading, LoadComplete, Sleeping };

	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Loading; }
	bool DontDestroyOnLoad() const override { return true; }
	void InitScene() override;
	void OnFrame(float) override;

	bool BindAsyncOperation(std::shared_ptr<AsyncOperation> operation, float amount) override;
	void BindAddressableManager(float amount, bool hideOnComplete) override;
	void Show() override;
	void Hide() override;
	bool IsLoading() const override;
	void SetLoadCompleteCallback(TavroType::FunctionNoParam onLoadComplete) override
	{
		_onLoadComplete = std::move(onLoadComplete);
	}
	void OverrideMessage(const std::string &message) override;

	/// An unknown key shows the first picture.
	void SetLoadingBg(const std::string &bgKey);
	void SetRandomLoadingBg();
	void SetLoadingTip(const std::string &tipText);
	/// The weights of what is bound now, in percent.
	float TotalAmount() const { return _operationAmount + _assetAmount; }

	Ref<TavroImage> LoadingBg;
	Ref<Slider> LoadingBar;
	Ref<TavroText> LoadingPercentText, TipCaption;
	Ref<FitToChildText> LoadingTipText;
	/// Stand before the percentage and before the tip. `Show` sets both.
	std::string LoadingTextPrefix, TipTextPrefix;

private:
	static constexpr uint64_t TipTime = 2000;
	static constexpr int TipCount = 23;

	/// Shows the progress of everything that was bound since the last `ClearParams`.
	void SetLoadingPercent();
	void SetLoadingPercentUi(float percent);
	void SetLoadingTipText();
	void ClearParams();

	Ref<Canvas> _rootCanvas;
	std::shared_ptr<AsyncOperation> _loadingOperation;
	LoadPhase _loadPhase = LoadPhase::Sleeping;
	/// How many assets were loading when they were bound, and the share of them that is left: new ones don't put the bar
	/// back.
	size_t _loadingAssetCount = 1;
	float _lastRemainedRatio = 1;
	bool _hideOnComplete = true, _overrideMessage = false;
	/// In percent.
	float _operationAmount = 0, _assetAmount = 0, _loadedAmount = 0;
	std::string _loadingTipKey;
	uint64_t _loadingTipTimestamp = 0;
	TavroType::FunctionNoParam _onLoadComplete;
};

} // namespace Tavro
