#pragma once

#include "Engine/Objects/Ref.h"

#include <optional>

namespace Tavro {

class GnbSceneRoot;
enum class GnbCurrencyType : int32_t;

/// A screen's temporary changes to the global UI. Each counts once, however often it is requested, and is undone by `Restore` or
/// by the destructor, so no way of closing leaves the game without its bars.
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
	/// Makes the top bar show this screen's currencies.
	Surroundings &ShowCurrency(GnbCurrencyType type);
	/// The screen shows models, which stand in a scene of their own.
	Surroundings &EnterEnvironment(bool enter = true);
	void Restore();

private:
	/// The bars that a change was applied to; after a restart they are absent and need no undoing.
	using Claim = Ref<GnbSceneRoot>;
	static void Change(Claim &claim, bool isWanted, void (GnbSceneRoot::*push)(), void (GnbSceneRoot::*pop)());

	Claim _navigation, _topBar, _portrait;
	std::optional<GnbCurrencyType> _currency;
	bool _isInEnvironment = false;
};

} // namespace Tavro
