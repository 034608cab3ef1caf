#pragma once

#include <messages.h>

#include <memory>
#include <vector>

// Forward declarations only: the protocol's header takes seconds to compile.
namespace Tavro::Protocol {
class ArenaTarget;
class CharacterCombatPointChange;
class CharacterSkillRelicSet;
class CombatServerInfo;
class ComposeSkill;
class FriendInfo;
class MemberInfo;
class OpenInstanceDungeonInfo;
class PartyProcessInfo;
class RankerParty;
class ResourceChanges;
class SettingItem;
class TutorialProcess;
class UserCharacterInfo;
} // namespace Tavro::Protocol

namespace Tavro {

/// The player's records go by their plain names: DBEquip, DBSkill. Each begins with DB.
using namespace DBSchema;

/// A record that the player's state holds. Answers put another record in its place rather than change it, so a screen may go on
/// showing the one it has. Only the character in a party member's record is updated in place.
template <class T> using Record = std::shared_ptr<T>;
template <class T> using RecordList = std::vector<Record<T>>;

} // namespace Tavro
