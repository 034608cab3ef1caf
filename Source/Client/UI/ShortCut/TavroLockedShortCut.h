#pragma once

#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Rules/Guides.h"

namespace Tavro {

/// A short-cut to a feature that the player does not have yet. It opens once, before his eyes, when the condition in the
/// data is met for the first time; from then on it is simply there.
///
/// An animator on its object shows the states "Locked", "Unlocking" and "Unlocked"; without one, what is locked is gone.
class TavroLockedShortCut : public TavroShortCut {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Trigger() override;
	/// Looks again. While it is locked, it does so every second.
	void Invalidate();
	bool IsLocked() const { return _locked; }
	/// The record that locks it; none when it is always open.
	const GameData::GameLockInfoSpec *GetGameLockInfo() const;
	std::string GameLockInfoUidStr() const;

	/// Hidden while it is locked.
	Ref<Object> RedDotBundle;
	/// Names the record, when the tag does not.
	std::string GameLockInfoShortcutTag;
	/// One more condition, that the owner sets.
	bool ExternalConditionQualified = true;

private:
	void Show(bool locked, const char *state);
	static bool IsForcedOpen();

	bool _locked = false;
};

} // namespace Tavro
