#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Stands beside a label and finds its text, by a key or, for a text that nobody has translated yet, from the template.
class TavroStyle : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	void RefreshTarget();
	/// `applyOnly`: only with a key.
	void UpdateUIText(bool applyOnly);
	std::string Text() const { return _text ? _text->Text() : std::string(); }

	std::string UidString;
	/// Counts before the key.
	uint64_t Uid = 0;
	/// The text of the template is final.
	bool Freeze = false;

private:
	Ref<Label> _text;
	Ref<TavroText> _tavroText;
};

} // namespace Tavro
