#pragma once

#include "Engine/Objects/MonoSingleton.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"

namespace Tavro {

/// Covers everything on the screen with a colour, and clears it again: `FadeIn(1, Color(0, 0, 0), true)`, and when the new
/// place stands, `FadeOut()`.
class SceneFadeInOut : public MonoSingleton<SceneFadeInOut> {
public:
	enum class FadeState { None, FadeIn, Block, FadeOut, End };

	void Describe(Description &d) override;
	void Init() override;

	/// `block`: it stays covered until somebody fades out; otherwise it is clear again at once.
	void FadeIn(float duration, Color color, bool block);
	/// Seen only while the screen is covered.
	void FadeOut(float duration, Color color);
	/// As long and in the colour of the last fade.
	void FadeOut();

	Color FadeColor() const { return _fadeColor; }
	float FadeDuration = .5f;
	bool IsBlocked = false;

private:
	void StopFades();
	/// The change of the cover's alpha in this frame.
	float AlphaStep() const;
	Routine Darken();
	Routine Clear();
	void Show();

	Color _fadeColor{0, 0, 0};
	float _alpha = 0;
	FadeState _fadeState = FadeState::None;
	RoutineHandle _fadeIn, _fadeOut;
	Ref<Canvas> _canvas;
	Ref<Image> _cover;
};

} // namespace Tavro
