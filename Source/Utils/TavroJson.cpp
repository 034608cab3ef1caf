#include "Utils/TavroJson.h"

#include <nlohmann/json.hpp>

namespace Tavro {

namespace {

using Json = nlohmann::json;

const Json *Find(const Json &json, std::string_view key)
{
	const auto found = json.find(key);
	return found == json.end() ? nullptr : &*found;
}

/// What `test` says about the value under the key; false when there is none.
bool Test(const Json &json, std::string_view key, bool (*test)(const Json &))
{
	const Json *value = Find(json, key);
	return value && test(*value);
}

/// A whole number that T can hold, or the fall-back.
template <class T> T Whole(const Json &token, T fallback)
{
	if(token.is_number_unsigned())
		return std::in_range<T>(token.get<uint64_t>()) ? static_cast<T>(token.get<uint64_t>()) : fallback;
	return token.is_number_integer() && std::in_range<T>(token.get<int64_t>()) ? static_cast<T>(token.get<int64_t>()) : fallback;
}

/// `read` turns an element into one of the list, or leaves it out.
template <class T> TavroJson::List<T> Collect(const Json *array, std::optional<T> (*read)(const Json &))
{
	if(!array || !(array->is_array() || array->is_null()))
		return {};
	std::vector<T> list;
	for(const auto &element : *array) {
		if(auto value = read(element))
			list.push_back(*std::move(value));
	}
	return list;
}

const Json *OnlyArray(const Json &json)
{
	return json.is_array() ? &json : nullptr;
}

template <class T> std::optional<T> NotMinusOne(const Json &token)
{
	T value = -1;
	if constexpr(std::is_integral_v<T>)
		value = Whole<T>(token, -1);
	else if(token.is_number_float())
		value = token.get<T>();
	return value == -1 ? std::nullopt : std::optional(value);
}

} // namespace

bool TavroJson::IsValid(const Json &json, std::string_view key)
{
	return Find(json, key);
}

bool TavroJson::IsValidString(const Json &json, std::string_view key)
{
	return Test(json, key, IsValidString);
}

bool TavroJson::IsValidBool(const Json &json, std::string_view key)
{
	return Test(json, key, IsValidBool);
}

bool TavroJson::IsValidInt(const Json &json, std::string_view key)
{
	return Test(json, key, IsValidInt);
}

bool TavroJson::IsValidFloat(const Json &json, std::string_view key)
{
	return Test(json, key, IsValidFloat);
}

bool TavroJson::IsValidString(const Json &token)
{
	return token.is_string() || token.is_null();
}

bool TavroJson::IsValidBool(const Json &token)
{
	return token.is_boolean();
}

bool TavroJson::IsValidInt(const Json &token)
{
	return token.is_number_integer();
}

bool TavroJson::IsValidFloat(const Json &token)
{
	return token.is_number_float();
}

std::optional<std::string> TavroJson::ParseString(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value ? ParseString(*value) : std::nullopt;
}

bool TavroJson::ParseBool(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value && value->is_boolean() && value->get<bool>();
}

int TavroJson::ParseInt(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value ? ParseInt(*value) : -1;
}

int64_t TavroJson::ParseLong(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value ? Whole<int64_t>(*value, 0) : 0;
}

float TavroJson::ParseFloat(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value ? ParseFloat(*value) : -1;
}

double TavroJson::ParseDouble(const Json &json, std::string_view key)
{
	return IsValidDouble(json, key) ? Find(json, key)->get<double>() : 0;
}

std::optional<std::string> TavroJson::ParseString(const Json &token)
{
	return token.is_string() ? std::optional(token.get<std::string>()) : std::nullopt;
}

int TavroJson::ParseInt(const Json &token)
{
	return Whole<int>(token, -1);
}

int64_t TavroJson::ParseLong(const Json &token)
{
	return Whole<int64_t>(token, -1);
}

float TavroJson::ParseFloat(const Json &token)
{
	return static_cast<float>(ParseDouble(token));
}

double TavroJson::ParseDouble(const Json &token)
{
	return token.is_number_float() ? token.get<double>() : -1;
}

TavroJson::List<int> TavroJson::ParseArrayInt(const Json &json, std::string_view key)
{
	return Collect<int>(Find(json, key), NotMinusOne);
}

TavroJson::List<int64_t> TavroJson::ParseArrayLong(const Json &json, std::string_view key)
{
	return Collect<int64_t>(Find(json, key), NotMinusOne);
}

TavroJson::List<float> TavroJson::ParseArrayFloat(const Json &json, std::string_view key)
{
	return Collect<float>(Find(json, key), NotMinusOne);
}

TavroJson::List<double> TavroJson::ParseArrayDouble(const Json &json, std::string_view key)
{
	return Collect<double>(Find(json, key), NotMinusOne);
}

TavroJson::List<std::string> TavroJson::ParseArrayString(const Json &json, std::string_view key)
{
	return Collect<std::string>(Find(json, key), ParseString);
}

TavroJson::Json TavroJson::ParseArray(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	if(value && value->is_null())
		return Json::array();
	return value && value->is_array() ? *value : Json();
}

TavroJson::List<int> TavroJson::ParseArrayInt(const Json &json)
{
	return Collect<int>(OnlyArray(json), [](const Json &token) {
		const int64_t value = ParseLong(token);
		return value < 0 ? std::nullopt : std::optional(static_cast<int>(value));
	});
}

TavroJson::List<int64_t> TavroJson::ParseArrayLong(const Json &json)
{
	return Collect<int64_t>(OnlyArray(json), [](const Json &token) {
		const int64_t value = ParseLong(token);
		return value < 0 ? std::nullopt : std::optional(value);
	});
}

TavroJson::List<float> TavroJson::ParseArrayFloat(const Json &json)
{
	return Collect<float>(OnlyArray(json), [](const Json &token) {
		return token.is_number_float() ? std::optional(token.get<float>()) : std::nullopt;
	});
}

TavroJson::List<std::string> TavroJson::ParseArrayString(const Json &json)
{
	return Collect<std::string>(OnlyArray(json), ParseString);
}

const TavroJson::Json *TavroJson::ParseObject(const Json &json, std::string_view key)
{
	const Json *value = Find(json, key);
	return value && value->is_object() ? value : nullptr;
}

std::string TavroJson::SerializeObject(const Json &value)
{
	return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

TavroJson::Json TavroJson::DeserializeObject(std::string_view jsonStr)
{
	return Json::parse(jsonStr);
}

} // namespace Tavro
