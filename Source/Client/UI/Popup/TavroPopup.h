#pragma once

#include "Client/UI/Popup/ModalPopup.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

/// The base of the game's popups: a title, a close button, and the reaction to a touch outside. Subclasses have an `Invalidate`
/// of their own that fills them.
class TavroPopup : public Component, public ITavroView {
public:
	void Describe(Description &d) override;

	virtual void SetTitleText(const std::string &text);
	virtual void SetTitleLangKey(Key key);
	void SetSubTitleText(const std::string &text);
	void SetSubTitleLangKey(Key key);
	/// Sets the height of the popup's frame.
	virtual void SetHeight(int height);

	/// Overrides call this one first.
	void OnCreate() override;
	virtual void OnShow() {}
	virtual void OnHide(const TavroType::FunctionNoParam &callback);
	virtual void RegisterPopupButtonEvents();
	virtual void OnEscape() { Close(); }
	virtual void Open(UILayer layer);
	virtual void Close();
	/// Closes the popup after a delay, replacing an earlier delay.
	virtual void CloseAfter(float delay);
	void Show() override { Owner().SetActive(true); }
	void Hide() override { Owner().SetActive(false); }
	/// For popups that can be filled without arguments; the others throw.
	void Invalidate() override;
	virtual void OnClickPopupBg() {}
	virtual void OnClickClose();
	virtual void OnClickBackCover();

	/// Keeps the player from closing the popup; code still can.
	void SetBlockCloseButton(bool block);
	bool UseHandleClose() const;
	void SetUseHandleClose(bool use);
	/// Runs after the popup is destroyed, so its owner must outlive the popup or be kept.
	void SetCloseCallback(TavroType::FunctionNoParam callback) { _onCloseCallback = std::move(callback); }
	Ref<ModalPopup> Modal() const;

	Ref<TavroText> Title, SubTitle;
	Ref<TavroButton> CloseButton, BackCoverButton, PopupBodyButton;
	Ref<TavroImage> PopupBodyImage;
	UILayer Layer = UILayer::ModalLayer;

private:
	bool _blockCloseButton = false;
	TavroType::FunctionNoParam _onCloseCallback;
};

} // namespace Tavro
