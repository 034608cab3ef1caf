#pragma once

#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Engine/Animation/Animator.h"
#include "Rules/Guides.h"

namespace Tavro {

/// A short-cut to a locked feature. It plays its unlock animation once, when the condition in the data is first met, and stays
/// unlocked afterwards.
///
/// An animator shows the states "Locked", "Unlocking" and "Unlocked"; without one, a locked object is inactive.
class TavroLockedShortCut : public TavroShortCut {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Trigger() override;
	/// Re-evaluates the lock. While locked, this happens every second.
	void Invalidate();
	/// Plays the unlocking animation, for checking a template.
	void Test() { SetState(AnimUnlocking); }
	bool IsLocked() const { return _locked; }
	/// The record that locks it; none when it is always open.
	const GameData::GameLockInfoSpec *GetGameLockInfo() const;
	std::string GameLockInfoUidStr() const;

	/// Hidden while it is locked.
	Ref<Object> RedDotBundle;
	/// The one on its own object, unless the template names another.
	Ref<Animator> StateAnimator;
	/// Selects the lock's record, if it has another tag than the short-cut.
	std::string GameLockInfoShortcutTag;
	/// One more condition, that the owner sets.
	bool ExternalConditionQualified = true;

private:
	static constexpr ParameterName AnimLocked = "Locked", AnimUnlocking = "Unlocking", AnimUnlocked = "Unlocked";

	const std::string &LockTag() const { return GameLockInfoShortcutTag.empty() ? ShortcutTag : GameLockInfoShortcutTag; }
	/// Reads the record and its condition: once, and again only when the owner has changed the tag.
	void Initialize();
	bool IsConditionMet();
	void SetLocked();
	void SetUnlocking();
	void SetUnlocked(ParameterName state = AnimUnlocked);
	/// False without an animator.
	bool SetState(ParameterName state);

	std::optional<std::string> _initializedTag;
	const GameData::GameLockInfoSpec *_spec = nullptr;
	std::optional<GuideCondition> _unlockCondition;
	bool _forceEnable = false, _locked = false;
};

} // namespace Tavro
