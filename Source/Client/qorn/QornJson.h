#pragma once

#include "Client/qorn/Records.h"

#include <nlohmann/json.hpp>

// The JSON dialect of the platform's native side, and its conversion to records.

namespace Tavro::Qorn {

using Json = nlohmann::ordered_json;
using Text = const std::string &;

/// Strings are not unescaped: receipts and tokens must reach the game server unchanged. Null for invalid JSON.
Json Parse(std::string_view text);
/// The inverse of `Parse`.
std::string RawText(const Json &json);
/// Serializes a call, escaping its strings.
std::string Print(const Json &json);
/// A text that its caller has escaped already.
Json Escaped(std::string_view text);
/// Null when there is no such member.
const Json &At(const Json &object, std::string_view key);
std::string Without(char letter, std::string text);
/// Converts ASCII letters to upper case.
std::string Upper(std::string text);
std::string Lower(std::string text);

template <class E> std::string Name(E member)
{
	return NamesOf<E>().NameOf(int(member));
}
/// The enumeration member with exactly this name.
template <class E> std::optional<E> Member(std::string_view name)
{
	const auto value = NamesOf<E>().Parse(name, false);
	return value && Name(E(*value)) == name && Name(E(*value)) != std::to_string(*value) ? std::optional(E(*value))
	                                                                                     : std::nullopt;
}

/// A missing value, or one of another type, leaves `to` unchanged. Records with special rules have an overload.
template <class T> void Read(const Json &from, T &to);
void Read(const Json &from, AccountV2::PlayerInfo &to);
void Read(const Json &from, StoreV2Type &to);
void Read(const Json &from, std::optional<StoreV2Receipt> &to);
/// None for a receipt of no store.
std::optional<StoreV2Receipt> StoreV2ReceiptJsonTo4Receipt(const Json &json);

template <class T> T Value(const Json &from, T fallback = {})
{
	Read(from, fallback);
	return fallback;
}

/// False when there was nothing to read.
template <class T> bool ReadFields(const Json &from, T &record)
{
	record.Fields([&](std::string_view key, auto &field) { Read(At(from, key), field); });
	return from.is_object() && !from.empty();
}

template <class T> void Read(const Json &from, T &to)
{
	if constexpr(std::is_same_v<T, Json>)
		to = from;
	else if constexpr(std::is_same_v<T, std::string>)
		to = from.is_string() ? from.get<T>() : to;
	else if constexpr(std::is_same_v<T, bool>)
		to = from.is_boolean() ? from.get<T>() : to;
	else if constexpr(std::is_floating_point_v<T>)
		to = from.is_number() ? from.get<T>() : to;
	else if constexpr(std::is_integral_v<T>)
		to = from.is_number_integer() ? from.get<T>() : to;
	else if constexpr(std::is_enum_v<T>)
		to = from.is_string() ? Member<T>(from.get<std::string>()).value_or(to) : T(Value(from, int(to)));
	else if constexpr(requires { to.has_value(); }) {
		if(from.is_object() && !from.empty())
			Read(from, to.emplace());
	}
	else if constexpr(requires { typename T::mapped_type; }) {
		if constexpr(std::is_same_v<typename T::key_type, std::string>)
			if(from.is_object())
				for(const auto &[key, value] : from.items())
					Read(value, to[key]);
	}
	else if constexpr(requires { to.emplace_back(); }) {
		if(from.is_array())
			for(const Json &element : from)
				Read(element, to.emplace_back());
	}
	else
		ReadFields(from, to);
}

template <class T> Json ToJson(T value)
{
	if constexpr(std::is_enum_v<T>)
		return Name(value);
	else if constexpr(std::is_constructible_v<Json, T>)
		return value;
	else if constexpr(requires { value.begin(); }) {
		Json list = Json::array();
		for(const auto &element : value)
			if constexpr(requires { element.second; })
				list.push_back(ToJson(element.second));
			else
				list.push_back(ToJson(element));
		return list;
	}
	else {
		Json object = Json::object();
		value.Fields([&](const char *key, const auto &field) { object[key] = ToJson(field); });
		return object;
	}
}

/// A record for the log: "Account { vid = 1, uid = 2, did = 3 }" and a line feed. Records with another form have an overload.
template <class T> std::string toString(const T &record);
std::string toString(const RemotePush &push);
std::string toString(const StoreV2Product &product);
std::string toString(const StoreV2Receipt &receipt);

/// What follows the opening brace of a record's text: these fields in this order, or else all of them.
template <class T> std::string ListFields(T record, std::vector<std::string_view> shown = {})
{
	if(shown.empty())
		record.Fields([&](std::string_view key, const auto &) { shown.push_back(key); });
	std::map<std::string_view, std::string> values;
	record.Fields([&]<class Field>(std::string_view key, const Field &field) {
		if constexpr(requires { Field::RecordName; })
			values[key] = toString(field);
		else
			values[key] = Value(ToJson(field), RawText(ToJson(field)));
	});
	std::string text;
	for(const std::string_view key : shown)
		text.append(text.empty() ? "" : ", ").append(key).append(" = ").append(values.at(key));
	return text + " }\n";
}

template <class T> std::string toString(const T &record)
{
	return std::string(T::RecordName) + " { " + ListFields(record);
}

/// A list of numbers or texts as the native side wants it: texts, and null for none.
template <class T> Json TextList(const std::vector<T> &list)
{
	Json texts;
	for(const T &element : list)
		if constexpr(std::is_integral_v<T>)
			texts.push_back(std::to_string(element));
		else
			texts.push_back(element);
	return texts;
}

} // namespace Tavro::Qorn
