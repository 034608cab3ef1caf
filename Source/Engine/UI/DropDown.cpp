/*
 * Shows the chosen option and, on a click, builds a temporary list to pick another. Open puts a
 * cover on the outermost canvas, clones the list template onto it and makes one toggle per option.
 * Picking one closes the list and calls SetValue, which fires `Changed` only if the clamped value
 * differs from the old one. `_open` refers to the cover until Close destroys it.
 */
#include "DropDown.h"

#include "Engine/UI/Button.h"
#include "Engine/UI/Canvas.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(DropDown, Selectable, Changed, Caption, Picture, List, Item, MostShown)

void DropDown::OnCreate()
{
	List.If([](Object &list) { list.SetActive(false); });
	ShowChoice();
}

void DropDown::OnDisable()
{
	Selectable::OnDisable();
	Close();
}

void DropDown::OnPointerClick(const PointerEvent &)
{
	if(CanBeUsed())
		Open();
}

void DropDown::SetOptions(Options options)
{
	_options = std::move(options);
	// The toggles of an open list hold indices into the old options.
	Close();
	SetValueWithoutNotify(_value);
}

void DropDown::SetTexts(const std::vector<std::string> &texts)
{
	Options options;
	for(const std::string &text : texts)
		options.push_back(std::make_shared<Option>(text));
	SetOptions(std::move(options));
}

void DropDown::SetValue(int value)
{
	int old = _value;
	SetValueWithoutNotify(value);
	if(_value != old)
		Changed.Fire(*this, _value);
}

void DropDown::SetValueWithoutNotify(int value)
{
	// With three options 5 becomes 2; with none the value becomes 0 and Chosen gives null.
	_value = std::clamp(value, 0, std::max(0, int(_options.size()) - 1));
	ShowChoice();
}

std::shared_ptr<DropDown::Option> DropDown::Chosen() const
{
	return _value < int(_options.size()) ? _options[_value] : nullptr;
}

void DropDown::ShowChoice()
{
	std::shared_ptr<Option> chosen = Chosen();
	Caption.If([&](Label &caption) { caption.SetText(chosen ? chosen->Text : ""); });
	Picture.If([&](Image &picture) {
		picture.Sprite = chosen ? chosen->Picture : Sprite();
		picture.Owner().SetActive(bool(picture.Sprite));
	});
}

void DropDown::Open()
{
	if(!List || !Item || _options.empty())
		return;
	Close();
	// It lies over everything on its canvas, and a touch beside it only closes it.
	Ref<Canvas> canvas = Owner().Above<Canvas>();
	while(canvas && canvas->Owner().Parent() && canvas->Owner().Parent()->Above<Canvas>())
		canvas = canvas->Owner().Parent()->Above<Canvas>();
	if(!canvas)
		return;
	Object &cover = Object::Make("DropDownList", &canvas->Owner());
	cover.At.kind = Anchors::Cover;
	cover.Add<Image>();
	cover.Add<Button>().Click.Add({this, [this] { Close(); }});
	_open = cover;

	Object &list = List->Clone(&cover);
	Ref<Toggle> item = list.Below<Toggle>(true);
	for(int i = 0; i < int(_options.size()); ++i) {
		Ref<Toggle> choice = Clone(item);
		choice->Owner().Below<Label>(true).If([&](Label &label) { label.SetText(_options[i]->Text); });
		choice->Owner().SetActive(true);
		choice->SetIsOnWithoutNotify(i == _value);
		choice->Changed.Add({this, [this, i](bool) {
			                     // Closing first lets a listener of `Changed` open the list again
			                     // without this call closing it.
			                     Close();
			                     SetValue(i);
		                     }});
	}
	// Read before the template row is destroyed. Ten options with MostShown 4 and rows of 40 give
	// 160.
	float height = item->Owner().Height.units, shown = std::min(int(_options.size()), MostShown) * height;
	item->Owner().DestroyNow();

	Layout::Need(Owner());
	Rect area = Owner().ScreenArea();
	list.Width = area.w;
	list.Height = shown + list.Padding.top + list.Padding.bottom;
	// The list hangs below the button if it fits on the screen, else it stands on the button's
	// top, lowered if it would pass the screen's top. With the screen's bottom at 0, a button from
	// 50 to 90 and a list of 160, 50 - 160 is too low, so it starts at 90.
	float below = area.y - list.Height.units;
	list.At = Vec2{0, 0};
	list.Pivot = {0, 0};
	list.Margin = {0, 0, below >= Layout::Screen.y ? below : std::min(area.Top(), Layout::Screen.Top() - list.Height.units),
	               area.x};
	list.SetActive(true);
}

void DropDown::Close()
{
	// Emptied before the destruction, so a repeated Close does nothing.
	if(Ref<Object> open = std::exchange(_open, nullptr))
		open->Destroy();
}

} // namespace Tavro
