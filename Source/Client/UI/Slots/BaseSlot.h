#pragma once

#include "Client/UI/Popup/UILayer.h"
#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Client/UI/Slots/CommonItem.h"
#include "Client/UI/Slots/SlotCover.h"
#include "Client/UI/Widgets/Layout/RectTransformExtensions.h"
#include "Engine/UI/Button.h"

namespace Tavro {

/// A square that shows one thing which a player can own. Screens use one slot for many things, one after the other: what
/// fills it begins by emptying it, while its listeners stay.
class BaseSlot : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	// The first button on the slot, or below it, clicks it; a template may bind that button to something else.
	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override;
	/// Tells the click listeners, covered or not.
	void Trigger() override { OnClickListeners(*this); }
	void OnClick();
	void OnPress() { Press(true); }
	void OnRelease() { Press(false); }

	/// In the order in which they were added. The second argument of a press is false when it ends.
	Event<BaseSlot &> OnClickListeners;
	Event<BaseSlot &, bool> OnPressListeners;
	using ListenerToken = unsigned;
	/// The token removes the listener again. An empty listener is ignored, and has the token 0.
	ListenerToken AddClickListener(Callback<BaseSlot &> listener);
	ListenerToken AddPressListener(Callback<BaseSlot &, bool> listener);
	void RemoveClickListener(ListenerToken token) { OnClickListeners.Remove(token); }
	void RemovePressListener(ListenerToken token) { OnPressListeners.Remove(token); }
	/// These replace all listeners of their kind; an empty one leaves none.
	void SetClickListener(Callback<BaseSlot &> listener);
	void SetPressListener(Callback<BaseSlot &, bool> listener);
	void ClearClickListener() { OnClickListeners.Clear(); }
	void ClearPressListener() { OnPressListeners.Clear(); }
	void ClearAllListeners();

	/// Whether there is anything to click.
	virtual bool IsAvailable() const { return SlotIndex >= 0 || !SlotId.empty(); }
	bool IsSelected() const { return _isSelected; }
	void SetSelected(bool selected);
	void ShowSelectionImage(bool visible);
	/// A covered slot refuses clicks, and shows the reason if it has one. The cover survives refills.
	bool IsCovered() const { return _isCovered; }
	void SetCovered(bool covered);
	void SetCoverToastPopupKey(const std::string &toastKey) { _coverToastPopupKey = toastKey; }
	void SetCoverText(const std::string &text, Color color);

	void SetIcon(const std::string &iconName);
	virtual void SetIconColor(Color color);
	void SetSprite(const SpriteAtlasInfo &sprite);
	virtual void HideLevel() {}
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	/// Shows nothing.
	virtual void Clear();
	/// Like `Clear`, and also removes the index and the click listeners.
	void Reset();

	/// What it shows now.
	virtual CommonItem Shown() const { return {}; }
	/// Explains that, on the slot's layer. Nothing happens for an empty one.
	virtual void ShowTooltip();

	Ref<SlotCover> Cover;
	Ref<TavroImage> SlotBg, Icon;
	Ref<Image> SelectionImage;
	SlotDataType DataType = SlotDataType::None;
	/// Its place in a list, and the name of its entry.
	int SlotIndex = 0;
	std::string SlotId;
	UILayer Layer = UILayer::ModalLayer;
	/// A click also explains it.
	bool EnableDefaultTooltip = false;

private:
	void Press(bool pressed);

	Ref<Button> _button;
	std::string _coverToastPopupKey;
	bool _isSelected = false, _isCovered = false, _interactable = true;
};

} // namespace Tavro
