#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

class Painter;

/// Draws and hit-tests all canvases on the screen.
class Interface {
public:
	static void Draw(Painter &painter);
	/// Draws one object and its descendants, for rendering to a texture.
	static void Draw(const Object &object, Painter &painter);

	/// The objects hit at this point, the topmost first.
	static std::vector<Ref<Object>> Hits(Vec2 point);
};

} // namespace Tavro
