#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// The drawing facility. Each member uses those that are declared before it.
///   Drawing::Use(Graphics::Open(540, 960, false));   once, at the start of the program
///   Drawing::Get().Painter.Fill(...)
/// Without a call of `Use`, everything can be laid out and measured, but nothing is drawn.
class Drawing : public Facility<Drawing> {
public:
	Drawing() : Drawing(Graphics::OpenSilent(1080, 1920)) {}
	/// `content`: the folder with the theme; `icons`: the file that `tavro-pack icons` made.
	explicit Drawing(std::unique_ptr<Graphics> graphics, const std::string &content = "Content",
	                 const std::string &icons = BuiltIcons());
	/// Ends the painter's worker threads first, because they use the other members.
	~Drawing() { Painter.MakeSlowPicturesAside(false); }
	/// Where the build puts the icons: beside the folder of the programs.
	static std::string BuiltIcons();

	Tavro::Painter Painter;
	Tavro::Letters Letters;
	Tavro::Theme Theme;
	Tavro::PictureStore Pictures;
	/// Shared by all 3D views; each sets its camera and place before it draws.
	StagePainter Stage;
};

} // namespace Tavro
