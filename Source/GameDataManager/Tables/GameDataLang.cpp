/*
 * Rewrites named placeholders as numbered ones and builds a tagged and a plain text in one pass.
 * "Deals <b>{atk.1}</b>" gives "Deals <b>{0}</b>" and "Deals {0}", with "atk" and index 1 listed
 * as parameter 0.
 */
#include "GameDataManager/Tables/GameDataLang.h"

#include "Utils/TavroLog.h"
#include "Utils/Text.h"

#include <charconv>

namespace Tavro {

namespace {

/// Reads "atk" or "atk.1"; false when what follows the dot is no number.
bool ReadParam(std::string_view text, GameDataLang::ParamInfo &param)
{
	const size_t dot = text.find('.');
	param.ParamType = text.substr(0, dot);
	if(dot == text.npos)
		return true;
	// A second dot ends the number, so "atk.1.x" reads 1; without one, the oversized count takes
	// the rest.
	const std::string_view number = Trimmed(text.substr(dot + 1, text.find('.', dot + 1) - dot - 1));
	const char *const end = number.data() + number.size();
	const auto [last, error] = std::from_chars(number.data(), end, param.ParamIndex);
	// Requires the whole piece to be used, which rejects "1x".
	return error == std::errc() && last == end;
}

} // namespace

GameDataLang GameDataLang::Convert(std::string_view text)
{
	GameDataLang lang;
	lang.Result1.reserve(text.size());
	lang.Result2.reserve(text.size());
	const auto append = [&lang](std::string_view piece) {
		lang.Result1 += piece;
		lang.Result2 += piece;
	};
	bool inSegment = false, inTag = false;
	for(size_t i = 0; i < text.size(); ++i) {
		const char c = text[i];
		if(c == '{') {
			// The list's size before the push is the index that this parameter gets.
			append('{' + std::to_string(lang.ParamInfos.size()) + '}');
			const size_t close = text.find('}', i);
			if(close == text.npos)
				break;
			const std::string_view name = text.substr(i + 1, close - i - 1);
			ParamInfo param;
			if(!ReadParam(name, param)) {
				TavroLog::LogError("Invalid parameter '{0}' in '{1}'", name, text);
				break;
			}
			lang.ParamInfos.push_back(std::move(param));
			i = close;
			continue;
		}
		if(c == '|') {
			inSegment = !inSegment;
			continue;
		}
		// Set before the character is copied and cleared after it, so that both brackets count as
		// part of the tag.
		inTag = inTag || c == '<';
		lang.Result1 += c;
		if(inSegment || !inTag)
			lang.Result2 += c;
		inTag = inTag && c != '>';
	}
	return lang;
}

} // namespace Tavro
