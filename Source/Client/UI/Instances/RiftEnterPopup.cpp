/*
 * Lets the player pick a rift stone and opens a rift with it. Invalidate builds sorted cells from
 * the stones the player owns, and a press goes through OnSelect to Choose, which keeps the cells,
 * the open button and the icon in step. OnOpen sends the chosen stone, and both success and the
 * check after a failure end in OnOpenComplete.
 */
#include "RiftEnterPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/World/RiftDungeon.h"
#include "Rules/Possessions.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(RiftEnterPopup, Component, SelectIcon, GridView, OpenButton, NoItemMessage, OnOpen, OnOpenDisabled, OnInfo)

void RiftEnterPopup::OnDestroy()
{
	// The count delta sits on the stone, which isn't the popup's own, so it is reset before the
	// popup goes.
	for(const auto &cell : _riftCellList)
		cell->RiftStone->SetCountDelta(0);
}

void RiftEnterPopup::Invalidate(Callback<bool> callback)
{
	_callback = std::move(callback);
	// The selection points into the cell list, so it must be dropped before the list is cleared or
	// it would dangle.
	Choose(nullptr);
	_riftCellList.clear();
	const RiftStoneCellData::OnPick onPick{this, [this](const std::string &dbId, bool) { OnSelect(dbId); }};
	// Stones with a count of 0 get no cell.
	for(const auto &stone : UserManager::Instance()->RiftStones)
		if(stone->Count())
			_riftCellList.push_back(std::make_shared<RiftStoneCellData>(stone, onPick));
	std::ranges::stable_sort(_riftCellList,
	                         [](const auto &a, const auto &b) { return ComesBefore(*a->RiftStone, *b->RiftStone); });
	GridView.If([this](RiftStoneGridView &grid) { grid.UpdateContents(_riftCellList); });
	SetActive(NoItemMessage, _riftCellList.empty());
}

void RiftEnterPopup::OnSelect(const std::string &dbId)
{
	const auto pressed = std::ranges::find(_riftCellList, dbId, [](const auto &cell) { return cell->RiftStone->Dbid(); });
	// Pressing the selected stone again deselects it, as does an id that isn't in the list.
	Choose(pressed == _riftCellList.end() || pressed->get() == _selectedItem ? nullptr : pressed->get());
}

void RiftEnterPopup::Choose(const RiftStoneCellData *cell)
{
	_selectedItem = cell;
	// Goes through all cells, so at most one is selected, and none for null.
	for(const auto &other : _riftCellList)
		other->SetSelected(other.get() == cell);
	SetInteractable(OpenButton, cell);
	Fill(SelectIcon, cell ? cell->RiftStone->Uid() : uint64_t{0});
}

void RiftEnterPopup::OnOpen()
{
	if(!_selectedItem)
		return;
	auto request = OwnRequest<Protocol::ReqInstanceRiftOpen>();
	request.SetRiftStoneUid(_selectedItem->RiftStone->Uid());
	// Another member may have been quicker.
	const auto onFailure = [this] { CheckInstances({this, [this](const Protocol::ResInstanceCheck &) { OnOpenComplete(); }}); };
	// A failed request asks for the current instances first, and then the popup finishes as if it
	// had opened the rift itself.
	_opening.Send(
	    request, [this](const Protocol::ResInstanceRiftOpen &) { OnOpenComplete(); }, onFailure);
}

void RiftEnterPopup::OnOpenComplete()
{
	_callback(true);
	ClosePopupOf(*this);
}

void RiftEnterPopup::OnOpenDisabled()
{
	Toast("lang.toast.rift.stone.select");
}

void RiftEnterPopup::OnInfo()
{
	ShowHelp("lang.rift.desc.info");
}

} // namespace Tavro
