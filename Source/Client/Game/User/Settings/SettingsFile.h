#pragma once

#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

#include <charconv>

namespace Tavro {

/// The path of a settings file; empty when there is no data folder, or when the id (which comes from the server) would escape it.
std::string SettingsPath(std::string_view id, std::string_view filename);
/// The text in the file; nothing when there is none, or none that can be read.
std::optional<std::string> ReadSettings(const std::string &path);
/// Writes atomically; false when it could not.
bool WriteSettings(const std::string &path, std::string_view json);

/// Settings that are kept in an enciphered file of their own. A class names its fields once, in the order of the file:
///   void Fields(auto &a) { a("Lang", Lang), a("ServerIndex", ServerIndex); }
/// What can't be read has its defaults; nothing is written until `Flush`.
template <class T> class SettingsFile {
public:
	/// The settings of that account or character; the device has but one file.
	static T Load(std::string_view id = {})
	{
		const std::string path = SettingsPath(id, T::Filename);
		T settings = Deserialize(path).value_or(T());
		settings._path = path;
		return settings;
	}
	static std::optional<T> Deserialize(const std::string &path);
	static bool Serialize(const T &settings, const std::string &path);
	bool Flush() const { return Serialize(static_cast<const T &>(*this), _path); }

private:
	std::string _path;
};

/// Writes fields into JSON.
class SettingsWriter {
public:
	nlohmann::ordered_json Json = nlohmann::ordered_json::object();

	template <class F> void operator()(const char *name, const F &field) { Json[name] = ToJson(field); }

private:
	/// The shortest number that reads back as the same float.
	static nlohmann::ordered_json ToJson(float value)
	{
		char digits[32];
		double number = value;
		std::from_chars(digits, std::to_chars(digits, std::end(digits), value).ptr, number);
		return number;
	}
	/// A text that was never set.
	static nlohmann::ordered_json ToJson(const std::optional<std::string> &text)
	{
		return text ? nlohmann::ordered_json(*text) : nlohmann::ordered_json();
	}
	template <class F> static nlohmann::ordered_json ToJson(const std::vector<F> &list)
	{
		auto json = nlohmann::ordered_json::array();
		for(const F &one : list)
			json.push_back(ToJson(one));
		return json;
	}
	template <class F> static nlohmann::ordered_json ToJson(const F &field)
	{
		if constexpr(requires(F & f, SettingsWriter & a) { f.Fields(a); }) {
			SettingsWriter inner;
			const_cast<F &>(field).Fields(inner);
			return std::move(inner.Json);
		}
		else
			return field;
	}
};

/// Reads fields out of JSON. A missing one keeps its value; one of another kind throws.
class SettingsReader {
public:
	explicit SettingsReader(const nlohmann::json &json) : _json(json) {}

	template <class F> void operator()(const char *name, F &field)
	{
		if(const auto found = _json.find(name); found != _json.end())
			Read(*found, field);
	}

private:
	static void Read(const nlohmann::json &json, std::string &text) { text = json.is_null() ? "" : json.get<std::string>(); }
	static void Read(const nlohmann::json &json, std::optional<std::string> &text)
	{
		text = json.is_null() ? std::nullopt : std::optional(json.get<std::string>());
	}
	template <class F> static void Read(const nlohmann::json &json, std::vector<F> &list)
	{
		list.clear();
		for(const auto &one : json)
			Read(one, list.emplace_back());
	}
	template <class F> static void Read(const nlohmann::json &json, F &field)
	{
		if constexpr(requires(F & f, SettingsReader & a) { f.Fields(a); }) {
			SettingsReader inner(json);
			if(!json.is_null())
				field.Fields(inner);
		}
		else
			json.get_to(field);
	}

	const nlohmann::json &_json;
};

template <class T> std::optional<T> SettingsFile<T>::Deserialize(const std::string &path)
{
	const auto text = ReadSettings(path);
	if(!text)
		return {};
	try {
		const auto json = nlohmann::json::parse(*text);
		if(json.is_null())
			return {};
		if(!json.is_object())
			throw std::runtime_error("settings are no object");
		T settings;
		SettingsReader reader(json);
		settings.Fields(reader);
		settings._path = path;
		return settings;
	}
	catch(const std::exception &error) {
		TavroLog::LogError(error);
		return {};
	}
}

template <class T> bool SettingsFile<T>::Serialize(const T &settings, const std::string &path)
{
	SettingsWriter writer;
	const_cast<T &>(settings).Fields(writer);
	return WriteSettings(path, writer.Json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
}

} // namespace Tavro
