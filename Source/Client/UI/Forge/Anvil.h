#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Object.h"
#include "GameDataManager/Tables/Key.h"

namespace Tavro {

class Animator;
class CurrencyButton;
class TavroText;

/// The base of the refinery's three workbenches. A workbench shows the pieces that the popup selects and what the operation
/// costs, sends the request, and reports the result to the popup.
class Anvil : public Component {
public:
	void Describe(Description &d) override;

	/// Clears the selection.
	virtual void ClearWorkbench() = 0;

	/// The instruction shown while nothing is selected.
	Ref<TavroText> GuideText;
	Ref<CurrencyButton> OkButton;
	/// Blocks input from the press until the answer.
	Ref<Object> Blocker;

protected:
	/// All three workbenches share one animator.
	void SetAnimator(Ref<Animator> animator);
	void Animate(const char *trigger);
	/// Shows an instruction instead of the button.
	void ShowGuide(Key key);
	static void ShowInfo(const Record<DBEquip> &equip);

	Errand _work;

private:
	Ref<Animator> _animator;
};

} // namespace Tavro
