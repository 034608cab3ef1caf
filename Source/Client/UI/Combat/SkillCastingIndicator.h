#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Which skill a unit is casting, or will cast next.
class SkillCastingIndicator : public TavroView {
public:
	void Describe(Description &d) override;

	void Init() {}
	void Clear();
	/// `uid`: of a skill, or of an item that teaches one.
	void Invalidate(uint64_t uid);
	void Invalidate() override;
	void Invalidate(const std::string &iconName, const std::string &skillName, int manaCost, bool isImmune);
	void OnClick();
	/// The skill or item shown; 0 for none.
	uint64_t Uid() const { return _uid; }

	/// Three layers of the same icon, so that an animation can break it into pieces.
	Ref<TavroImage> Icon, IconCut0, IconCut1;
	Ref<TavroText> SkillName, ManaCost;
	Ref<Object> ManaGroup, ImmuneIndicator;

private:
	uint64_t _uid = 0;
};

} // namespace Tavro
