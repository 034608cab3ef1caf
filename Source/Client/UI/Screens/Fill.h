#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

// A template may leave out nearly any widget of its screen. These fill one where it is there, and do nothing otherwise.

namespace Tavro {

/// Shows or hides an object, or a component's object.
template <class T> void SetActive(const Ref<T> &widget, bool active)
{
	if(!widget)
		return;
	if constexpr(std::is_same_v<T, Object>)
		widget->SetActive(active);
	else
		widget->Owner().SetActive(active);
}

/// Enables or disables only the component: its object keeps its place in the layout.
template <class T> void SetEnabled(const Ref<T> &widget, bool enabled)
{
	if(widget)
		widget->SetEnabled(enabled);
}

template <class T> void SetInteractable(const Ref<T> &control, bool interactable)
{
	if(control)
		control->Interactable = interactable;
}

template <class T> void SetText(const Ref<T> &label, const std::string &text)
{
	if(label)
		label->SetText(text);
}

/// The localized text of a key, with its placeholders filled in.
std::string Lang(Key key, const auto &...args)
{
	if constexpr(sizeof...(args) == 0)
		return TextDataManager::GetText(key);
	else
		return TextDataManager::GetFormattedText(key, args...);
}

template <class T> void SetLang(const Ref<T> &label, Key key, const auto &...args)
{
	SetText(label, Lang(key, args...));
}

template <class T> void SetNumber(const Ref<T> &label, auto number)
{
	if(label)
		label->SetNumber(number);
}

template <class T> void SetColor(const Ref<T> &widget, Color color)
{
	if(widget)
		widget->Color = color;
}

/// Sets a sprite of the common atlas.
inline void SetSprite(const Ref<TavroImage> &image, const std::string &name)
{
	if(image)
		image->SetCommonSprite(name);
}

inline void SetSprite(const Ref<TavroImage> &image, TavroSpriteAtlasType atlas, const std::string &name)
{
	if(image)
		image->SetSprite(atlas, name);
}

/// Sets an icon; its name decides the atlas.
inline void SetIcon(const Ref<TavroImage> &image, const std::string &name)
{
	if(image)
		image->SetIcon(name);
}

/// Calls the view's `Invalidate` with these arguments.
template <class T, class... A> void Fill(const Ref<T> &view, A &&...what)
{
	if(view)
		view->Invalidate(std::forward<A>(what)...);
}

} // namespace Tavro
