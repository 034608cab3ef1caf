#pragma once

#include "Client/UI/Combat/UnitReferenceBehaviour.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Engine/UI/Label.h"

namespace Tavro {

/// Says who a unit is: its portrait, its name and level, and its class or, of a monster, its element.
class UnitBaseView : public UnitReferenceBehaviour {
public:
	void Describe(Description &d) override;

	virtual void Init() {}
	virtual void Clear();
	bool BindUnit(const ObjectId &unitId) override;
	void Invalidate() override;

	virtual void SetPortrait(const std::string &portraitName);
	/// A level of 0 leaves the label unchanged.
	virtual void SetLevel(uint32_t level);
	void SetName(const std::string &name);
	void SetUnitTypeIcon();

	Ref<TavroImage> Portrait, UnitTypeIcon;
	Ref<Label> NameText, LevelText;
};

} // namespace Tavro
