#pragma once

#include "Client/UI/Combat/SctUiMessage.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// A floating combat text (SCT), animated by a clip.
class SctText : public Component, public ISctText {
public:
	void Describe(Description &d) override;
	void SetMessage(const SctMessageInfo &info) override;

	Ref<TavroText> MainText, OverlayText;
};

/// Templates use this name for labels that were made for another text renderer. It behaves the same.
class SctMeshProText : public SctText {
public:
	void Describe(Description &d) override;
};

/// A line that rises and fades, with the picture of what it is about: a skill and the relic behind it, gold, experience.
class SctMessage : public Component, public ISctText {
public:
	void Describe(Description &d) override;
	void Init() { Clear(); }
	void Clear();
	void SetMessage(const SctMessageInfo &info) override;

	Ref<Object> Group, RelicGo;
	Ref<TavroImage> Icon, RelicIcon;
	Ref<TavroText> MainMessage;
	/// How far it rises in its life, which is in seconds.
	float MoveY = 90, LifeTime = 2;

private:
	static constexpr float Tick = .05f;
	void Rise();
	static void SetIcon(const Ref<TavroImage> &icon, const std::string &iconName, float size);

	float _remainedTime = 0;
};

} // namespace Tavro
