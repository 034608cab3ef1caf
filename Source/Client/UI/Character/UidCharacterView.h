#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace GameData {
class CharacterInfoSpec;
}
namespace UI {
class SkillSlot;
}

/// A character card bound to a class uid, a grade and a level: portrait, class emblem and initial skills.
class UidCharacterView : public TavroView {
public:
	void Describe(Description &d) override;

	bool BindUnit(uint64_t uid, int32_t grade, int32_t level);
	void Invalidate() override;
	virtual bool IsValid() const { return Spec(); }
	virtual int32_t Grade() const { return _grade; }
	virtual int32_t UnitLevel() const { return _level; }
	/// Empties the card.
	virtual void Clear();
	virtual void SetPortrait(const std::string &portraitName);
	void SetClassType(GameData::ClassType classType);
	/// Level 0 hides the label.
	void SetLevel(int32_t level);

	/// Null for a uid without a record.
	const GameData::CharacterInfoSpec *Spec() const;
	GameData::ClassType ClassType() const;
	std::string UnitPortrait() const;
	std::string UnitModelName() const;
	std::string LobbyUnitModelName() const;
	std::vector<uint64_t> InitialSkillUids() const;

	/// The uid of the `CharacterInfoSpec`.
	uint64_t Uid = 0;

	Ref<TavroImage> Portrait, ClassIcon;
	Ref<TavroText> ObsoleteNameText, ClassName, LevelText;
	std::vector<Ref<UI::SkillSlot>> InitialSkillSlots;

private:
	int32_t _grade = 1, _level = 1;
};

/// The class card of character creation, with the class's description.
class UidCharacterCreateView : public UidCharacterView {
public:
	void Describe(Description &d) override;
	void Invalidate() override;

	/// One per class, in the order of `ClassType`.
	std::vector<Ref<Object>> DecoClassMark;
	Ref<FitToChildText> DescText;

private:
	void SetClassDetailInfo();
};

} // namespace Tavro
