/*
 * Converts bytes to Base64 inside percent-encoded form text, and back. Decoding undoes the
 * percent-encoding first, drops whitespace, and then rejects whatever is not complete, correctly
 * padded Base64.
 */
#include "HttpConnection/WebText.h"

#include <openssl/evp.h>

#include <charconv>

namespace Tavro {

std::string ToFormValue(std::string_view text)
{
	static constexpr char digits[] = "0123456789ABCDEF";
	std::string result;
	result.reserve(text.size() + 16);
	for(const char letter : text) {
		// A plain char may be negative, and its shifted value would then index outside the digits.
		// For '+', 0x2B, the digits are 2 and 11, giving "%2B".
		const auto byte = static_cast<unsigned char>(letter);
		if(('a' <= letter && letter <= 'z') || ('A' <= letter && letter <= 'Z') || ('0' <= letter && letter <= '9') ||
		   letter == '-' || letter == '_' || letter == '.' || letter == '~')
			result += letter;
		else
			result.append({'%', digits[byte >> 4], digits[byte & 15]});
	}
	return result;
}

std::string ToWebText(std::string_view bytes)
{
	// Every three bytes, rounded up, become four characters, and EVP_EncodeBlock adds a
	// terminating zero: 4 bytes need 9 characters here, and the resize leaves 8.
	std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
	text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char *>(text.data()),
	                                   reinterpret_cast<const unsigned char *>(bytes.data()), int(bytes.size()))));
	return ToFormValue(text);
}

std::optional<std::string> FromWebText(std::string_view text)
{
	std::string base64;
	base64.reserve(text.size());
	// A bare '+' means a space in form text, so a Base64 plus sign has to arrive as "%2B". A '%'
	// without two hex digits is kept and makes the decoding fail.
	for(size_t i = 0; i < text.size(); ++i) {
		unsigned code = 0;
		if(text[i] == '%' && i + 2 < text.size() &&
		   std::from_chars(&text[i + 1], &text[i + 1] + 2, code, 16).ptr == &text[i + 1] + 2) {
			base64 += char(code);
			i += 2;
		}
		else
			base64 += text[i] == '+' ? ' ' : text[i];
	}
	std::erase_if(base64, [](char letter) { return letter == ' ' || ('\t' <= letter && letter <= '\r'); });
	// EVP_DecodeBlock turns padding into zero bytes, which are cut off at the end: "QQ==" decodes
	// to three bytes, of which one remains.
	const size_t padding = base64.ends_with("==") ? 2 : base64.ends_with('=');
	std::string bytes(base64.size() / 4 * 3, 0);
	if(base64.size() % 4 || base64.find('=') < base64.size() - padding ||
	   EVP_DecodeBlock(reinterpret_cast<unsigned char *>(bytes.data()), reinterpret_cast<const unsigned char *>(base64.data()),
	                   int(base64.size())) < 0)
		return {};
	return bytes.substr(0, bytes.size() - padding);
}

} // namespace Tavro
