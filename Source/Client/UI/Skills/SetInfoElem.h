#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace GameData {
enum SkillResultType : int;
}

/// A text line with a tag: a continuous effect, the result of a skill use, or the bonus of an equipment set.
class SetInfoElem : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(const std::string &tagText, const std::string &description);
	/// The tag shows the number of set pieces.
	void Invalidate(int set, const std::string &description);
	/// Without a tag, as the continuation of the line above.
	void Invalidate(const std::string &description);
	/// Returns false and changes nothing for a result without a name.
	bool Invalidate(GameData::SkillResultType resultType);
	bool InvalidateSkillResult(const std::string &tagText, Color tagColor);

	Ref<Object> Tag, Offset;
	Ref<TavroText> TagText;
	Ref<FitToChildText> Description;

private:
	void Show(bool hasTag, const std::string &description);
};

} // namespace Tavro
