#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// A toast: a short message that appears for a moment.
class ToastPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFixedStep() override;

	void Invalidate(const std::string &message, float duration);
	/// Relative to its place in the template, upwards.
	void SetPositionY(float posY);
	virtual void ClosePopup();
	virtual void SetText(const std::string &text);
	virtual std::string PopupSoundKey() const { return {}; }

	static constexpr float DefaultDuration = 2;

	Ref<TavroText> Message;
	/// The part that `SetPositionY` moves.
	Ref<Object> MessageGroupTrans;

private:
	float _elapse = 0, _duration = DefaultDuration;
	bool _isLeaving = false;
};

/// A toast that later toasts do not replace.
class StayingToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
};

/// A toast for events in the party.
class PartyToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
};

class LevelUpToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
};

/// A toast for a gain of combat points.
class CombatPointToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
	void Invalidate(int64_t combatPointDelta, int64_t mythrilBonusDelta, float duration);
	std::string PopupSoundKey() const override { return "Snd_UI_Popup_StatIncrease"; }

	Ref<Object> CombatPointGroup, MythrilBonusGroup;
	Ref<TavroText> MythrilBonus;
};

NAMED_ENUM(RibbonToastPopupType, AutoHunting = 0, Mission = 1, Achievement = 2)

/// Something has been achieved: a ribbon at the top, with the emblem of its kind.
class RibbonToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
	void Invalidate(const std::string &message, RibbonToastPopupType type, float duration);
	std::string PopupSoundKey() const override { return "Snd_UI_Popup01"; }

	/// One icon for each `RibbonToastPopupType`, in the order of their values.
	std::vector<Ref<Object>> RibbonTypeIcons;
};

} // namespace Tavro
