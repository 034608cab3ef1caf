#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

class TavroUIExtension {
public:
	static void SetLocalPositionX(Ref<Object> object, float x)
	{
		Change(object, [x](Vec3 &at) { at.x = x; });
	}
	static void SetLocalPositionY(Ref<Object> object, float y)
	{
		Change(object, [y](Vec3 &at) { at.y = y; });
	}
	static void SetLocalPositionZ(Ref<Object> object, float z)
	{
		Change(object, [z](Vec3 &at) { at.z = z; });
	}
	/// "/Canvas/UIPopup/Title"
	static std::string GetPath(const Object &object)
	{
		Ref<Object> parent = object.Parent();
		return (parent ? GetPath(*parent) : "") + "/" + object.Name;
	}
	/// Puts a short-cut of class T on an object, or gives the one that is there another tag.
	template <class T> static Ref<T> AddShortCut(Ref<Object> object, const std::string &key)
	{
		if(!object)
			return {};
		T &shortCut = object->Require<T>();
		shortCut.ShortcutTag = key;
		shortCut.Refresh();
		return shortCut;
	}

private:
	template <class F> static void Change(Ref<Object> object, F change)
	{
		if(!object)
			return;
		Vec3 at = object->LocalPosition();
		change(at);
		object->SetLocalPosition(at);
	}
};

} // namespace Tavro
