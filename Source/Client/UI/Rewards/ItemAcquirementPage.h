#pragma once

#include "Client/UI/Grids/GenericItemGridView.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Slots/GenericItemSlotView.h"

namespace Tavro {

/// Celebrates what the player has just got: a single thing alone and large, a few in a row, many in a list.
class ItemAcquirementPage : public TavroView {
public:
	void Describe(Description &d) override;
	/// An animator forgets its state while the page is covered.
	void OnEnable() override { ShowTier(); }

	static bool HasReward(const Gains &gains) { return gains.HasReward(); }
	using TavroView::Invalidate;
	/// Takes any answer that brings something. False when there is nothing to show; the page is empty then.
	bool Invalidate(const Gains &gains);
	void Clear();
	/// Closes what a touched slot has opened.
	void HideTooltip();
	/// Hides with an animation.
	void Hide() override;
	static constexpr float HideTime = .7f;

	void SetTitleText(const std::string &text) { SetText(Title, text); }
	void SetGuideText(const std::string &text) { SetText(GuideLabel, text); }
	/// Below a single thing.
	void SetOneLineGuideText(const std::string &text) { SetText(OneLineGuideLabel, text); }
	void SetLayer(UILayer layer) { _layer = layer; }
	void SetHeight(int height);

	Ref<TavroText> Title, GuideLabel, OneLineGuideLabel;
	Ref<Object> BodyTransform;
	Ref<GenericItemGridView> GridView;
	Ref<GenericItemSlotView> OneLineView, TenItemView;
	Ref<GenericItemSlot> OnlyOneSlot;
	/// How many things there are ("State"), and the end ("Close").
	Ref<Animator> AcquirementAnimator;
	/// How good the single thing is ("Tier").
	Ref<Animator> OneSlotAnimator;

private:
	using Data = std::vector<std::shared_ptr<GenericItemData>>;

	static void SetText(const Ref<TavroText> &label, const std::string &text);
	void ShowSingle(const std::shared_ptr<GenericItemData> &datum);
	void ShowTier();
	void SelectCell(BaseSlot &slot);
	void BaseHide() { TavroView::Hide(); }

	Data _data;
	UILayer _layer = UILayer::ModalLayer;
};

} // namespace Tavro
