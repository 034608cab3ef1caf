#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// Reads parameters from JSON in the data. A missing key or a wrong type is no exception: the result is -1, 0 or empty, depending
/// on the function. 5 is an integer and 5.0 a real number, and neither is read as the other.
class TavroJson {
public:
	using Json = nlohmann::json;
	template <class T> using List = std::optional<std::vector<T>>;

	static bool IsValid(const Json &json, std::string_view key);
	static bool IsValidString(const Json &json, std::string_view key);
	static bool IsValidBool(const Json &json, std::string_view key);
	static bool IsValidInt(const Json &json, std::string_view key);
	static bool IsValidLong(const Json &json, std::string_view key) { return IsValidInt(json, key); }
	static bool IsValidFloat(const Json &json, std::string_view key);
	static bool IsValidDouble(const Json &json, std::string_view key) { return IsValidFloat(json, key); }
	// Tests the value itself. Null counts as a string.
	static bool IsValidString(const Json &token);
	static bool IsValidBool(const Json &token);
	static bool IsValidInt(const Json &token);
	static bool IsValidLong(const Json &token) { return IsValidInt(token); }
	static bool IsValidFloat(const Json &token);
	static bool IsValidDouble(const Json &token) { return IsValidFloat(token); }

	static std::optional<std::string> ParseString(const Json &json, std::string_view key);
	static bool ParseBool(const Json &json, std::string_view key);
	static int ParseInt(const Json &json, std::string_view key);
	/// 0 when missing, unlike the overload for a token.
	static int64_t ParseLong(const Json &json, std::string_view key);
	static float ParseFloat(const Json &json, std::string_view key);
	/// 0 when missing, unlike the overload for a token.
	static double ParseDouble(const Json &json, std::string_view key);
	static std::optional<std::string> ParseString(const Json &token);
	static int ParseInt(const Json &token);
	static int64_t ParseLong(const Json &token);
	static float ParseFloat(const Json &token);
	static double ParseDouble(const Json &token);

	/// Lists skip elements of another type, and -1. Null gives an empty list.
	static List<int> ParseArrayInt(const Json &json, std::string_view key);
	static List<int64_t> ParseArrayLong(const Json &json, std::string_view key);
	static List<float> ParseArrayFloat(const Json &json, std::string_view key);
	static List<double> ParseArrayDouble(const Json &json, std::string_view key);
	static List<std::string> ParseArrayString(const Json &json, std::string_view key);
	/// The array as it is; null when the value is something else.
	static Json ParseArray(const Json &json, std::string_view key);
	/// This overload skips all negative integers, but no real numbers.
	static List<int> ParseArrayInt(const Json &json);
	static List<int64_t> ParseArrayLong(const Json &json);
	static List<float> ParseArrayFloat(const Json &json);
	static List<std::string> ParseArrayString(const Json &json);

	/// Null when the value isn't an object.
	static const Json *ParseObject(const Json &json, std::string_view key);

	static std::string SerializeObject(const Json &value);
	/// Throws nlohmann::json::exception on a broken text. `.get<T>()` makes a T of the result.
	static Json DeserializeObject(std::string_view jsonStr);
};

} // namespace Tavro
