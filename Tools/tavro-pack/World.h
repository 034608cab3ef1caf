#pragma once

#include "SourceText.h"
#include "Translations.h"

#include <messages.h>

#include <filesystem>
#include <map>
#include <set>

namespace Tavro {

/// Compiles the game's data and texts, as people write them, to the files that a content server offers:
///   GameData/file_list.json, uid.pb and a container for each file of the source
///   Lang/text_file_list_en.json, text_en.pb and so on for each language
///
/// Content/README.md describes the source.
class World {
public:
	/// Reads the folders GameData and Lang. False when there are mistakes; all are printed by then.
	bool Read(const std::filesystem::path &content);
	/// Leaves a folder alone whose files would be the same as in the last run.
	void Write(const std::filesystem::path &out);
	/// Prints each English text that lacks a language once: its place, its key, the languages and the text.
	void ListUntranslated() const;

private:
	struct Text {
		SourceLine At;
		Wordings Languages;
	};
	struct Reference {
		SourceLine At;
		std::string Key;
		/// The record types that the key may have, separated by blanks; empty for any.
		std::string_view Tables;
		/// The key is the beginning of others: some record's key must go on after it with a dot.
		bool IsPrefix = false;
	};
	struct File {
		std::string Name;
		GameData::MsgGameData Data;
		int Records = 0;
	};

	void ReadTable(const SourceLine &line, const std::string &around);
	void ReadRecord(const SourceLine &line, const google::protobuf::FieldDescriptor &list, const std::string &around);
	void ReadField(const SourceLine &line, google::protobuf::Message &record, const std::string &key);
	void AddValue(const SourceLine &line, google::protobuf::Message &message, const google::protobuf::FieldDescriptor &field,
	              std::string_view text, const std::string &key);
	void FillMessage(const SourceLine &line, google::protobuf::Message &message, std::string_view text, const std::string &key);
	void FillConfig(const SourceLine &line, GameData::ConfigInfoSpec &record, std::string_view text);
	uint64_t Refer(const SourceLine &line, std::string_view text, const std::string &around, std::string_view tables = {});
	std::string ToJson(const SourceLine &line, std::string_view text, const std::string &key);
	void AddText(const SourceLine &line, const std::string &key, std::string_view text);
	void Check();

	Mistakes _mistakes;
	std::vector<File> _files;
	/// The file and line of each record, by table and key.
	std::map<std::string, std::string, std::less<>> _places;
	std::set<std::string, std::less<>> _keys;
	std::map<uint64_t, std::string> _uids;
	std::vector<Reference> _references;
	std::map<std::string, Text, std::less<>> _texts;
	Translations _translations;
};

} // namespace Tavro
