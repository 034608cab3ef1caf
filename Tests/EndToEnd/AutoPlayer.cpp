#include "EndToEnd/AutoPlayer.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Utils/DeviceClock.h"

#include <cstdio>
#include <unistd.h>

namespace Tavro {

static std::filesystem::path MakeDataFolder()
{
	auto folder = std::filesystem::temp_directory_path() / ("tavro-player-" + std::to_string(getpid()));
	std::filesystem::remove_all(folder);
	std::filesystem::create_directories(folder);
	return folder;
}

/// Another player has another one. It stays when he has gone: others may ask for it.
template <class T> static void Renew()
{
	static std::unique_ptr<T> kept;
	auto fresh = std::make_unique<T>();
	T::InitSingleton(fresh.get());
	fresh->Init();
	kept = std::move(fresh);
}

AutoPlayer::AutoPlayer(const std::filesystem::path &world, std::filesystem::path pictures)
    : Net(Network::Use<LoopbackNetwork>()), Server(world), _pictures(std::move(pictures)), _data(MakeDataFolder())
{
	DeviceClock::Stop(DateTime(2026, 5, 1, 12));
	Device::Use<Device>(_data);
	if(!_pictures.empty())
	{
		std::filesystem::create_directories(_pictures);
		Drawing::Use(Graphics::Open(1080, 1920, true));
	}
	Input::Drop();
	EventSystem::Drop();
	Renew<SettingManager>();
	Renew<TavroSceneManager>();
	Server.Join(Net);
}

AutoPlayer::~AutoPlayer()
{
	SettingManager::CleanUp();
	for(const auto &object : World::FindAll<Object>(true))
		object.If([](Object &present) { present.DestroyNow(); });
	World::Frame(0);
	DeviceClock::Resume();
	Network::Drop();
	Device::Drop();
	std::filesystem::remove_all(_data);
}

void AutoPlayer::Start() { Scene::Load(TavroSceneManager::GetSceneBuildIndex(SceneType::Launcher)); }

void AutoPlayer::Frame()
{
	GameLoop::Frame(FrameTime);
	Server.Update();
}

void AutoPlayer::Run(float seconds)
{
	for(; seconds > 0; seconds -= FrameTime)
		Frame();
}

void AutoPlayer::WaitUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds)
{
	for(; !hasCome(); seconds -= FrameTime)
	{
		if(seconds < 0)
		{
			Picture("stuck");
			throw Stuck("waited for " + what + "; there is: " + Words());
		}
		Frame();
	}
}

void AutoPlayer::WaitForScene(SceneType scene)
{
	WaitUntil("the scene " + NamesOf<SceneType>().NameOf(int(scene)), [&] { return TavroSceneManager::Instance().CurrentSceneType == scene; });
}

Ref<Object> AutoPlayer::Find(const std::string &name, int place) const
{
	for(const Ref<Object> &object : World::FindAll<Object>())
		if(object->Name == name && object->IsInterface())
		{
			const auto hits = Interface::Hits(object->ScreenArea().Center());
			if(!hits.empty() && (hits[0] == object || hits[0]->IsBelow(*object)) && !place--)
				return object;
		}
	return {};
}

bool AutoPlayer::CanTap(const std::string &name, int place) const { return bool(Find(name, place)); }

void AutoPlayer::Tap(const std::string &name, int place)
{
	WaitUntil(name, [&] { return CanTap(name, place); });
	TapAt(Find(name, place)->ScreenArea().Center());
}

void AutoPlayer::TapAt(Vec2 point)
{
	for(const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
	{
		Input::Get().Put({0, point, phase});
		Frame();
	}
}

void AutoPlayer::DoubleTap(const std::string &name)
{
	WaitUntil(name, [&] { return CanTap(name); });
	const Vec2 point = Find(name, 0)->ScreenArea().Center();
	TapAt(point);
	TapAt(point);
}

void AutoPlayer::Write(const std::string &name, const std::string &text)
{
	WaitUntil(name, [&] { return CanTap(name); });
	Find(name, 0)->Get<TextInput>()->SetText(text);
	Frame();
}

std::string AutoPlayer::Words() const
{
	std::string words;
	for(const Ref<Label> &label : World::FindAll<Label>())
		if(!label->Text().empty())
			words += label->Text() + " | ";
	return words;
}

void AutoPlayer::Picture(const std::string &name)
{
	for(const Ref<Label> &label : World::FindAll<Label>())
		if(!label->IsWhole() || label->Text().starts_with("lang.") || label->Text().starts_with(TextDataManager::MissingMark))
			Blemishes.insert(name + ": " + label->Text());
	for(const std::string &tile : Assets::Get().Catalogue.Fallbacks())
		Blemishes.insert("no picture for " + tile);
	if(_pictures.empty())
		return;
	Painter &painter = Drawing::Get().Painter;
	painter.Begin();
	GameLoop::Draw();
	char number[16];
	std::snprintf(number, sizeof number, "%02d-", ++_pictureCount);
	const std::string file = _pictures / (number + name + ".png");
	painter.Capture().Save(file);
	painter.End();
	std::puts(file.c_str());
}

} // namespace Tavro
