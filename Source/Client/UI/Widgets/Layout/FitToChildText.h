#pragma once

#include "Engine/UI/Label.h"

namespace Tavro {

/// A frame that is as large as the text in it: wider up to a limit, and higher from there on.
class FitToChildText : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFixedStep() override;

	void SetText(std::string text, Callback<> fitted = {});
	Tavro::Color Color() const { return ChildText ? ChildText->Color : Tavro::Color(); }
	void SetColor(Tavro::Color color);
	virtual void Invalidate();

	Ref<Label> ChildText;
	/// What is fitted: the width; the height, once the text is as wide as it may be; always the height.
	bool Horizontal = false, Vertical = false, VerticalOnly = false;
	/// Otherwise it only ever grows wider.
	bool CanShrink = false;
	/// `Margin` is added to the size of the text, `MinValue` is the least result. A `MaxWidth` of 0 is no limit.
	float Margin = 0, MinValue = 0, MaxWidth = 0;

protected:
	/// The text's own width, up to the limit.
	float TextWidth() const;
	void SetWidth(float width);
	void Finish() { _fitted(); }

private:
	bool _updatePended = false;
	/// As of the last step: it fits again when its children change.
	int _childCount = 0;
	Callback<> _fitted;
};

/// Only ever fits the width.
class FitToChildTextWidth : public FitToChildText {
public:
	void Describe(Description &d) override;
	void Invalidate() override;
};

} // namespace Tavro
