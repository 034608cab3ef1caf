#pragma once

#include "Client/UI/ShortCut/TavroShortCut.h"

namespace Tavro {

namespace GameData {
class GameLockInfoSpec;
}

/// A short-cut to a feature that the player does not have yet. It opens with a small show, once, when its condition is
/// first met before the player's eyes.
class TavroLockedShortCut : public TavroShortCut {
public:
	void Describe(Description &d) override;

	void Trigger() override;
	void Invalidate();
	bool IsLocked() const { return _locked; }
	/// Of the record that says when it opens; empty when there is none.
	std::string GameLockInfoUidStr() const;
	const GameData::GameLockInfoSpec *GetGameLockInfo() const;

	void OnEnable() override;

	/// Hidden while it is locked.
	Ref<Object> RedDotBundle;
	/// Names the record, when the tag does not.
	std::string GameLockInfoShortcutTag;
	/// A further condition, that the owner sets.
	bool ExternalConditionQualified = true;

private:
	bool _locked = false;
};

} // namespace Tavro
