#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Object.h"
#include "GameDataManager/Tables/Key.h"

namespace Tavro {

class Animator;
class CurrencyButton;
class TavroText;

/// The base of the refinery's three workbenches. The popup lays pieces on one; it shows what the work costs, asks the server
/// for it, and tells the popup when it is done.
class Anvil : public Component {
public:
	void Describe(Description &d) override;

	/// Clears the selection.
	virtual void ClearWorkbench() = 0;

	/// What to do, while nothing is chosen.
	Ref<TavroText> GuideText;
	Ref<CurrencyButton> OkButton;
	/// Blocks input from the press until the answer.
	Ref<Object> Blocker;

protected:
	/// All three move by one animator.
	void SetAnimator(Ref<Animator> animator);
	void Animate(const char *trigger);
	/// In place of the button.
	void ShowGuide(Key key);
	static void ShowInfo(const Record<DBEquip> &equip);

	Errand _work;

private:
	Ref<Animator> _animator;
};

} // namespace Tavro
