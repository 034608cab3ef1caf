#include "ClassTransferringSceneRoot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CharacterSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Animation/TimelinePlayer.h"

namespace Tavro {

DESCRIBE(ClassTransferringAsset, Component, PlayableDirector, OnPlayVoice, OnWhiteOut)
DESCRIBE(ClassTransferringSceneRoot, AssistanceSceneRoot)

void ClassTransferringAsset::Play()
{
	PlayableDirector.If([](TimelinePlayer &director) { director.Play(); });
}

void ClassTransferringAsset::OnPlayVoice()
{
	SoundManager::Instance().PlayVoice(_classType, 14, 0, true);
}

void ClassTransferringAsset::OnWhiteOut()
{
	CharacterSceneRoot::Instance.If([](CharacterSceneRoot &scene) { scene.OnClassTransferringWhiteOut(); });
}

void ClassTransferringSceneRoot::InitScene()
{
	const UserManager &user = *UserManager::Instance();
	const auto character = user.CurrentCharacter();
	const int step = character ? (character->Grade() - 1) / 5 + 1 : 0;
	if(step < 2 || !user.CurrentClass() || !CharacterSceneRoot::Instance)
		return ReleaseScene();
	_around.HideTopBar().HideNavigation();
	UIManager::Instance()->RefreshSceneTree(this);
	const std::string key =
	    TavroString::Format("{0}ClassTransferring{1}", TavroString::GetClassKeyword(user.CurrentClass()), step);
	const auto onComplete = [this](const std::string &, const std::string &, Ref<Object> made) { OnLoadCompleteDirector(made); };
	AddressableManager::Instance().Instantiate(key, Owner(), false, {this, onComplete}, true);
}

void ClassTransferringSceneRoot::OnLoadCompleteDirector(Ref<Object> directorGo)
{
	_directorGo = directorGo;
	const Ref<ClassTransferringAsset> asset = directorGo ? directorGo->Get<ClassTransferringAsset>() : nullptr;
	if(!asset || !asset->PlayableDirector) {
		// The hero gets the new appearance without a cut-scene, too.
		CharacterSceneRoot::Instance.If([](CharacterSceneRoot &scene) { scene.OnClassTransferringWhiteOut(); });
		return ReleaseScene();
	}
	asset->Init(UserManager::Instance()->CurrentClass());
	asset->PlayableDirector->Stopped.Add({this, [this] { ReleaseScene(); }});
	asset->Play();
}

void ClassTransferringSceneRoot::ReleaseScene()
{
	if(std::exchange(_isOver, true))
		return;
	CharacterSceneRoot::Instance.If([](CharacterSceneRoot &scene) {
		UIManager::Instance()->RefreshSceneTree(scene);
		scene.OnClassTransferringComplete();
	});
	_around.Restore();
	if(_directorGo)
		AddressableManager::Instance().Destroy(_directorGo);
	TavroSceneManager::Instance().UnLoadScene(SceneType());
}

} // namespace Tavro
