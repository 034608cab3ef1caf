#include "Utils/TavroColor.h"

#include "Utils/TavroString.h"
#include "Utils/Trunc.h"

namespace Tavro {

std::string TavroColor::GetHexString(float color)
{
	return TavroString::Format("{0:x2}", TruncTo<int>(color * 255));
}

std::string TavroColor::GetHexaDecimalCode(Color color)
{
	return TavroString::Format("{0:x2}{1:x2}{2:x2}", color.r, color.g, color.b);
}

std::string TavroColor::GetColoredText(Color color, std::string_view text)
{
	return "<color='#" + GetHexaDecimalCode(color) + "'>" + std::string(text) + "</color>";
}

} // namespace Tavro
