#pragma once

#include "GameLogic/ObjectId.h"
#include "Utils/PacketReader.h"
#include "Utils/PacketWriter.h"

#include <concepts>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace Tavro {

/// The base of all records of the combat protocol. A record lists its fields once, in the order in which they are serialized:
///
///     struct SharedRelicInfo : TavroSharedObject {
///         std::string characterId; uint64_t baseUid = 0;
///         void Fields(auto &a) { TavroSharedObject::Fields(a); FIELD(characterId); FIELD(baseUid); }
///     };
///
/// The visitor `a` writes them, reads them or converts them to JSON:
///     a(x), a(x, "x")   a field, and its name in JSON
///     a.Local(x, "x")   a field that is only in JSON
///     a.Again(x)        a field that is serialized a second time, and not in JSON
///     a.Utf8(x)         a text that is serialized as a list of UTF-8 bytes
/// A serialized record begins with an int32 1; a 0 in its place marks an absent record.
struct TavroSerializable {};
#define FIELD(name) a(name, #name)

template <class Writer> struct BasicRecordWriter;
template <class Reader> struct BasicRecordReader;
// For the binary form in which records are sent.
using RecordWriter = BasicRecordWriter<PacketWriter>;
using RecordReader = BasicRecordReader<PacketReader>;

template <class T>
concept RecordType = std::derived_from<T, TavroSerializable>;
/// A group of fields without the leading int32, such as a position.
template <class T>
concept FieldGroup = std::is_class_v<T> && !RecordType<T> && requires(T & t, RecordWriter &a)
{
	t.Fields(a);
};

/// Visits the fields of a record and writes them.
template <class Writer> struct BasicRecordWriter {
	Writer &Out;

	template <class T> void operator()(const T &field, const char * = nullptr) { Put(field); }
	void Local(const auto &, const char *) {}
	void Again(const auto &field) { Put(field); }
	void Utf8(const std::string &text, const char * = nullptr)
	{
		Out.Write(std::span(reinterpret_cast<const uint8_t *>(text.data()), text.size()));
	}

	template <class T>
	requires std::is_arithmetic_v<T>
	void Put(T value) { Out.Write(value); }
	template <class T>
	requires std::is_enum_v<T>
	void Put(T value) { Out.WriteEnum(value); }
	void Put(const std::string &text) { Out.Write(std::string_view(text)); }
	void Put(const ObjectId &id)
	{
		char text[ObjectId::LongestText];
		if(id.Class() == ObjectClass::Foreign)
			Put(id.Text());
		else
			Out.Write(id.Text(text));
	}
	template <FieldGroup T> void Put(const T &group) { const_cast<T &>(group).Fields(*this); }
	template <RecordType T> void Put(const T &record)
	{
		Out.Write(int32_t(1));
		const_cast<T &>(record).Fields(*this); // one function serves reading and writing
	}
	template <class T> void Put(const std::vector<T> &list)
	{
		Out.Write(int32_t(list.size()));
		for(const T &element : list)
			Put(element);
	}
	template <RecordType T> void Put(const std::shared_ptr<T> &record)
	{
		if(record)
			Put(*record);
		else
			Out.Write(int32_t(0));
	}
};

/// Visits the fields of an empty record and fills them.
template <class Reader> struct BasicRecordReader {
	Reader &In;

	template <class T> void operator()(T &field, const char * = nullptr) { Get(field); }
	void Local(auto &, const char *) {}
	void Again(auto &field) { Get(field); }
	void Utf8(std::string &text, const char * = nullptr)
	{
		std::vector<uint8_t> bytes;
		In.Read(bytes);
		text.assign(bytes.begin(), bytes.end());
	}

	/// False when the stream marks the record as absent.
	template <RecordType T> bool Read(T &record)
	{
		int32_t isPresent = 0;
		In.Read(isPresent);
		if(isPresent)
			record.Fields(*this);
		return isPresent;
	}

	template <class T>
	requires std::is_arithmetic_v<T>
	void Get(T &value) { In.Read(value); }
	template <class T>
	requires std::is_enum_v<T>
	void Get(T &value) { In.ReadEnum(value); }
	void Get(std::string &text) { In.Read(text); }
	void Get(ObjectId &id)
	{
		// A step has very many ids, so the buffer for their texts is reused.
		thread_local std::string text;
		In.Read(text);
		id = ObjectId(text);
	}
	template <FieldGroup T> void Get(T &group) { group.Fields(*this); }
	template <RecordType T> void Get(T &record) { Read(record); }
	/// The peer's count is not trusted, so no memory is reserved from it: a count beyond the data fails at the first missing
	/// element.
	template <class T> void Get(std::vector<T> &list)
	{
		int32_t count = 0;
		for(In.Read(count); count > 0; --count) {
			T element{};
			if constexpr(RecordType<T>) {
				if(!Read(element))
					continue;
			}
			else
				Get(element);
			list.push_back(std::move(element));
		}
	}
	template <RecordType T> void Get(std::shared_ptr<T> &record)
	{
		record = std::make_shared<T>();
		if(!Read(*record))
			record = nullptr;
	}
};

/// The lists in records, serialized as a count and the elements.
template <RecordType T> using TavroList = std::vector<T>;
using TavroIntList = std::vector<int32_t>;
using TavroUlongList = std::vector<uint64_t>;
using TavroStringList = std::vector<ObjectId>;

template <RecordType T> void Serialize(const T &record, PacketWriter &out)
{
	RecordWriter{out}(record);
}
/// False when the stream marks the record as absent.
template <RecordType T> bool DeSerialize(T &record, PacketReader &in)
{
	return RecordReader{in}.Read(record);
}

} // namespace Tavro
