#pragma once

#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"
#include "Engine/UI/EventSystem.h"

namespace Tavro {

class Image;
class RedDotWidget;
class TavroImage;
class TavroLockedShortCut;
class TavroText;

/// The sign that hangs over a building of the territory and leads into it. A finger that drags across it turns the map, as it
/// does anywhere else.
class TerritoryButton : public Component, public PointerListener, public DragListener, public IShortCutTrigger {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnLateFrame() override;

	void Show(bool show);
	/// By the tag of a facility's short-cut.
	void SetEmblem(const std::string &tag);
	/// Opens the facility, or says why it is locked.
	void OnButton();

	bool IsInteractable() const override { return Interactable; }
	void SetInteractable(bool interactable) override { Interactable = interactable; }
	void Trigger() override { OnButton(); }

	void OnPointerDown(const PointerEvent &) override { Swell(true); }
	void OnPointerUp(const PointerEvent &) override { Swell(false); }
	void OnPointerClick(const PointerEvent &) override;
	void OnBeginDrag(const PointerEvent &event) override;
	void OnDrag(const PointerEvent &event) override;
	void OnEndDrag(const PointerEvent &event) override;

	/// Its name and its lock.
	Ref<TavroLockedShortCut> ShortCut;
	Ref<RedDotWidget> RedDot;
	Ref<TavroText> Caption;
	Ref<Image> NodeButton;
	Ref<TavroImage> Emblem;
	Ref<Object> ButtonSection, LayerSection;
	/// The point of the map that it follows.
	Ref<Object> Anchor;
	BoundEvent<> Click;
	bool Interactable = true;

private:
	void Swell(bool isPressed);
};

/// All signs of the territory.
class TerritoryBuildingList : public Component {
public:
	void Describe(Description &d) override;

	void Show() { ShowAll(true); }
	void Hide() { ShowAll(false); }

	std::vector<Ref<TerritoryButton>> Buildings;

private:
	void ShowAll(bool show);
};

} // namespace Tavro
