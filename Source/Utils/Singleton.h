#pragma once

namespace Tavro {

/// The base of a service that the program has one of: class TextDataManager : public Singleton<TextDataManager>.
/// It is made when first asked for, and lives as long as the program.
template <class T> class Singleton {
public:
	static T &Instance()
	{
		if(!_instance) {
			// Assigned before Init, because what Init calls may ask for the instance.
			_instance = _made = new T;
			_instance->Init();
		}
		return *_instance;
	}
	/// Replaces the instance, without taking ownership, for as long as the new one exists.
	static void InitSingleton(T *instance)
	{
		if(instance)
			_instance = instance;
	}

	virtual void Init() {}

protected:
	Singleton() = default;
	Singleton(const Singleton &) = delete;
	Singleton &operator=(const Singleton &) = delete;
	virtual ~Singleton()
	{
		if(_instance == this)
			_instance = _made;
	}

private:
	static inline T *_instance = nullptr;
	/// The default instance; kept when it is replaced, since it may still be referenced.
	static inline T *_made = nullptr;
};

} // namespace Tavro
