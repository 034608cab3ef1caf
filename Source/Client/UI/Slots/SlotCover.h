#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Lies over a slot that can't be used, and may say why.
class SlotCover : public Component {
public:
	void Describe(Description &d) override;

	virtual void Clear() { ShowCover(false); }
	virtual void SetCoverText(const std::string &text);
	void SetCoverText(const std::string &text, Color color);
	virtual void ShowCover(bool show) { Owner().SetActive(show); }

	Ref<TavroImage> Cover;
	Ref<TavroText> CoverText;
};

} // namespace Tavro
