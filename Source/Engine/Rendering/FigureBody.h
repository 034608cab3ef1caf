#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Rendering/Figure.h"

namespace Tavro {

/// Lets an object be seen on a stage: as the figure that the catalogue has for its model. Animation and game code
/// change `Look`; a stage adds `Standing()` in each frame.
class FigureBody : public Component {
public:
	void Describe(Description &d) override;

	/// A name of Content/Models/Figures.xml; without one, the name of the object.
	std::string Model;
	Figure Look;

	/// As it stands now: at the place of its object, and in its size.
	Figure Standing() const;
	void OnCreate() override { Dress(); }
	/// Looks the model up again, after `Model` was changed.
	void Dress();
};

} // namespace Tavro
