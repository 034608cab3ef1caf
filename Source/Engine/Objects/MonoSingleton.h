#pragma once

#include "Engine/Objects/World.h"

namespace Tavro {

/// What all component singletons share: once the application quits, none is handed out any more.
class SingletonBase : public Component {
public:
	static inline bool ApplicationIsQuitting = false;

	void OnQuit() override { ApplicationIsQuitting = true; }
};

/// A service that lives as a component on an object of its own and survives scene loads. Made when first asked for, or
/// found in a scene: `class UIManager : public MonoSingleton<UIManager>`.
template <class T> class MonoSingleton : public SingletonBase {
public:
	/// None once the application quits.
	static Ref<T> Instance();
	/// Whether there is one; makes none.
	static bool IsLoaded() { return bool(_instance); }
	static void Load() { Instance(); }
	/// Destroys it with its object; the next `Instance` makes a fresh one.
	static void Reload();
	static std::string GetInstanceName(const std::type_info &type) { return ClassName(type); }

	/// Overrides call this one first.
	virtual void Init() { _isInitialized = true; }
	virtual void OnPreReload() {}
	bool IsInitialized() const { return _isInitialized; }

	void OnCreate() override;

private:
	static inline Ref<T> _instance;
	bool _isInitialized = false;
};

} // namespace Tavro
