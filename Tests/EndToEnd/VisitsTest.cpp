#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Visit.h"

#include "Client/Game/User/Settings/SettingManager.h"

namespace Tavro {
namespace {

/// The English ones are drawn, at the window's size.
struct EveryVisit : testing::WithParamInterface<std::pair<std::string, std::string>>, VisitTest {
	EveryVisit() : VisitTest(GetParam().second == "en" ? (BuildFolder() / "pictures" / GetParam().first).string() : "") {}
};

TEST_P(EveryVisit, Fits)
{
	SettingManager::Instance().SetCurrentLanguage(GetParam().second);
	Visits().at(GetParam().first)(Player);
}

auto InEveryLanguage()
{
	std::vector<std::pair<std::string, std::string>> all;
	for(const auto &[name, play] : Visits())
		for(const std::string_view language : SettingManager::SupportLanguages)
			all.emplace_back(name, language);
	return all;
}

INSTANTIATE_TEST_SUITE_P(, EveryVisit, testing::ValuesIn(InEveryLanguage()),
                         [](const auto &test) { return test.param.first + "_" + test.param.second; });

} // namespace
} // namespace Tavro
