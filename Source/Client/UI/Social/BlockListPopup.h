#pragma once

#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Social/SelectingList.h"

namespace Tavro {

struct BlockListContext : CellContext {
	/// Called when a player was unblocked.
	Callback<> OnBlockListUpdate;
};

/// One blocked player.
class BlockListCell : public Cell<Record<DBBlock>, BlockListContext> {
public:
	void Describe(Description &d) override;

	void UpdateContent(const Record<DBBlock> &block) override;
	void OnClick() { Shared->OnCellClicked(Index); }
	void OnClickUnblockButton();

	Ref<PartyMemberPortrait> Portrait;
	Ref<TavroText> NickName;

private:
	Record<DBBlock> _dbBlock;
	Errand _unblock;
};

class BlockListScrollView : public SelectingList<Record<DBBlock>, BlockListContext> {
public:
	void Describe(Description &d) override;
};

/// The list of blocked players, whose messages the chat hides.
class BlockListPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;

	Ref<BlockListScrollView> ScrollView;
	Ref<TavroText> BlockListCountLabel;
	Ref<Object> WarningMessage;
};

} // namespace Tavro
