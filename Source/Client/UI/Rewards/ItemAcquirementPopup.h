#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"

namespace Tavro {

/// Opens over everything when the player got something. Who opens it may change its words after filling it.
///   if(ItemAcquirementPage::HasReward(answer))
///       UIManager::Instance()->OpenPopup<ItemAcquirementPopup>().If([&](auto &popup) { popup.Invalidate(answer); });
class ItemAcquirementPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// `callback`: once, as soon as the player closes it.
	void Invalidate(const Gains &gains, TavroType::FunctionNoParam callback = {});
	void SetTitleText(const std::string &text) override;
	void SetGuideText(const std::string &text);
	void SetOneLineGuideText(const std::string &text);
	void SetHeight(int height) override;

	/// A second time does nothing.
	void Close() override;
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	Ref<ItemAcquirementPage> AcquirementPage;

private:
	void BaseClose() { TavroPopup::Close(); }

	TavroType::FunctionNoParam _callback;
	bool _isClosing = false;
};

} // namespace Tavro
