#pragma once

#include "Engine/Templates/TemplateFile.h"

#include <memory>
#include <vector>

namespace Tavro {

/// Finds what the files in Content/Animations and Content/Timelines describe. Each file has any number of elements: `<Clip>`,
/// `<Animator>` or `<Timeline>`, found by name whichever file they are in. A name may be a pattern, as in all lists of the
/// content: "TL_*_Attack" matches every name that has no element of its own. The first match wins, and each `*` in its attributes
/// is replaced by the text that the last `*` of its name matched. Elements are parsed on first use; errors are logged with file
/// and line.
class AnimationFiles {
public:
	/// Null when no element of this kind matches.
	template <class T> static std::shared_ptr<const T> Find(const std::string &name);
	/// The names of all elements of a kind, in file order; patterns are not expanded.
	static std::vector<std::string> Names(const std::string &kind);
	/// Adds elements that take precedence over all others: `<Animations>...</Animations>`.
	static void Define(const std::string &file, const std::string &text);

private:
	struct Index;
	struct Found {
		const TemplateFile *file = nullptr;
		pugi::xml_node element;
		std::shared_ptr<const void> made;
	};
	static Index &Read();
	static Found *Look(const std::string &kind, const std::string &name);
};

template <class T> std::shared_ptr<const T> AnimationFiles::Find(const std::string &name)
{
	Found *found = Look(T::Element, name);
	if(!found)
		return {};
	if(!found->made)
		found->made = std::make_shared<const T>(*found->file, found->element);
	return std::static_pointer_cast<const T>(found->made);
}

} // namespace Tavro
