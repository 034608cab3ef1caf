#pragma once

#include "Utils/TavroEnum.h"

namespace Tavro {

/// The packet ids of the combat connection. A request and its answer have the same id.
NAMED_ENUM(TavroPacketId, Ping = 0, JoinAdventure = 1, JoinInstance = 2, AdventureCombatLog = 3, InstanceCombatLog = 4,
           AutoHuntingStart = 5, UpdatePartyLog = 10, UpdatePartyMember = 11, SendChattingMessage = 20, RecvChattingMessage = 21,
           ChangeChattingChannel = 22, ChattingChannelList = 23, UpdatePartyUnit = 30, UpdatePartyMemberStatus = 31,
           UpdateDungeonInfo = 32, CheckConnection = 50, JoinWorldBoss = 101, WorldBossCombatLog = 102, JoinRift = 111,
           RiftCombatLog = 112, UpdateRiftInfo = 115, JoinArena = 121, ArenaCombatLog = 122, JoinInstance2 = 200)

/// The reasons why the combat server refuses a join.
NAMED_ENUM(TavroErrorCode, Success = 0, RoomIsNotReady = 1, FailedToJoinInvalidRoom = 2, TooManyJoinUser = 3,
           DuplicatedConnection = 4, JoinRoomUnmatched = 5, UnmatchedConnectionInformation = 6, DungeonLoadFailed = 7,
           DuplicatedDungeon = 8, WorldBossError = 9, WorldBossInvalidDungeonKey = 10, WorldBossNoDungeon = 11,
           WorldBossNoCharacter = 12, WorldBossHaveRedisProblem = 13, RiftError = 14, RiftInvalidDungeonKey = 15,
           RiftInitError = 16, RiftHaveRedisProblem = 17, RiftIsOver = 18, InstanceInvalidDungeonInfo = 19)

} // namespace Tavro
