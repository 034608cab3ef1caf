#include "ShortCutManager.h"

#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Engine/Time/GameTime.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(ShortCutManager, Component)

Ref<TavroShortCut> ShortCutManager::GetShortCut(const std::string &tag) const
{
	auto found = _tagList.find(tag);
	return found == _tagList.end() ? nullptr : found->second;
}

void ShortCutManager::RegisterShortCut(const std::string &tag, TavroShortCut &shortCut)
{
	_tagList[tag] = shortCut;
}

void ShortCutManager::UnregisterShortCut(const std::string &tag, TavroShortCut &shortCut)
{
	// A screen that was opened anew while the old one was leaving keeps its tags.
	if(auto found = _tagList.find(tag); found != _tagList.end() && found->second == Ref(shortCut))
		_tagList.erase(found);
}

void ShortCutManager::MoveTo(const std::string &path)
{
	_targets.clear();
	for(size_t start = 0; start <= path.size();) {
		const size_t end = std::min(path.find('.', start), path.size());
		std::string &tag = _targets.emplace_back(TavroString::Trim(path.substr(start, end - start)));
		std::ranges::transform(tag, tag.begin(), ToLower);
		start = end + 1;
	}
	_currentIndex = 0;
	_doMove = true;
	InvokeAfter(&ShortCutManager::Traverse, 0);
}

void ShortCutManager::Traverse()
{
	if(_currentIndex >= _targets.size())
		_doMove = false;
	else if(Ref<TavroShortCut> shortCut = GetShortCut(_targets[_currentIndex])) {
		++_currentIndex;
		shortCut->Trigger();
	}
}

void ShortCutManager::OnFixedStep()
{
	if(!_doMove)
		return;
	_elapse += GameTime::FixedStep;
	if(_elapse < PollingInterval)
		return;
	_elapse = 0;
	Traverse();
}

} // namespace Tavro
