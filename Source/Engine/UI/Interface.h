#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

class Painter;

/// All canvases on the screen together: how they are drawn, and what lies at a point.
class Interface {
public:
	static void Draw(Painter &painter);
	/// One object with everything below it, for who draws on a picture of his own.
	static void Draw(const Object &object, Painter &painter);

	/// What takes a touch at this point, the topmost first.
	static std::vector<Ref<Object>> Hits(Vec2 point);
};

} // namespace Tavro
