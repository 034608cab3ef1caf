#pragma once

#include "GameLogic/Log/Record.h"
#include "Utils/Trunc.h"

#include <nlohmann/json.hpp>

namespace Tavro {

/// Visits a record's fields and puts them into a JSON object under their names. When two fields have the same name, the later
/// one is kept.
struct RecordJsonWriter {
	nlohmann::ordered_json &Out;

	void operator()(const auto &field, const char *name) { Out[name] = ToJson(field); }
	void Local(const auto &field, const char *name) { Out[name] = ToJson(field); }
	void Again(const auto &) {}
	void Utf8(const std::string &text, const char *name) { Out[name] = text; }

	template <class T> static nlohmann::ordered_json ToJson(const T &value)
	{
		if constexpr(std::is_enum_v<T>)
			return int32_t(value);
		else if constexpr(std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
			return value;
		else if constexpr(std::is_same_v<T, ObjectId>)
			return value.Text();
		else if constexpr(requires { value.get(); })
			return value ? ToJson(*value) : nullptr;
		else if constexpr(requires { value.begin(); }) {
			nlohmann::ordered_json list = nlohmann::ordered_json::array();
			for(const auto &element : value)
				list.push_back(ToJson(element));
			return list;
		}
		else {
			nlohmann::ordered_json object = nlohmann::ordered_json::object();
			RecordJsonWriter writer{object};
			const_cast<T &>(value).Fields(writer);
			return object;
		}
	}
};

/// Fills a record from a JSON object. Unknown keys are ignored, and a null leaves the field unchanged. Throws a
/// nlohmann::json::exception for a value of the wrong type.
struct RecordJsonReader {
	const nlohmann::json &In;

	void operator()(auto &field, const char *name)
	{
		const auto found = In.find(name);
		if(found != In.end() && !found->is_null())
			FromJson(*found, field);
	}
	void Local(auto &field, const char *name) { (*this)(field, name); }
	void Again(auto &) {}
	void Utf8(std::string &text, const char *name) { (*this)(text, name); }

	template <class T> static void FromJson(const nlohmann::json &json, T &value)
	{
		if constexpr(std::is_enum_v<T>) {
			int32_t number = 0;
			FromJson(json, number);
			value = T(number);
		}
		else if constexpr(std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
			// A peer's number may be larger than any that the field holds.
			if constexpr(std::is_integral_v<T> && !std::is_same_v<T, bool>)
				if(json.is_number_float()) {
					value = TruncTo<T>(json.get<double>());
					return;
				}
			json.get_to(value);
		}
		else if constexpr(std::is_same_v<T, ObjectId>)
			value = ObjectId(json.get<std::string>());
		else if constexpr(requires { value.get(); }) {
			value = std::make_shared<typename T::element_type>();
			FromJson(json, *value);
		}
		else if constexpr(requires { value.begin(); }) {
			value.clear();
			for(const nlohmann::json &element : json)
				if(!element.is_null())
					FromJson(element, value.emplace_back());
		}
		else {
			if(!json.is_object())
				throw nlohmann::json::type_error::create(302, "a record is an object", &json);
			RecordJsonReader reader{json};
			value.Fields(reader);
		}
	}
};

/// The record as JSON, its fields in order.
nlohmann::ordered_json ToJson(const RecordType auto &record)
{
	return RecordJsonWriter::ToJson(record);
}
/// Throws a nlohmann::json::exception when the JSON doesn't fit the record.
template <RecordType T> T FromJson(const nlohmann::json &json)
{
	T record;
	RecordJsonReader::FromJson(json, record);
	return record;
}

} // namespace Tavro
