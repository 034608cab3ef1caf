/*
 * Lists the blocked players and lets each be unblocked after a confirmation. The popup builds its
 * rows from the user's BlockDict and hands the cells a callback through their shared context. When
 * the answer to an unblocking arrives, the cell calls it, and the popup builds list and count
 * anew.
 */
#include "BlockListPopup.h"

#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(BlockListCell, Component, Portrait, NickName, OnClick, OnClickUnblockButton)
DESCRIBE(BlockListScrollView, RecyclingList)
DESCRIBE(BlockListPopup, TavroPopup, ScrollView, BlockListCountLabel, WarningMessage)

void BlockListCell::UpdateContent(const Record<DBBlock> &block)
{
	if(!block)
		return;
	_dbBlock = block;
	SetActive(Portrait, true);
	Fill(Portrait, block->BlockCharacterUid(), 1);
	SetText(NickName, block->BlockCharacterNickname());
}

void BlockListCell::OnClickUnblockButton()
{
	if(!_dbBlock)
		return;
	// The id is copied now, because the cell may show another player by the time the question is
	// answered.
	const auto unblock = [this, id = _dbBlock->BlockCharacterId()] {
		if(const auto reply = _unblock.Begin<Protocol::ResFriendUnblock>([this](const auto &) { Shared->OnBlockListUpdate(); }))
			UserManager::Instance()->UnblockCharacter(id, *reply);
	};
	Confirm(Lang("lang.chat.blacklist"),
	        Lang("lang.chat.desc.blacklist.notice", Letters::Plain(_dbBlock->BlockCharacterNickname())), {this, unblock});
}

void BlockListPopup::Invalidate()
{
	RecordList<DBBlock> blocks;
	for(const auto &[id, block] : UserManager::Instance()->BlockDict)
		blocks.push_back(block);
	SetActive(WarningMessage, blocks.empty());
	SetText(BlockListCountLabel,
	        TavroString::Format("{0}/{1}", blocks.size(), GameDataManager::GetConfigNumber("config.blacklist.count.max", 0)));
	if(!ScrollView)
		return;
	// Set before the rows are updated, so that the cells find it in place.
	ScrollView->Shared.OnBlockListUpdate = {this, [this] { Invalidate(); }};
	ScrollView->UpdateContents(std::move(blocks));
}

} // namespace Tavro
