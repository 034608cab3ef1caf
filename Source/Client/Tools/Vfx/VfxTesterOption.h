#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Tavro {

/// What a developer has chosen in the tester of effects. Each kind of scene keeps its own on the device.
class VfxTesterOption {
public:
	/// 0: heroes against monsters; 1: for recordings; 2: the world boss.
	void Init(int settingType);
	void InitValues();
	/// False if no valid options are stored.
	bool Load();
	void Save() const;
	/// Deletes the stored options, so that the next start has the defaults.
	void Reset() const;

	void SaveCharacterUid(int index, const std::string &key) { SaveUid(CharacterUids, index, key); }
	void SaveMonsterUid(int index, const std::string &key) { SaveUid(MonsterUids, index, key); }
	const std::vector<uint64_t> *GetCharacterSkills(const std::string &key) const;
	void SaveCharacterSkills(const std::string &key, std::vector<uint64_t> uids);

	std::string Serialize() const;
	/// Throws and changes nothing if the text is invalid.
	void DeSerialize(const std::string &text);

	int CharacterCount = 1;
	/// 0: one target; 1: all; 2: a random selection.
	int AttackType = 0;
	/// 0: the other side; 1: the caster's own.
	int TargetType = 0;
	std::vector<std::string> CharacterUids, MonsterUids;
	std::map<std::string, std::vector<uint64_t>> CharacterSkills;

private:
	void SaveUid(std::vector<std::string> &keys, int index, const std::string &key);

	int _settingType = 0;
	std::string _optionKey = "VfxTesterOptionKey";
};

} // namespace Tavro
