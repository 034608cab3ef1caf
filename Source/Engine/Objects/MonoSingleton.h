#pragma once

#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"
#include "Utils/TavroLog.h"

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
	/// Absent once the application quits.
	static Ref<T> Instance();
	/// Whether the instance exists; does not create it.
	static bool IsLoaded() { return bool(_instance); }
	static void Load() { Instance(); }
	/// Destroys the instance and its object; the next `Instance` creates a new one.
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

template <class T> Ref<T> MonoSingleton<T>::Instance()
{
	if(ApplicationIsQuitting)
		return {};
	if(_instance)
		return _instance;
	_instance = World::Find<T>();
	if(!_instance)
		_instance = Object::Make("[MS] " + GetInstanceName(typeid(T))).template Add<T>();
	if(!_instance->IsInitialized())
		_instance->Init();
	return _instance;
}

template <class T> void MonoSingleton<T>::Reload()
{
	if(!_instance)
		return;
	_instance->OnPreReload();
	_instance->Owner().DestroyNow();
	_instance = nullptr;
}

template <class T> void MonoSingleton<T>::OnCreate()
{
	if(!_instance)
		_instance = dynamic_cast<T *>(this);
	else if(_instance.Target() != this)
		return Owner().DestroyNow();
	if(!_instance)
		return TavroLog::LogError("MonoSingleton is corrupted.");
	Scene::Persist(Owner());
	if(!_isInitialized)
		Init();
}

} // namespace Tavro
