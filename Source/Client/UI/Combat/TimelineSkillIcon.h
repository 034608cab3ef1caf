#pragma once

#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// One skill on the record of a fight, with a bar as long as it took.
class TimelineSkillIcon : public Component {
public:
	void Describe(Description &d) override;

	void Init(const CombatRecordLogNode &logNode, Callback<const SkillActionLogNode &> callback);
	void Clear();
	void SetIcon(const std::string &iconName, bool skillCut);
	/// `castingTime`: in milliseconds.
	void SetCastingBar(float length, uint64_t castingTime);
	void SetChannelingBar(float length);
	void SetCancelCastingBar(float length);
	/// `size`: added to the bar's original width.
	void SetCastingBarSize(float size);
	/// Widens the bar by `expand` for the `timeGap` milliseconds since the last update, until the cast is over.
	void UpdateCastingBarSize(float expand, uint64_t timeGap);
	void SetComplete() { _isComplete = true; }
	void SetTimeText(const std::string &text);
	void OnClick();
	uint64_t LogTime() const { return _recordLogNode.LogTime; }
	std::string UidString() const { return _recordLogNode.UidString(); }

	Ref<TavroImage> SkillIcon, CastingBar, CancelCastingBar, ChannelingBar, SkillCutIcon;
	Ref<Object> BarsTrans;
	Ref<TavroText> TimeText;

private:
	void ShowBar(const Ref<TavroImage> &shown);

	CombatRecordLogNode _recordLogNode;
	Callback<const SkillActionLogNode &> _callback;
	float _sizeDeltaX = 0;
	uint64_t _castingTime = 0;
	bool _isComplete = false;
};

/// Where the skills and the bars of one unit lie on the record.
class TimelineAnchor : public Component {
public:
	void Describe(Description &d) override;
	Ref<Object> SkillAnchor() const { return SkillAnchorTrans ? SkillAnchorTrans : Ref<Object>(Owner()); }
	Ref<Object> BarAnchor() const { return BarAnchorTrans ? BarAnchorTrans : Ref<Object>(Owner()); }

	Ref<Object> SkillAnchorTrans, BarAnchorTrans;
};

} // namespace Tavro
