#pragma once

#include "Client/UI/Social/FriendScrollView.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The friends, and the day's presents to and from all of them.
class FriendListPage : public TavroView {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	void Invalidate() override;
	void GenerateCells();
	void OnClickBatchProcessButton();
	void OnClickDisabledBatchProcessButton();

	Ref<FriendScrollView> ScrollView;
	Ref<Object> NoFriendGuide;
	Ref<TavroText> PresentCountText;
	Ref<TavroButton> BatchProcessButton;

private:
	void WatchTime();

	/// When the next friend can be given a present again, in epoch milliseconds.
	int64_t _renewal = 0;
	Errand _present;
};

} // namespace Tavro
