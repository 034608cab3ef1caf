#pragma once

#include "Engine/Objects/MonoSingleton.h"

#include <map>

namespace Tavro {

class TavroShortCut;

/// Knows every short-cut on the screen by its tag, and walks the player to a place in the menus: it presses one after
/// the other, each as soon as its screen has opened.
class ShortCutManager : public MonoSingleton<ShortCutManager> {
public:
	void Describe(Description &d) override;

	/// A path of tags: "trainingcamp.trainingcamp_compose".
	void MoveTo(const std::string &path);
	bool IsMoving() const { return _doMove; }
	/// True while the walk waits for a short-cut with this tag.
	bool IsWaitingFor(const std::string &tag) const
	{
		return _doMove && _currentIndex < _targets.size() && _targets[_currentIndex] == tag;
	}
	/// None when nothing has this tag now.
	Ref<TavroShortCut> GetShortCut(const std::string &tag) const;
	void RegisterShortCut(const std::string &tag, TavroShortCut &shortCut);
	void UnregisterShortCut(const std::string &tag, TavroShortCut &shortCut);

	void OnFixedStep() override;

private:
	static constexpr float PollingInterval = .2f;

	void Traverse();

	std::vector<std::string> _targets;
	size_t _currentIndex = 0;
	bool _doMove = false;
	float _elapse = 0;
	std::map<std::string, Ref<TavroShortCut>> _tagList;
};

} // namespace Tavro
