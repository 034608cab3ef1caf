#include "HelpMessagePopup.h"

#include "Client/Managers/UIManager.h"

namespace Tavro {

DESCRIBE(HelpMessagePopup, Component, Title, NotiMessage, WarningMessage, WarningObject)

void HelpMessagePopup::Invalidate(const std::string &title, const std::string &help, const std::string &warning)
{
	Title.If([&](TavroText &label) { label.SetText(title); });
	NotiMessage->Hide();
	if(help.empty())
		return UIManager::Instance()->ClosePopup(Ref(Owner()));
	for(size_t start = 0; start < help.size();) {
		const size_t end = std::min(help.find('\n', start), help.size());
		std::string line = help.substr(start, end - start);
		start = end + 1;
		if(line.empty())
			continue;
		// Texts may mark their lines with arrows; the template has a bullet of its own.
		for(constexpr std::string_view mark = "▶"; const size_t at = line.find(mark) + 1;)
			line.erase(at - 1, mark.size());
		TavroText &paragraph = *Clone(NotiMessage, NotiMessage->Owner().Parent().Get());
		paragraph.Show();
		paragraph.SetText(TavroString::Trim(line));
	}
	WarningObject.If([&](Object &object) {
		object.SetActive(!warning.empty());
		object.PlaceLast();
	});
	WarningMessage.If([&](TavroText &label) { label.SetText(warning); });
}

} // namespace Tavro
