#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

/// How dangerous the dungeons of the party have become, and what that means.
class DangerGradeInfoPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();
	/// "Danger 3"
	static std::string GetDangerText();

	Ref<FitToChildText> DangerGrade;
};

} // namespace Tavro
