#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/Log/SkillLogNodes.h"

namespace Tavro {

/// Something that can write one floating text.
class ISctText {
public:
	virtual ~ISctText() = default;
	virtual void SetMessage(const SctMessageInfo &info) = 0;
};

/// The style of texts of these types. The `ISctText` that writes them is on the same object.
class SctUiInfo : public Component {
public:
	void Describe(Description &d) override;
	bool Has(SctMessageType type) const;

	std::vector<std::string> MessageTypes;
	/// Only for what happens to the own side.
	bool OfHeroes = false;
};

/// One floating combat text, returned to its pool when its time is over. It shows the one of its styles that matches the text's
/// type.
class SctUiMessage : public Component {
public:
	void Describe(Description &d) override;
	static constexpr const char *ResourcePath = "UI/Sct/UI_Sct_Message";

	void Init() { Clear(); }
	void Clear();
	void SetMessage(const SctMessageInfo &info, Callback<SctUiMessage &> onComplete);
	/// Activates the style for this type, or the default one. Absent when the template has neither.
	Ref<ISctText> GetSctUi(SctMessageType type);

	std::vector<Ref<SctUiInfo>> SctUiInfos;
	Ref<Object> DefaultMessage;
	float LifeTime = 3;
	SctMessageType Type() const { return _type; }

private:
	SctMessageType _type{};
	/// The life time is counted in ticks of this length, in seconds; the first tick is at the start.
	static constexpr float SctMessageTick = .5f;
	void Complete();

	Callback<SctUiMessage &> _onCompleteCallback;
};

} // namespace Tavro
