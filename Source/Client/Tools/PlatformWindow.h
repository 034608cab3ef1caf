#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// A view of the publisher's platform, which covers the game as on a phone. A desktop has only a stand-in for the platform, so it
/// shows what the view is, and a button for each way out of it.
class PlatformWindow : public Component {
public:
	void Describe(Description &d) override;

	using Choose = std::function<void(size_t)>;

	static void Open(const std::string &title, const std::vector<std::string> &buttons, Choose choose);

private:
	void Draw();

	std::string _title;
	std::vector<std::string> _buttons;
	Choose _choose;
};

} // namespace Tavro
