#include "CombatLogViewerPopup.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(CombatLogCell, Component, IndexText, Message, Portrait, BgImage, OnClick)
DESCRIBE(CombatLogScrollView, RecyclingList)
DESCRIBE(CombatLogViewerPopup, TavroPopup, ScrollView, PauseButton, ResumeButton, OnClickPauseButton, OnClickResumeButton,
         OnClickOk)

static Color ColorOf(CombatLogType type)
{
	switch(type) {
	case CombatLogType::Attack:
		return {100, 150, 50};
	case CombatLogType::SkillActive:
		return {0, 0, 255};
	case CombatLogType::SkillPassive:
		return {0, 255, 0};
	case CombatLogType::ActiveSkillComp:
		return {128, 128, 128};
	case CombatLogType::ContinuousSkillComp:
		return {255, 235, 4};
	default:
		return {255, 255, 255, 77};
	}
}

void CombatLogCell::UpdateContent(const CombatLogData &line)
{
	SetText(Message, line.CurTick
	                     ? TavroString::Format("[{0}] {1}", TavroTime::ToDateTime(line.CurTick).ToString("mm:ss"), line.Message)
	                     : line.Message);
	SetColor(BgImage, Index == Shared->SelectedIndex ? Color{0, 255, 255, 100} : ColorOf(line.LogType));
	SetText(IndexText, std::to_string(line.Index + 1));
	// The cell has shown another line before: one without an actor shows nobody.
	Portrait.If([&](TavroImage &image) { image.SetPortrait(UnitReference::GetUnitPortrait(line.ActorId)); });
}

void CombatLogScrollView::UpdateSelection(int index)
{
	if(std::exchange(Shared.SelectedIndex, index) != index)
		Refresh();
}

void CombatLogViewerPopup::Init(std::shared_ptr<ICombatRecordProvider> provider)
{
	_combatRecordProvider = std::move(provider);
	SetTitleLangKey("lang.adventure.combat.log");
	if(ScrollView)
		ScrollView->Shared.OnCellClicked = {this, [this](int index) {
			                                    _selectIndex = index;
			                                    SelectCell();
			                                    ShowTooltip(index);
		                                    }};
	InvalidateButtons();
	Invalidate();
}

void CombatLogViewerPopup::Invalidate()
{
	if(!_combatRecordProvider || !ScrollView || _combatRecordProvider->CombatLogNodes().size() == _logs.size())
		return;
	_logs = _combatRecordProvider->CombatLogNodes();
	GenerateCells();
	ScrollView->UpdateSelection(int(_logs.size()) - 1);
	if(const int lines = std::min(int(_logs.size()), ScrollView->DataCount()))
		ScrollView->JumpTo(lines - 1);
	InvalidateButtons();
}

void CombatLogViewerPopup::GenerateCells()
{
	std::vector<CombatLogData> lines;
	int32_t index = 0;
	for(const auto &node : _logs) {
		try {
			node->GetLog(*this, index, lines);
		}
		catch(const std::runtime_error &) {
			// A result cast by a structure has no caster in the snapshot. It ends this step's rows, not the list.
		}
	}
	ScrollView->UpdateContents(std::move(lines));
}

void CombatLogViewerPopup::SelectCell()
{
	if(!ScrollView || _selectIndex >= ScrollView->DataCount())
		return;
	ScrollView->UpdateSelection(_selectIndex);
	ScrollView->ScrollTo(_selectIndex, .3f);
}

void CombatLogViewerPopup::ShowTooltip(int selectedIndex)
{
	const CombatLogData line = ScrollView ? ScrollView->GetData(selectedIndex) : CombatLogData();
	if(!line.Node)
		return;
	// Only a fight on this device knows its figures.
	const std::string details = line.Node->GetDetailLog();
	PopUp<TextTooltip>(details.empty() ? line.Message : details);
}

void CombatLogViewerPopup::InvalidateButtons()
{
	SetInteractable(PauseButton, !DungeonManager::Instance().IsPaused());
	SetInteractable(ResumeButton, DungeonManager::Instance().IsPaused());
}

void CombatLogViewerPopup::OnClickPauseButton()
{
	DungeonManager::Instance().Pause();
	InvalidateButtons();
}

void CombatLogViewerPopup::OnClickResumeButton()
{
	DungeonManager::Instance().Resume();
	InvalidateButtons();
}

std::string CombatLogViewerPopup::GetString(std::string_view key) const
{
	return TextDataManager::GetText(key);
}

const google::protobuf::Message *CombatLogViewerPopup::FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const
{
	return GameDataManager::FindData(type, uid);
}

const google::protobuf::Message *CombatLogViewerPopup::FindSpec(const google::protobuf::Descriptor &type,
                                                                std::string_view key) const
{
	return FindSpec(type, UidOf(key));
}

} // namespace Tavro
