#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Screens/Surroundings.h"

#include <messages.h>

namespace Tavro {

class TimelinePlayer;

/// The cut-scene in which a hero gets a new appearance. Its timeline calls back at two moments.
class ClassTransferringAsset : public Component {
public:
	void Describe(Description &d) override;

	void Init(GameData::ClassType classType) { _classType = classType; }
	void Play();
	void OnPlayVoice();
	/// Called when the screen is fully white.
	void OnWhiteOut();

	Ref<TimelinePlayer> PlayableDirector;

private:
	GameData::ClassType _classType{};
};

/// Plays that cut-scene over the character scene, without bars or buttons, and unloads itself. The character scene is notified
/// however it ends.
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
