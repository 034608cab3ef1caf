#pragma once

#include "GameLogic/Log/Record.h"
#include "Utils/TavroString.h"

#include <google/protobuf/message.h>

#include <charconv>

namespace Tavro {

/// Fills a record of the combat protocol from a message of the game server. Their field names match except for upper and lower
/// case. Fields that the message lacks keep their values.
struct MessageRecordReader {
	const google::protobuf::Message &In;

	void operator()(auto &value, const char *name)
	{
		std::string lower = name;
		for(char &letter : lower)
			letter = letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter;
		if(const auto *field = In.GetDescriptor()->FindFieldByLowercaseName(lower))
			Get(*field, value);
	}
	void Local(auto &value, const char *name) { (*this)(value, name); }
	void Again(auto &) {}
	void Utf8(std::string &text, const char *name) { (*this)(text, name); }

private:
	using Field = google::protobuf::FieldDescriptor;

	/// Reads a number or a text, converting between them if needed. `index` is -1 for a field that isn't repeated.
	template <class T> void GetValue(const Field &field, int index, T &value)
	{
		const auto &reflection = *In.GetReflection();
		const auto put = [&value](auto number) {
			if constexpr(std::is_same_v<T, std::string>)
				value = std::to_string(number);
			else
				value = T(number);
		};
		const auto get = [&](auto single, auto repeated) {
			return index < 0 ? (reflection.*single)(In, &field) : (reflection.*repeated)(In, &field, index);
		};
		using Reflection = google::protobuf::Reflection;
		switch(field.cpp_type()) {
		case Field::CPPTYPE_INT32:
			return put(get(&Reflection::GetInt32, &Reflection::GetRepeatedInt32));
		case Field::CPPTYPE_INT64:
			return put(get(&Reflection::GetInt64, &Reflection::GetRepeatedInt64));
		case Field::CPPTYPE_UINT32:
			return put(get(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32));
		case Field::CPPTYPE_UINT64:
			return put(get(&Reflection::GetUInt64, &Reflection::GetRepeatedUInt64));
		case Field::CPPTYPE_STRING: {
			const std::string text = get(&Reflection::GetString, &Reflection::GetRepeatedString);
			if constexpr(std::is_same_v<T, std::string>)
				value = text;
			else
				std::from_chars(text.data(), text.data() + text.size(), value);
			return;
		}
		default:
			return;
		}
	}
	template <class T> void Get(const Field &field, T &value)
	{
		const auto &reflection = *In.GetReflection();
		const bool isMessage = field.cpp_type() == Field::CPPTYPE_MESSAGE;
		if constexpr(std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
			if(!field.is_repeated() && !isMessage)
				GetValue(field, -1, value);
		}
		else if constexpr(requires { value.get(); }) {
			if(isMessage && !field.is_repeated() && reflection.HasField(In, &field)) {
				value = std::make_shared<typename T::element_type>();
				Get(field, *value);
			}
		}
		else if constexpr(requires { value.emplace_back(); }) {
			value.clear();
			for(int i = 0; field.is_repeated() && i < reflection.FieldSize(In, &field); ++i)
				if constexpr(RecordType<typename T::value_type>) {
					MessageRecordReader reader{reflection.GetRepeatedMessage(In, &field, i)};
					value.emplace_back().Fields(reader);
				}
				else
					GetValue(field, i, value.emplace_back());
		}
		else if constexpr(RecordType<T>) {
			if(isMessage && !field.is_repeated()) {
				MessageRecordReader reader{reflection.GetMessage(In, &field)};
				value.Fields(reader);
			}
		}
	}
};

/// Converts a game server message to a combat record: FromMessage<SharedMemberInfo>(memberInfo).
template <RecordType T> T FromMessage(const google::protobuf::Message &message)
{
	T record;
	MessageRecordReader reader{message};
	record.Fields(reader);
	return record;
}

} // namespace Tavro
