#pragma once

#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Engine/UI/CellList.h"
#include "GameLogic/GameDataBridge.h"

namespace Tavro {

using CombatLogContext = CellContext;

/// One line of the log, coloured by what kind of thing happened.
class CombatLogCell : public Cell<CombatLogData, CombatLogContext> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const CombatLogData &itemData) override;
	void OnClick() { Shared->OnCellClicked(Index); }

	Ref<TavroText> IndexText, Message;
	Ref<TavroImage> Portrait, BgImage;
};

class CombatLogScrollView : public CellList<CombatLogData, CombatLogContext> {
public:
	void Describe(Description &d) override;
	void UpdateSelection(int index);
};

/// The running fight in words, line by line, for whoever wants to know how a result came about. The fight can be held
/// meanwhile.
class CombatLogViewerPopup : public TavroPopup, public IGameDataBridge {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override { Invalidate(); }

	void Init(std::shared_ptr<ICombatRecordProvider> provider);
	/// Lists everything anew when the record has grown.
	void Invalidate() override;
	void SelectCell();
	void ShowTooltip(int selectedIndex);
	void InvalidateButtons();
	void OnClickPauseButton();
	void OnClickResumeButton();
	void OnClickOk() { Close(); }
	std::string GetString(std::string_view key) const override;

	Ref<CombatLogScrollView> ScrollView;
	Ref<TavroButton> PauseButton, ResumeButton;

protected:
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const override;
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const override;

private:
	void GenerateCells();

	std::shared_ptr<ICombatRecordProvider> _combatRecordProvider;
	/// Keeps the nodes alive: the lines point into them, and the recorder drops them at the next stage.
	std::vector<std::shared_ptr<CombatLogNode>> _logs;
	int _selectIndex = 0;
};

} // namespace Tavro
