#include "Rows.h"

namespace Tavro {

DESCRIBE(GalleryRow, Component, Title, Number, ProgressText, Progress, Receive, Go)
DESCRIBE(GalleryList, RecyclingList)
DESCRIBE(GalleryControls, Component, Language, IsOpen, Hide)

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
	for(int i = 0; i < 600; ++i)
	{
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

void GalleryControls::OnCreate() { Language->SetTexts({"English", "한국어", "日本語", "ภาษาไทย", "Deutsch", "简体中文", "繁體中文", "Français", "Português"}); }

} // namespace Tavro
