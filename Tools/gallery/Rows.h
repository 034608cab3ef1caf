#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/CellList.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/ReorderableList.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

/// A row of the list page: any record that a screen might show.
struct GalleryEntry {
	std::string Title;
	int Medals = 0, Count = 0, Goal = 1;
};

class GalleryRow : public Cell<GalleryEntry> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const GalleryEntry &entry) override;

	Ref<TavroText> Title, Number, ProgressText;
	Ref<Slider> Progress;
	Ref<TavroButton> Receive, Go;
};

/// A list of six hundred entries, for which only some ten rows exist.
class GalleryList : public CellList<GalleryEntry> {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
};

/// Shows a developers' window.
class GalleryTools : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
};

/// Fills the choices of the drop-down on the page of controls.
class GalleryControls : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnStart() override;
	void Hide() { Owner().SetActive(false); }

	Ref<DropDown> Language;
	/// Opens the drop-down at once, to show it on a picture.
	bool IsOpen = false;
};

/// A scene with a popup or two over it.
class GalleryStage : public SceneRoot {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	/// Closes the popups at once, so that the next page need not wait for it.
	void OnDisable() override;

	/// The class names of the popups.
	std::string Shows;
};

} // namespace Tavro
