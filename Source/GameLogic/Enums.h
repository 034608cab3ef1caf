#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// The enumerations of combat. Game data and logs refer to their members by these names, so even misspelt ones stay.

// Dungeons

NAMED_ENUM(DungeonType, None = 0, Adventure = 1, Instance = 2, Tutorial = 3, WorldBoss = 4, Rift = 5, Arena = 6, Dummy = 98,
           Test = 99)
NAMED_ENUM(DungeonState, None = 0, Waiting = 1, Exploration = 10, Exploring = 11, EnterStage = 20, InBossScene = 21,
           EnterCombat = 22, InCombat = 30, FinishStage = 35, FinishStageByOther = 36, Win = 40, Lose = 41, RewardCompleted = 42,
           StageCompleted = 43, FinishDungeon = 50, OnChallengeStart = 60, OnChallengeFinish = 61, Destroy = 62)
/// What a dungeon may ask its host to fetch before a stage.
NAMED_ENUM(RedisRequestType, None = 0, RoomCoordinateInfo = 1, CharaterInfo = 2, RoomInfo = 3, RoomStatus = 4, RoomDeckInfo = 5,
           PartyLogAll = 6, PartyLogList = 7, DungeonAuth = 8, WorldBossCurHP = 9, WorldBossMaxHP = 10, WorldBossDamage = 11,
           GetRiftInfo = 12, EnemyInfo = 13)
/// The kind of event a guided pause waits for.
NAMED_ENUM(PauseCommandType, None = 0, PauseCommand_Dungeon = 1, PauseCommand_UnitFSM = 2)
/// The units whose events a guided pause counts; the values are bits.
NAMED_ENUM(PauseTargetType, PauseTarget_None = 0, PauseTarget_Self = 1, PauseTarget_Knight = 2, PauseTarget_Rogue = 4,
           PauseTarget_Mage = 8, PauseTarget_Druid = 16, PauseTarget_Player = 32, PauseTarget_Monster = 64)

// Units

NAMED_ENUM(CombatSideType, None = 0, Player = 1, Enemy = 2)
NAMED_ENUM(MonsterGrade, None = 0, minion = 1, boss = 2)
NAMED_ENUM(UnitState, None = 0, Idle = 1, Exploration = 2, Moving = 3, Action = 4, Actioning = 5, Casting = 6, Channeling = 7,
           MezStun = 8, MezFortify = 9, MezExausted = 10, MezSilence = 11, MezSleep = 12, Dead = 13, Destroyed = 14)
NAMED_ENUM(UnitTrigger, StateDurationOver = 0, OnExploration = 1, OnEnterCombat = 2, OnFinishCombat = 3, OnCancelCasting = 4,
           OnMez = 5, OnMezEnd = 6, OnDead = 7, OnRevive = 8, ClosedToTarget = 9)
NAMED_ENUM(UnitStateEvent, None = 0, OnEnter = 1, OnExit = 2)
NAMED_ENUM(ActivateTargetState, None = 0, Alive = 1, Dead = 2)
/// Crowd control. The larger value outranks the smaller; All stands for any of them in questions.
NAMED_ENUM(MezType, None = 0, Silence = 5, Sleep = 20, Stun = 30, Fortify = 50, Exausted = 51, All = 100)
NAMED_ENUM(ImmuneType, None = 0, All = 1, Damage = 10, Debuff = 20, Mez = 30, Interrupt = 40)

// Skills

NAMED_ENUM(SkillType, None = 0, Attack = 1, Active = 10, Passive = 11, Casting = 12, Channeling = 13, Relic = 14, External = 20)
NAMED_ENUM(SkillActionType, None = 0, Attack = 1, Skill = 2)
NAMED_ENUM(SkillActorType, None = 0, Skill = 10, SkillContinuous = 20, SkillComp = 30, Dungeon = 40)
NAMED_ENUM(SkillAreaType, None = 0, Single = 1, Area = 2)
NAMED_ENUM(SkillActiveType, None = 0, Attack = 100, Heal = 200)
NAMED_ENUM(SkillCompType, None = 0, Active = 1, Passive = 2, Continuous = 3, Array = 4)
NAMED_ENUM(ActiveSkillCompType, DamageAtkFactor = 1, DamageDefFactor = 2, DamageMaxHPPercent = 5, DamageCurHPPercent = 6,
           DamageReducedHPPercent = 7, DamageMaxHPPercentWorldBoss = 8, DamageSkillOutput = 10, DamageTransfered = 20,
           DamageTransferedDOT = 21, DrainDamageHPPercent = 30, HealAtkFactor = 100, HealMaxHPPercent = 101, DispelBuff = 400,
           DispelDebuff = 410, DispelSelfContinuous = 420, AbsorbBuff = 450, AbsorbDebuff = 451, ChangeContinuousDuration = 460,
           RestoreMana = 500, ConsumeMana = 501, AbsorbMana = 502, RestoreNextMana = 510, DecreaseManaCostSelf = 511,
           Interrupt = 900, ChangeCurHPPercentSelf = 910, Summon = 920, None = 999)
