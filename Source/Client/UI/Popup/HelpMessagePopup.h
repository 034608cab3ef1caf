#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Explains something, one paragraph below the other.
class HelpMessagePopup : public Component {
public:
	void Describe(Description &d) override;

	/// One paragraph for each line of `help`. An empty text closes the popup at once.
	void Invalidate(const std::string &title, const std::string &help, const std::string &warning);

	/// The paragraphs are copies of `NotiMessage`, beside it.
	Ref<TavroText> Title, NotiMessage, WarningMessage;
	Ref<Object> WarningObject;
};

} // namespace Tavro
