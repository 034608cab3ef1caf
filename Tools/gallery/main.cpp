/*
 * Shows the gallery's pages in a window or writes them as PNG files, one for each page and
 * language. The command line picks the pages and the mode, and the graphics and the text lookup
 * are set up before the first page is made. Both modes then build a page as a canvas, advance it
 * by frames, draw it and destroy it before the next. The language number is shared: the text
 * lookup reads it directly, and Speak passes it on to the letters and the text tables.
 */
#include "Texts.h"

#include "Engine/Device/DesktopDevice.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/Templates/TemplateFile.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/UI/Input.h"
#include "Engine/UI/Label.h"
#include "GameDataManager/Tables/TextDataManager.h"

#include <SDL_timer.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

using namespace Tavro;

static int language = 0;

// Takes the sample text first and lets a text of the game's own tables replace it. A key found in
// neither leaves `text` as the caller passed it, and the answer is still true.
static bool FindText(const std::string &key, std::string &text)
{
	for(const GalleryText &one : GALLERY_TEXTS)
		if(key.ends_with("." + std::string(one.key)))
			text = one.texts[language];
	if(std::string built = TextDataManager::GetStaticText(Key(key)); !built.empty())
		text = built;
	return true;
}

static std::vector<std::string> FindPages()
{
	std::vector<std::string> pages;
	for(const auto &file : std::filesystem::directory_iterator("Content/UI/Gallery"))
		pages.push_back(file.path().stem());
	// A directory is listed in no fixed order; sorting makes page up and page down follow the
	// names.
	std::ranges::sort(pages);
	return pages;
}

static void Speak()
{
	Drawing::Get().Letters.SetLanguage(std::string(LANGUAGES[language]));
	TextDataManager::Instance().InitLanguageCode(LANGUAGES[language]);
}

/// A canvas with one page on it.
static Object &Show(const std::string &page)
{
	Object &canvas = Object::Make("Gallery");
	canvas.Add<Canvas>();
	Template::Make("UI/Gallery/" + page, &canvas);
	return canvas;
}

// Leaves the painter's frame open, so that the caller can still capture it. The caller has to end
// the frame.
static void Draw()
{
	Painter &painter = Drawing::Get().Painter;
	const Theme &theme = Drawing::Get().Theme;
	painter.Begin();
	painter.Fill(painter.Screen(), theme.Color("ink").Mix({74, 44, 66}, .5f), theme.Color("ink"));
	GameLoop::Draw();
}

static void WritePictures(const std::string &folder, const std::vector<std::string> &pages)
{
	std::filesystem::create_directories(folder);
	// The loop counts with the shared language number itself, so the labels of each page find
	// their texts in the language of the picture.
	for(language = 0; language < int(LANGUAGES.size()); ++language)
		for(const std::string &page : pages) {
			Speak();
			Object &shown = Show(page);
			// Fifty frames of 1/60 s bring each page to about 0.83 s, the same moment in every
			// run.
			for(int i = 0; i < 50; ++i)
				GameLoop::Frame(1 / 60.f);
			Draw();
			std::string file = folder + "/" + page + "_" + std::string(LANGUAGES[language]) + ".png";
			Drawing::Get().Painter.Capture().Save(file);
			Drawing::Get().Painter.End();
			std::puts(file.c_str());
			shown.DestroyNow();
		}
}

static void Play(const std::vector<std::string> &pages)
{
	size_t page = 0;
	Ref<Object> shown = Show(pages[0]);
	for(Uint64 last = SDL_GetPerformanceCounter(); GameLoop::PumpEvents();) {
		Uint64 now = SDL_GetPerformanceCounter();
		GameLoop::Frame(float(now - last) / SDL_GetPerformanceFrequency());
		last = now;
		const Input &input = Input::Get();
		int step = input.DidKeyGoDown(SDLK_PAGEDOWN) - input.DidKeyGoDown(SDLK_PAGEUP), speak = input.DidKeyGoDown(SDLK_F2);
		if(step || speak) {
			// Adding the size first keeps the sum from going below zero: page up on page 0 of 5
			// gives (0 + 5 - 1) % 5 = 4. F2 alone keeps the page but builds it again in the next
			// language.
			page = (page + pages.size() + step) % pages.size();
			language = (language + speak) % LANGUAGES.size();
			Speak();
			shown->DestroyNow();
			shown = Show(pages[page]);
		}
		Draw();
		Drawing::Get().Painter.End();
	}
}

/// Every widget, list and part on a few pages. In a window, page up and page down turn them and F2 changes the
/// language; without a display the pages are written as pictures.
///   tavro-gallery [--pictures FOLDER] [--size 1080x1920] [PAGE...]
int main(int argc, char **argv)
{
	std::string folder;
	int width = 1080, height = 1920;
	std::vector<std::string> pages;
	for(int i = 1; i < argc; ++i)
		if(std::string word = argv[i]; word == "--pictures" && i + 1 < argc)
			folder = argv[++i];
		else if(word == "--size" && i + 1 < argc)
			std::sscanf(argv[++i], "%dx%d", &width, &height);
		else
			pages.push_back(word);
	const std::vector<std::string> known = FindPages();
	for(const std::string &page : pages)
		if(!std::ranges::count(known, page)) {
			std::fprintf(stderr, "There is no page %s in Content/UI/Gallery\n", page.c_str());
			return 2;
		}
	if(pages.empty())
		pages = known;
	if(folder.empty() && !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
		folder = "build/gallery";

	Device::Use<DesktopDevice>();
	// A window gets half the size, 540x960 by default, while pictures get all of it.
	Drawing::Use(Graphics::Open(folder.empty() ? width / 2 : width, folder.empty() ? height / 2 : height, !folder.empty()));
	Label::FindText = FindText;
	if(folder.empty())
		Play(pages);
	else
		WritePictures(folder, pages);
	return Template::mistakes || World::failures;
}
