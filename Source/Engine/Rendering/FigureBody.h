#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// Draws an object as the catalogue's figure for its model. Animation and game code change `Look`.
class FigureBody : public StageBody {
public:
	void Describe(Description &d) override;

	/// A name in Content/Models/Figures.xml; if empty, the object's name is used.
	std::string Model;
	/// Towards the left of the screen, for figures that no code turns.
	bool FacesLeft = false;
	Figure Look;

	/// The figure at its object's current position and scale.
	Figure Standing() const;
	void Show(StagePainter &stage) override { stage.Add(Standing()); }
	void OnCreate() override { Dress(); }
	/// Looks the model up again, after `Model` was changed.
	void Dress();
};

} // namespace Tavro
