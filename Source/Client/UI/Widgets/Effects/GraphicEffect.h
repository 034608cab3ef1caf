#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// The base of effects that change the colours of the image or label on their object, but not those of its children.
class GraphicEffect : public Widget {
public:
	void Prepare(Painter::Scope &scope) final;
	void PrepareContent(Painter::Scope &scope) final;

protected:
	/// Logs an error, and changes nothing, when the object has neither an image nor a label.
	void SetApplied(bool set);
	virtual void Apply(Painter::State &state) const = 0;

private:
	bool _isApplied = false;
	Painter::State _before;
};

} // namespace Tavro
