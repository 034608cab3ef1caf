#pragma once

#include "Engine/Objects/Object.h"

#include <messages.h>

namespace Tavro {

class BossAppearPopup;
class Canvas;
class CombatBgSceneRoot;
class ModelRenderTexture;
class TavroButton;
class TavroToggleGroup;
class UnitModelView;

/// A boss's model, of which there is one for each element, and where that boss lives.
class BossResourceInfo {
public:
	BossResourceInfo(std::string modelKey, GameData::AreaType areaType) : _modelKey(std::move(modelKey)), _areaType(areaType) {}

	/// Uses fire for an unknown element.
	std::string GetModelKey(int attributeType) const;
	std::string AppearCameraKey() const { return "appearcamera." + _modelKey; }
	GameData::AreaType AreaType() const { return _areaType; }

private:
	std::string _modelKey;
	GameData::AreaType _areaType;
};
using BossRendererResourceInfo = BossResourceInfo;

/// A scene with a button for each boss, and a choice of its element.
class TestBossCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	virtual void OnClickBossButton(int index) = 0;
	virtual void OnClickWorldBossButton(int index) = 0;
	virtual void OnAttributeChanged(int index) = 0;

	std::vector<Ref<TavroButton>> BossButtons, WorldBossButtons;
	/// The elements, from fire to shadow.
	Ref<TavroToggleGroup> AttributeToggle;

protected:
	/// Selects the first toggle, and reports later selections.
	void Listen(const Ref<TavroToggleGroup> &group, std::function<void(int)> onChanged);

	int _selectedBossIndex = 0;
};

/// Shows how a boss enters, on any battlefield.
class TestAppearanceCamera : public TestBossCamera {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnFrame(float) override;
	void OnDestroy() override;

	void OnClickBossButton(int index) override;
	void OnClickWorldBossButton(int index) override;
	void OnAttributeChanged(int index) override;
	void OnLangChanged();
	void OnBgChanged(int index);
	void LoadBossResource(const std::string &modelKey);
	std::string LangCode() const;

	void PlayAppearanceCamera();
	void InvalidatePopup();
	void StopAppearanceCamera();
	void SetBgBossAppearance(bool enable);

	Ref<Tavro::UnitModelView> UnitModelView;
	std::vector<Ref<CombatBgSceneRoot>> CombatBgs;
	Ref<TavroToggleGroup> LangToggle, BgToggle;
	Ref<Canvas> UiSceneCanvas;
	/// Set to start the entrance in the next frame.
	bool Play = false;

private:
	Ref<BossAppearPopup> _popup;
};

/// Shows a boss in the three popups that come before a fight.
class TestInstancePopupCamera : public TestBossCamera {
public:
	void Describe(Description &d) override;

	void OnClickBossButton(int index) override;
	void OnClickWorldBossButton(int index) override;
	/// Applies to the next boss that is chosen.
	void OnAttributeChanged(int index) override { _attrType = index + 1; }
	void LoadBossResource(const std::string &modelKey);

	void OpenInstancePopup();
	void OpenCombatSettingPopup();
	void OpenAdventurePopup();

	Ref<ModelRenderTexture> MonsterRenderer;
	Ref<Object> ResourceAnchor;

private:
	void Choose(const BossRendererResourceInfo *boss, int attributeType);

	/// Empty when it couldn't be loaded.
	std::string _modelKey;
	int _attrType = 1, _request = 0;
	GameData::AreaType _areaType{};
};

} // namespace Tavro
