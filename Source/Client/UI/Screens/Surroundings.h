#pragma once

#include "Engine/Objects/Ref.h"

#include <optional>

namespace Tavro {

class GnbSceneRoot;
enum class GnbCurrencyType : int32_t;

/// What a screen changes around itself while it is shown. Each wish counts once, however often it is made, and is taken
/// back by `Restore` or, at the latest, when the screen is destroyed: no way of closing leaves the game without its bars.
///
///     void OnEnable() override { _around.HideNavigation().ShowCurrency(GnbCurrencyType::Refinery); }
///     void OnDisable() override { _around.Restore(); }
class Surroundings {
public:
	Surroundings() = default;
	Surroundings(const Surroundings &) = delete;
	~Surroundings() { Restore(); }

	Surroundings &HideNavigation(bool hide = true);
	Surroundings &HideTopBar(bool hide = true);
	Surroundings &HidePortrait(bool hide = true);
	/// The upper bar shows what this screen is paid with.
	Surroundings &ShowCurrency(GnbCurrencyType type);
	/// The screen shows models, which stand in a scene of their own.
	Surroundings &EnterEnvironment(bool enter = true);
	void Restore();

private:
	/// The bars that were asked; those of a restarted game owe nothing.
	using Claim = Ref<GnbSceneRoot>;
	static void Change(Claim &claim, bool isWanted, void (GnbSceneRoot::*push)(), void (GnbSceneRoot::*pop)());

	Claim _navigation, _topBar, _portrait;
	std::optional<GnbCurrencyType> _currency;
	bool _isInEnvironment = false;
};

} // namespace Tavro
