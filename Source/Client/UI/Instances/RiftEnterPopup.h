#pragma once

#include "Client/UI/Grids/RiftStoneGridView.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class RiftMonsterIcon;
class TavroButton;

/// The player's rift stones, of which one opens a rift.
class RiftEnterPopup : public Component {
public:
	void Describe(Description &d) override;
	/// Marks the new stones as seen.
	void OnDestroy() override;

	/// The callback hears when the rifts have changed.
	void Invalidate(Callback<bool> callback);
	/// A second press takes the choice back.
	void OnSelect(const std::string &dbId);
	void OnOpen();
	void OnOpenDisabled();
	void OnInfo();

	Ref<RiftMonsterIcon> SelectIcon;
	Ref<RiftStoneGridView> GridView;
	Ref<TavroButton> OpenButton;
	Ref<Object> NoItemMessage;

private:
	void Choose(const RiftStoneCellData *cell);
	void OnOpenComplete();

	std::vector<std::shared_ptr<RiftStoneCellData>> _riftCellList;
	const RiftStoneCellData *_selectedItem = nullptr;
	Callback<bool> _callback;
	Errand _opening;
};

} // namespace Tavro
