#pragma once

namespace Tavro {

/// A control of its own kind that short-cuts can press.
class IShortCutTrigger {
public:
	virtual ~IShortCutTrigger() = default;

	virtual bool IsInteractable() const = 0;
	virtual void SetInteractable(bool interactable) = 0;
	virtual void Trigger() = 0;
};

} // namespace Tavro