NAMED_ENUM(PassiveSkillCompType, None = 0, Stat = 10, Enhance = 20, Mez = 30, Immune = 50, BarrierDamage = 100,
           BarrierDamageByDamagedHP = 101, BarrierDamageByTransferDamage = 102, Active = 200, Custom = 300, Dot = 400,
           ReflectDamage = 500, TransferDamage = 600, TransferDamageToBarrier = 610, Taunt = 700, SaveFromDeath = 800,
           ForceElementalRelation = 900, ConvertToTrueDamage = 1000, Vampiric = 1010)
/// What an enhancement is applied to.
NAMED_ENUM(EnhanceType, Damage = 1000, DamageToBarrier = 1030, IncomingDamage = 1100, DamageByDefence = 1200,
           DamageByEnemyHp = 1300, AttackDamage = 1500, IncomingAttackDamage = 1510, SkillDamage = 1600,
           IncomingSkillDamage = 1610, SkillEffectDamage = 1700, IncomingSkillEffectDamage = 1710, Heal = 2000,
           IncomingHeal = 2100, HitProb = 3000, EvasionProb = 3010, CritProb = 3100, ResilienceProb = 3110, CritDamage = 3200,
           IncomingCritDamage = 3210, CastingSpeed = 4000, Barrier = 4100, DefencePanetration = 5010, Synastry = 5020,
           None = 9999)
NAMED_ENUM(SkillFeatureType, None = 0, AmplifyingOutput = 10, Enhance = 20, Ignore = 50, Force = 60, Drain = 110)
NAMED_ENUM(SkillFeatureIgnoreType, None = 0, Critical = 10, Event = 20, Barrier = 30, Immune = 40, Enhance = 50, Defence = 60)
NAMED_ENUM(SkillFeatureForceType, None = 0, Critical = 10, Hit = 20)
NAMED_ENUM(SkillTargetType, None = 0, Self = 1, Caster = 2, Attacker = 3, Target = 10, TargetNearestSecond = 11,
           TargetNearestThird = 12, FriendAll = 20, FriendTargetNearest = 21, FriendAllButSelf = 22, EnemyAll = 30,
           EnemyAllButTarget = 31, FriendLowestHP = 40, FriendTwoLowestHP = 41, RandomEnemy = 50, Summoner = 60)
NAMED_ENUM(ConditionCompType, None = 0, DungeonType = 10, DungeonTime = 11, RoleType = 500, ClassType = 501, CurHPPercent = 1000,
           Immune = 1110, Mez = 1130, Barrier = 1140, CheckContinuous = 1500, CheckContinuousSelf = 1510, SkillBaseUid = 2000,
           SkillUid = 2001, SkillType = 2010, SkillAttributeType = 2011, SkillActorType = 2012, SkillAreaType = 2013,
           SkillHitCount = 2020, SkillResultType = 2021, CheckAttributePower = 2050, CheckCritical = 2060, IsCritical = 3000,
           DispelCount = 3010)
NAMED_ENUM(CompareCriteriaType, None = 0, Under = 1, Over = 2)
NAMED_ENUM(SelectCriteriaType, None = 0, Highest = 1, Lowest = 2)
NAMED_ENUM(SkillFactorType, None = 0, ManaCost = 10, CastingTime = 20)
NAMED_ENUM(TauntType, None = 0, Target = 10, Caster = 20)

// Continuous effects

NAMED_ENUM(SkillEffectInstType, None = 0, Standard = 1, Relic = 2, Aura = 20)
NAMED_ENUM(SkillContinuousState, None = 0, Alive = 1, Dead = 2)
NAMED_ENUM(ContinuousBenefitType, None = 0, Buff = 1, Debuff = 2)
NAMED_ENUM(ContinuousGroupType, None = 0, Bleed = 1, Dot = 2)
/// A filter with three answers: any effect, only those that can't be dispelled, only those that can.
NAMED_ENUM(ContinuousDispelType, None = 0, False = 1, True = 2)

