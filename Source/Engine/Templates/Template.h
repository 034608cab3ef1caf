#pragma once

#include "Engine/Objects/Object.h"

#include <map>

namespace Tavro {

/// Makes objects from the text files under Content, one element an object:
///   <Row gap="8">                            the object has this component; attributes are fields of either
///   <Object is="ModalPopup MissionPopup">    further components
///   <Window title="...">                     the part Content/UI/Parts/Window.xml: `{title}` or `{title|Missions}` in it
///                                            is this attribute, `<Children/>` is where the children of this element go,
///                                            and `if="{close}"` leaves an element out when nothing was given
/// An object with the name of a reference field fills that field in the nearest component above that has one. A mistake
/// is logged with file and line, and the rest is made.
class Template {
public:
	/// From a path such as "UI/Popup/MissionPopup", named after its last part. An active one is created and enabled when
	/// this returns. A class without a file gets a plain one; none when there is no such class either.
	static Ref<Object> Make(const std::string &path, Object *parent = nullptr);
	/// Whether there is a file.
	static bool Exists(const std::string &path);
	/// Defines a template from a string.
	static void Define(const std::string &path, const std::string &text);
	/// Clears the cache: every file is read again on next use.
	static void Forget();

	/// Like `Make`, but the object is not attached to a scene.
	static std::shared_ptr<Object> Build(const std::string &path);
	/// Like `Build`, with values for the `{parameters}` in the file. Null without a file.
	static std::shared_ptr<Object> Build(const std::string &path, const std::map<std::string, std::string, std::less<>> &words);

	/// The number of errors logged, and the placeholder templates generated for missing files.
	static int mistakes;
	static std::vector<std::string> plain;
};

} // namespace Tavro
