#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace GameData {
enum SkillResultType : int;
}

/// A line of text with a tag before it: an effect of a skill, how its use went, what a set of equipment adds.
class SetInfoElem : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(const std::string &tagText, const std::string &description);
	/// With so many pieces of the set.
	void Invalidate(int set, const std::string &description);
	/// Goes on below a line that has the tag.
	void Invalidate(const std::string &description);
	/// False, and nothing changes, for a result that has no name.
	bool Invalidate(GameData::SkillResultType resultType);
	bool InvalidateSkillResult(const std::string &tagText, Color tagColor);

	Ref<Object> Tag, Offset;
	Ref<TavroText> TagText;
	Ref<FitToChildText> Description;

private:
	void Show(bool hasTag, const std::string &description);
};

} // namespace Tavro
