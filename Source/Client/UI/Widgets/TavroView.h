#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/TavroException.h"

namespace Tavro {

/// Thrown by a view's `Invalidate()` when the view needs arguments.
struct NotImplemented : TavroException {
	using TavroException::TavroException;
};

/// What screens, popups and their parts have in common: they are shown, hidden and filled anew.
class ITavroView {
public:
	virtual ~ITavroView() = default;

	virtual void Invalidate() = 0;
	virtual void Show() = 0;
	virtual void Hide() = 0;
};

/// The base of panels, sections and cards. Shown means: its object is active.
class TavroView : public Component, public ITavroView {
public:
	void Describe(Description &d) override;

	void Show() override;
	void Hide() override;
	/// For views that can be filled without arguments; the others throw.
	void Invalidate() override;

	void Show(bool show)
	{
		if(show)
			Show();
		else
			Hide();
	}
	void HideAfter(float seconds);
	bool IsHidden() const { return !Owner().IsActive(); }
};

/// Shows and hides others together with itself.
class TavroNestedView : public TavroView {
public:
	void Describe(Description &d) override;
	void Show() override;
	void Hide() override;

	std::vector<Ref<TavroView>> ChildViews;
};

} // namespace Tavro
