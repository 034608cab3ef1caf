#include "TutorialTalkManager.h"

#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroRandom.h"
#include "Utils/TavroTime.h"
#include "Utils/Text.h"

#include <algorithm>

using namespace Tavro::GameData;

namespace Tavro {

ClassType TutorialTalkMessage::GetClassType(std::string_view talkerType)
{
	for(const auto &[name, type] :
	    {std::pair("warrior_", CT_Warrior), {"mage_", CT_Mage}, {"druid_", CT_Druid}, {"rogue_", CT_Rogue}})
		if(talkerType.find(name) != talkerType.npos)
			return type;
	return CT_None;
}

bool TutorialTalkManager::AddTalk(std::string talkerType, const std::string &message, float delay)
{
	if(talkerType.empty() || message.empty()) {
		TavroLog::LogError("Invalid TutorialTalkMessage!");
		return false;
	}
	std::ranges::transform(talkerType, talkerType.begin(), [](char c) { return ToLower(c); });
	TutorialTalkMessage talk{std::move(talkerType), message, delay,
	                         TavroTime::UtcNowULong() + uint64_t(std::max(0.f, delay) * 1000)};
	if(delay > 0)
		_talkMessages.push_back(std::move(talk));
	else
		ShowTalk(talk);
	return true;
}

void TutorialTalkManager::Update()
{
	const uint64_t now = TavroTime::UtcNowULong();
	// Of those due together the oldest stays.
	for(size_t i = _talkMessages.size(); i-- > 0;)
		if(_talkMessages[i].ShowTimestamp <= now) {
			ShowTalk(_talkMessages[i]);
			_talkMessages.erase(_talkMessages.begin() + ptrdiff_t(i));
		}
}

void TutorialTalkManager::Refresh()
{
	_talkMembers.clear();
	const auto *characters = DungeonManager::Instance().SharedCharList();
	for(const SharedCharacter &character : characters ? *characters : TavroList<SharedCharacter>()) {
		if(UserManager::Instance()->IsCurrentCharacter(character.dbId))
			_selfId = character.objectId;
		const auto *spec = GameDataManager::GetData<CharacterInfoSpec>(character.uid);
		if(!spec)
			continue;
		const auto [speaker, isFirst] = _talkMembers.emplace(spec->ClassType(), character.objectId);
		if(!isFirst && TavroRandom::Range(0, 10000) % 2 == 0)
			speaker->second = character.objectId;
	}
}

void TutorialTalkManager::StopTalk()
{
	Clear();
	for(const auto &[classType, unitId] : _talkMembers)
		TalkBalloon::Of(unitId).If([](TalkBalloon &balloon) { balloon.Hide(); });
}

void TutorialTalkManager::ShowTalk(const TutorialTalkMessage &message)
{
	TalkBalloon::Of(GetTalker(message)).If([&](TalkBalloon &balloon) { balloon.Show(message.Message, -1); });
}

ObjectId TutorialTalkManager::GetTalker(const TutorialTalkMessage &message)
{
	if(!message.IsValid())
		return {};
	if(!_selfId)
		Refresh();
	if(message.IsSelf())
		return _selfId;
	const ObjectId talker = GetTalkerCandidateWithClass(message.ClassType(), message.ExceptClass());
	const auto says = [&](const char *word) { return message.TalkerType.find(word) != std::string::npos; };
	if(says("_any") || (says("_exceptself") ? talker != _selfId : says("_self") && talker == _selfId))
		return talker;
	return {};
}

ObjectId TutorialTalkManager::GetTalkerCandidateWithClass(ClassType classType, bool exceptClass) const
{
	std::vector<ObjectId> candidates;
	for(const auto &[type, unitId] : _talkMembers)
		if((type == classType) != exceptClass)
			candidates.push_back(unitId);
	return candidates.empty() ? ObjectId() : candidates[size_t(TavroRandom::Range(0, 10000)) % candidates.size()];
}

} // namespace Tavro
