#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// Lets an object be seen as the figure that the catalogue has for its model. Animation and game code change `Look`.
class FigureBody : public StageBody {
public:
	void Describe(Description &d) override;

	/// A name of Content/Models/Figures.xml; without one, the name of the object.
	std::string Model;
	/// Towards the left of the screen, for figures that no code turns.
	bool FacesLeft = false;
	Figure Look;

	/// As it stands now: at the place of its object, and in its size.
	Figure Standing() const;
	void Show(StagePainter &stage) override { stage.Add(Standing()); }
	void OnCreate() override { Dress(); }
	/// Looks the model up again, after `Model` was changed.
	void Dress();
};

} // namespace Tavro
