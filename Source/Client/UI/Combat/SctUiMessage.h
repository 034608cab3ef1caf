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

/// The look that a text has when it is of one of these types. Its object has the `ISctText`.
class SctUiInfo : public Component {
public:
	void Describe(Description &d) override;
	bool Has(SctMessageType type) const;

	std::vector<std::string> MessageTypes;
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
	/// Shows this look alone. None when there is no such look and no default.
	Ref<ISctText> GetSctUi(SctMessageType type);

	std::vector<Ref<SctUiInfo>> SctUiInfos;
	Ref<Object> DefaultMessage;
	float LifeTime = 3;

private:
	/// Its life is counted in steps of so many seconds, the first of them at its beginning.
	static constexpr float SctMessageTick = .5f;
	void Complete();

	Callback<SctUiMessage &> _onCompleteCallback;
};

} // namespace Tavro
