#include "Rows.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/DeveloperWindows.h"

#include <imgui.h>

#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/FadeoutNotification.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/ToastPopup.h"

namespace Tavro {

DESCRIBE(GalleryRow, Component, Title, Number, ProgressText, Progress, Receive, Go)
DESCRIBE(GalleryList, RecyclingList)
DESCRIBE(GalleryTools, Component)
DESCRIBE(GalleryControls, Component, Language, IsOpen, Hide)
DESCRIBE(GalleryStage, SceneRoot, Shows)

void GalleryRow::UpdateContent(const GalleryEntry &entry)
{
	Title->SetText(entry.Title);
	Number->SetNumber(entry.Medals);
	Progress->SetRange(0, entry.Goal);
	Progress->SetValue(entry.Count);
	ProgressText->SetText(std::to_string(entry.Count) + " / " + std::to_string(entry.Goal));
	Receive->Show(entry.Count >= entry.Goal);
	Go->Show(entry.Count < entry.Goal);
}

void GalleryList::OnEnable()
{
	std::vector<GalleryEntry> entries;
	for(int i = 0; i < 600; ++i) {
		GalleryEntry entry{"", 5 * (i % 9 + 1), (i * 7) % 31, 30};
		Label::FindText("lang.gallery.mission" + std::to_string(i % 3 + 1), entry.Title);
		entries.push_back(entry);
	}
	UpdateContents(std::move(entries));
}

void GalleryControls::OnStart()
{
	if(IsOpen)
		Language->Open();
}

void GalleryControls::OnCreate()
{
	Language->SetTexts({"English", "한국어", "日本語", "ภาษาไทย", "Deutsch", "简体中文", "繁體中文", "Français", "Português"});
}

static std::string Text(const std::string &key)
{
	std::string text;
	Label::FindText("lang.gallery." + key, text);
	return text;
}

void GalleryStage::OnStart()
{
	UIManager &ui = *UIManager::Instance();
	ui.RefreshSceneTree(*this);
	ui.ShowWaitIndicator(false);
	for(const std::string &popup : SplitWords(Shows))
		if(popup == "question")
			ui.ShowMessageBox(Text("notice"), Text("question"));
		else if(popup == "warning")
			ui.ShowMessagePopup(Text("notice"), Text("question"), Text("warning"), {}, true);
		else if(popup == "dialog")
			ui.ShowDialogPopup("", Text("story"));
		else if(popup == "help")
			ui.ShowHelpPopup(Text("notice"), Text("story") + "\n" + Text("mission3") + "\n" + Text("bubble"), Text("warning"));
		else if(popup == "tutorial")
			ui.OpenPopup<TutorialConfirmPopup>();
		else if(popup == "system")
			ui.OpenPopup<SystemMessagePopup>(UILayer::TopModalLayer)
			    ->InvalidateSingle(Text("notice"), "", Text("warning"), {}, true);
		else if(popup == "touch")
			ui.ShowTouchEffect({540, 500});
		else if(popup == "wait")
			ui.ShowWaitIndicator(true);
		else if(popup == "toast")
			ui.ShowToastPopup(Text("toast"));
		else if(popup == "notices")
			for(const char *key : {"mission2", "toast", "rewards"})
				FadeoutNotification::Show(Text(key));
		else if(popup == "party")
			ui.ShowPartyToastPopup(Text("mission2"));
		else if(popup == "ribbon")
			ui.ShowRibbonToastPopup(Text("mission2"), RibbonToastPopupType::Achievement);
		else if(popup == "level")
			ui.ShowLevelUpToastPopup(42, 1);
		else if(popup == "strength")
			ui.ShowCombatPointToastPopup(1234, 3);
}

void GalleryStage::OnDisable()
{
	UIManager::Instance().If([](UIManager &ui) { ui.ShowWaitIndicator(false); });
}

void GalleryTools::OnEnable()
{
	DeveloperWindows::Show.Add({WhileEnabled(), [] {
		                            ImGui::SetNextWindowPos({60, 60}, ImGuiCond_Once);
		                            ImGui::Begin("Time", nullptr, ImGuiWindowFlags_AlwaysAutoResize);
		                            ImGui::Text("Frame %u, %.2f seconds", GameTime::Frame, GameTime::Now);
		                            ImGui::SliderFloat("Speed", &GameTime::Scale, 0, 2);
		                            ImGui::Text("%d calls failed", World::failures);
		                            ImGui::End();
	                            }});
}

} // namespace Tavro
