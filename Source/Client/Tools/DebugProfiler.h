#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/LogRecorder.h"

#include <optional>

namespace Tavro {

/// On a developer's phone: a line with the frame rate over the game, and behind three fingers or F1 what takes the
/// memory, the errors so far and what the device is. Anywhere else it removes itself.
class DebugProfiler : public Component {
public:
	enum class AssetKind { Texture, AnimationClip, Mesh, AudioClip, Shader };

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnStart() override;
	void OnFrame(float) override;

	bool UiInputDisabled() const;
	void SetUiInputDisabled(bool disabled);
	void ClearErrorLog();

	void UpdateAssetMemoryInfo(AssetKind kind);
	void UpdateErrorLog();
	void UpdateSystemInfo();
	/// The text of the open view.
	const std::string &Report() const { return _report; }
	/// "1.5MB"
	static std::string MemorySize(uint64_t bytes);

	static inline Ref<DebugProfiler> Instance;

private:
	/// In characters; a page ends with the first entry beyond it.
	static constexpr size_t PageLength = 8192;

	void SetReport(std::string text);
	void CountFrame();
	void Draw();
	void DrawButtons();

	std::optional<LogRecorder> _errors;
	/// Lies between the game and the overlay, and blocks all touches.
	Ref<Object> _blocker;
	std::string _frameRate, _report;
	/// The list of assets under a memory report.
	std::vector<std::string> _pages;
	double _frameCount = 0, _fpsTime = 0;
	int _contentColorType = 0, _fontSize = 28;
	bool _isProfile = false, _isFPSEnabled = true;
};

} // namespace Tavro
