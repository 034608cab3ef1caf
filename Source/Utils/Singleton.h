#pragma once

namespace Tavro {

/// The base of a service that the program has one of: class TextDataManager : public Singleton<TextDataManager>.
/// It is made when first asked for, and lives as long as the program.
template <class T> class Singleton {
public:
	static T &Instance()
	{
		if(!_instance) {
			// In place before it is set up: what Init calls may ask for it.
			_instance = _made = new T;
			_instance->Init();
		}
		return *_instance;
	}
	/// Puts another one in its place, which stays its owner's.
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
	virtual ~Singleton() = default;

private:
	static inline T *_instance = nullptr;
	/// Stays when another one takes its place: somebody may still hold on to it.
	static inline T *_made = nullptr;
};

} // namespace Tavro
