#pragma once

namespace Tavro {

/// For components that are neither buttons nor toggles, but can be pressed by short-cuts.
class IShortCutTrigger {
public:
	virtual ~IShortCutTrigger() = default;

	virtual bool IsInteractable() const = 0;
	virtual void SetInteractable(bool interactable) = 0;
	virtual void Trigger() = 0;
};

} // namespace Tavro
