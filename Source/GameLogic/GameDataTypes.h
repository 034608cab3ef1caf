#pragma once

// Forward declarations of the game data types that the simulation's headers mention. Include <messages.h> or
// <custom_type.pb.h> to use their members.

namespace google::protobuf {
class Message;
}

namespace Tavro::GameData {

enum AreaType : int;
enum ClassType : int;
enum ConditionCaseType : int;
enum DungeonCriteriaType : int;
enum EquipGradeType : int;
enum EquipSoulType : int;
enum EquipType : int;
enum RoleType : int;
enum SkillAttributeType : int;
enum SkillResultType : int;
enum StatType : int;

class AdventureDungeonInfoSpec;
class AdventureStageInfoSpec;
class ArtModelInfoSpec;
class BindingStoneInfoSpec;
class CharacterInfoSpec;
class EquipSpec;
class GuidePauseInfoSpec;
class InstanceDungeonInfoSpec;
class LevelInfoSpec;
class MonsterInfoSpec;
class SkillContinuousInfoSpec;
class SkillInfoSpec;
class SkillPassiveInfoSpec;
class TutorialDungeonInfoSpec;
class TutorialStageInfoSpec;

} // namespace Tavro::GameData
