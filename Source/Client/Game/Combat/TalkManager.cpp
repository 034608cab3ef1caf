#include "TalkManager.h"

#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Guides.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroRandom.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

void TalkManager::Refresh()
{
	if(!UserManager::Instance()->Party)
		return;
	_talkMembers.clear();
	if(const auto *characters = DungeonManager::Instance().SharedCharList())
		for(const SharedCharacter &character : *characters) {
			const ClassType classType = UnitReference::GetClassType(character.uid);
			if(classType == CT_None || !UserManager::Instance()->IsMyPartyMember(character.dbId))
				continue;
			const auto [speaker, isFirst] = _talkMembers.emplace(classType, character.objectId);
			if(!isFirst && TavroRandom::Range(0, 10000) % 2 == 0)
				speaker->second = character.objectId;
		}
	_availableTalkInfos = GameDataManager::GetDataList<TalkInfoSpec>([this](const TalkInfoSpec &talk) {
		return _talkMembers.contains(talk.ClassType1()) && _talkMembers.contains(talk.ClassType2());
	});
}

void TalkManager::TryToTalk()
{
	// A new member is announced before the snapshot that holds his unit, so the last refresh may have missed him.
	Refresh();
	if(_availableTalkInfos.empty())
		return;
	const TalkInfoSpec &talk = *_availableTalkInfos[size_t(TavroRandom::Range(0, int(_availableTalkInfos.size())))];
	_talkInfoUid = talk.Uid();
	const auto lines = GetTalkLines(talk);
	_talkTextQueue.assign(lines.begin(), lines.end());
	ShowTalk();
}

void TalkManager::Update()
{
	if(TavroTime::UtcNowULong() - _lastTalkTimestamp >= TalkMessageTime * 1000)
		ShowTalk();
}

void TalkManager::ShowTalk()
{
	if(_talkTextQueue.empty())
		return;
	const TalkTextInfoSpec &line = *_talkTextQueue.front();
	_talkTextQueue.pop_front();
	_lastTalkTimestamp = TavroTime::UtcNowULong();
	if(const auto speaker = _talkMembers.find(line.ClassType()); speaker != _talkMembers.end())
		TalkBalloon::Of(speaker->second).If([&](TalkBalloon &balloon) { balloon.Show(line.Desc(), TalkMessageTime); });
	else
		TavroLog::LogError("Can't find a talkMember : " + NamesOf<ClassType>().NameOf(int(line.ClassType())));
}

void TalkManager::StopTalk()
{
	_talkInfoUid = _lastTalkTimestamp = 0;
	_talkTextQueue.clear();
	for(const auto &[classType, unitId] : _talkMembers)
		TalkBalloon::Of(unitId).If([](TalkBalloon &balloon) { balloon.Hide(); });
}

} // namespace Tavro
