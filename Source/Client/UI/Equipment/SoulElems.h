#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Component.h"

// The lines that tell of the soul in a piece of equipment. Each hides when it has nothing to tell; showing it again is
// left to its screen.

namespace Tavro {

class FitToChildren;
class Image;
class TavroImage;
class TavroText;
struct StatStruct;

/// What a dragon's soul is called.
class SoulNameElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t uid);

	Ref<TavroImage> GradeSymbol;
	Ref<TavroText> SoulName;
};

/// One skill that a soul lends; faint while it sleeps.
class SoulInfoElem : public Component {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(uint64_t soulUid, int level, bool active);
	void SetActive(bool active);

	Ref<Image> TagBG;
	Ref<TavroText> Tag, Description;
	Ref<FitToChildren> Fit;
};

/// The soul of one piece with both of its skills.
class SoulEquipPassiveElem : public Component {
public:
	void Describe(Description &d) override;
	/// False for a piece without one.
	bool Invalidate(const Record<DBEquip> &equip);

	Ref<SoulNameElem> SoulName;
	Ref<SoulInfoElem> MainSkillElem, SubSkillElem;
};

/// One stat that a lesser soul adds.
class SoulStat : public Component {
public:
	void Describe(Description &d) override;
	void InvalidateMonster(const StatStruct &stat);
	void InvalidateDragon(const StatStruct &stat);

	Ref<TavroImage> Symbol;
	Ref<TavroText> Title, Value;

private:
	void Show(const StatStruct &stat, bool hasSoul, GameData::SoulGradeType grade);
};

/// How much more mithril the hero finds for the souls that he wears.
class MythrilBonusElem : public Component {
public:
	void Describe(Description &d) override;
	/// This one also shows itself.
	void Invalidate();

	Ref<TavroText> BonusText, Desc;
};

/// Any effect that is always at work.
class PassiveEffectElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const std::string &title, const std::string &description, GameData::SoulGradeType grade = {});

	Ref<TavroImage> Symbol;
	Ref<TavroText> Title, Desc;
};

} // namespace Tavro
