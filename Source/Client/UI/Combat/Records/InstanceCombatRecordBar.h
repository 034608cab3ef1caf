#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Leaves the current fight outside the adventure; while it is undecided, only after a confirmation.
void AskToLeaveFight();

/// Over a fight in a dungeon, in a rift or against the world boss: where it is, the way to its record and the way out.
class InstanceCombatRecordBar : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();
	void OnClickExpandButton();
	void OnClickExitButton() { AskToLeaveFight(); }
	void OnClickHelpButton();

	Ref<TavroText> StageName;
};

/// Over a duel, which has no record: only the way out.
class ArenaCombatRecordBar : public Component {
public:
	void Describe(Description &d) override;
	void OnClickExitButton() { AskToLeaveFight(); }
};

} // namespace Tavro
