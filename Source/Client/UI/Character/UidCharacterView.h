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

/// The card of a class at some grade and level: its portrait, its emblem, and the skills that it begins with.
class UidCharacterView : public TavroView {
public:
	void Describe(Description &d) override;

	bool BindUnit(uint64_t uid, int32_t grade, int32_t level);
	void Invalidate() override;
	virtual bool IsValid() const { return Spec(); }
	virtual int32_t Grade() const { return _grade; }
	virtual int32_t UnitLevel() const { return _level; }
	/// Leaves only the frame.
	virtual void Clear();
	virtual void SetPortrait(const std::string &portraitName);
	void SetClassType(GameData::ClassType classType);
	/// Nobody has the level 0.
	void SetLevel(int32_t level);

	/// None for a uid that the data doesn't know.
	const GameData::CharacterInfoSpec *Spec() const;
	GameData::ClassType ClassType() const;
	std::string UnitPortrait() const;
	std::string UnitModelName() const;
	std::string LobbyUnitModelName() const;
	std::vector<uint64_t> InitialSkillUids() const;

	/// Of the class.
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

	/// One for each class.
	std::vector<Ref<Object>> DecoClassMark;
	Ref<FitToChildText> DescText;

private:
	void SetClassDetailInfo();
};

} // namespace Tavro
