#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Screens/Surroundings.h"

#include <messages.h>

namespace Tavro {

class TimelinePlayer;

/// The spectacle in which a hero gets his new looks. Its timeline calls at two moments.
class ClassTransferringAsset : public Component {
public:
	void Describe(Description &d) override;

	void Init(GameData::ClassType classType) { _classType = classType; }
	void Play();
	void OnPlayVoice();
	/// Nothing can be seen just now.
	void OnWhiteOut();

	Ref<TimelinePlayer> PlayableDirector;

private:
	GameData::ClassType _classType{};
};

/// Shows that spectacle over the character scene, without any bars or buttons, and goes by itself. However it ends, the
/// character scene hears of it.
class ClassTransferringSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::ClassTransferring; }
	void InitScene() override;

private:
	void OnLoadCompleteDirector(Ref<Object> directorGo);
	void ReleaseScene();

	Ref<Object> _directorGo;
	Surroundings _around;
	bool _isOver = false;
};

} // namespace Tavro