// Events. Data names them and logs carry their values, so both are fixed.

NAMED_ENUM(CombatEventCategory, None = 0, Rule = 10, Unit = 20, Action = 30, Effect = 40)
NAMED_ENUM(CombatEventType, EventNone = 0, EventRuleStart = 100, EventUnitStart = 200, EventActionStart = 300,
           EventEffectStart = 400,
           // rule
           OnEnterDungeon = 101, OnFinishDungeon = 102, OnEnterStage = 103, OnFinishStage = 104, OnFinishAction = 105,
           OnFinishFriendAction = 106, OnFinishEnemyAction = 107,
           // unit
           OnEnterCombat = 201, OnEnterAction = 202, OnDead = 210, OnDeadSelf = 211, OnDeadSalvation = 212,
           OnDeadCompletely = 213, OnOtherDead = 220, OnFriendDead = 221, OnLinkedDead = 222, OnFriendDeadAll = 223,
           OnNearDeath10 = 230, OnNearDeath20 = 232, OnNearDeath25 = 233, OnNearDeath30 = 234, OnNearDeath40 = 236,
           OnNearDeath50 = 237, OnDamagedHP50 = 240, OnDamagedHP40 = 241, OnDamagedHP25 = 242, OnDamagedHP20 = 243,
           OnDamagedHP10 = 244, OnKill = 250, OnInterrupt = 260, OnDispelBuff = 261, OnDispelDebuff = 262, OnMez = 265,
           // action
           OnSkill = 301, OnRevive = 302, OnAttack = 303, OnCastingStart = 310, OnCastingCancel = 311, OnCastingComplete = 312,
           OnCastingInterrupt = 313, OnChannelingStart = 320, OnChannelingCancel = 321, OnChannelingComplete = 322,
           OnChannelingTick = 323, OnActiveHit = 330, OnCriticalHit = 331, OnActivePostHit = 335, OnBeingPreHit = 350,
           OnBeingHit = 351, OnBeingHitAlways = 352, OnBeingCriticalHit = 353, OnBeingPostHit = 354, OnHealed = 360,
           OnHealedMaxHp = 361, OnHealedSelf = 362, OnHealedOver = 363, OnHeal = 365, OnImmune = 370, OnResist = 371,
           OnReflectDamage = 372, OnBarrier = 375, OnSkillDamage = 3010, OnSkillTargeted = 3011,
           // effect
           OnSkillEffectTick = 401, OnSkillEffectEnter = 402, OnSkillEffectMaxStack = 403, OnSkillEffectApply = 404,
           OnSkillEffectExit = 410, OnSkillEffectDurationOver = 411, OnSkillEffectDispel = 412, OnSkillEffectBreak = 413,
           OnSkillEffectAttached = 420, OnSkillEffectDetached = 421, OnSkillEffectBarrierBreak = 430, OnSkillEffectUpdated = 440,
           OnSkillEffectBuff = 450, OnSkillEffectDebuff = 451)

// The log of a fight

NAMED_ENUM(SharedInstanceCategory, None = 0, Dungeon = 1, Arena = 2)
NAMED_ENUM(CombatLogType, None = 0, Attack = 1, SkillActive = 2, SkillPassive = 3, ActiveSkillComp = 4, ContinuousSkillComp = 5,
           PassiveSkillComp = 6)
NAMED_ENUM(SkillCompResultType, None = 0, Deal = 1, Heal = 2, Buff = 3, Debuff = 4, Continuous = 5)
/// The kinds of floating combat text.
NAMED_ENUM(SctMessageType, None = 0, Info = 1, Damage = 2, Heal = 3, DamageCritical = 4, HealCritical = 5, Absorb = 6, Dead = 7,
           DotDamage = 8, Resist = 9, Immune = 10, Stun = 11, Sleep = 12, Silence = 13, Fortify = 14, Exausted = 15, Effect = 16,
           Shield = 17, Interrupt = 18, StunOver = 19, SleepOver = 20, EffectOver = 21, Taunt = 22, ActiveSkill = 23, Gold = 24,
           Exp = 25, Level = 26, Miss = 100)

} // namespace Tavro
