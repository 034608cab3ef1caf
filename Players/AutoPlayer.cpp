#include "Players/AutoPlayer.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "DevServer/PlatformStandIn.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/WebText.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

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

/// Replaces a singleton by a new instance for this player. It outlives the player, because other objects may still ask for it.
template <class T> static void Renew()
{
	static std::unique_ptr<T> kept;
	auto fresh = std::make_unique<T>();
	T::InitSingleton(fresh.get());
	fresh->Init();
	kept = std::move(fresh);
}

AutoPlayer::AutoPlayer(const std::filesystem::path &world, std::filesystem::path pictures, Device::Size screen)
    : Net(Network::Use<LoopbackNetwork>()), Server(world), _pictures(std::move(pictures)), _data(MakeDataFolder()),
      _mistakes(Template::mistakes), _failures(World::failures)
{
	DeviceClock::Stop(DateTime(2026, 5, 1, 12));
	Device::Use<Device>(_data);
	if(!_pictures.empty()) {
		std::filesystem::create_directories(_pictures);
		Drawing::Use(Graphics::Open(screen.Width, screen.Height, true));
		Device::Get().Display = screen;
	}
	Input::Drop();
	EventSystem::Drop();
	Renew<SettingManager>();
	Renew<TavroSceneManager>();
	Server.Join(Net);
	Net.Serve(Server.Address() + "/api", [this](const WebRequest &request) { return Answer(request); });
}

WebAnswer AutoPlayer::Answer(const WebRequest &request)
{
	const std::string path = request.Address.substr(request.Address.find("/api") + 4);
	++Asked[path];
	// All requests begin with the same header, and this one has nothing else.
	if(Protocol::ReqRevisionInfo any; any.ParseFromString(FromWebText(request.Body.value_or("")).value_or("")))
		LastRequest = any.ReqInfo().ReqSequence();
	if(BeforeAnswer)
		BeforeAnswer(path);
	if(const auto refusal = Refusals.find(path); refusal != Refusals.end()) {
		Protocol::ResMultiItems envelope;
		envelope.MutableResInfo()->set_errorcode(refusal->second);
		envelope.MutableResInfo()->SetResTimestamp(TavroTime::UtcNowULong());
		return {200, ToWebText(envelope.SerializeAsString())};
	}
	const WebAnswer answer = Server.Serve(request);
	if(AfterAnswer)
		AfterAnswer(path);
	return Lost == path ? WebAnswer{} : answer;
}

AutoPlayer::~AutoPlayer()
{
	SettingManager::CleanUp();
	for(const auto &object : World::FindAll<Object>(true))
		object.If([](Object &present) { present.DestroyNow(); });
	World::Frame(0);
	NetworkManager::Instance().DropRequests();
	DeviceClock::Resume();
	QornSDKManager::Forget();
	NativeBridge::Drop();
	Network::Drop();
	Device::Drop();
	if(!_pictures.empty())
		Drawing::Drop();
	std::filesystem::remove_all(_data);
}

StandIn::PlatformStandIn &AutoPlayer::Phone()
{
	if(!Device::Get().IsPhone()) {
		Device::Get().SetPlatform(Platform::Android);
		NativeBridge::Use<StandIn::PlatformStandIn>();
	}
	return static_cast<StandIn::PlatformStandIn &>(NativeBridge::Get());
}

void AutoPlayer::Start()
{
	Scene::Load(TavroSceneManager::GetSceneBuildIndex(SceneType::Launcher));
}

void AutoPlayer::Frame()
{
	GameLoop::Frame(FrameTime);
	Server.Update();
	if(AfterFrame)
		AfterFrame();
}

void AutoPlayer::Run(float seconds)
{
	for(; seconds > 0; seconds -= FrameTime)
		Frame();
}

void AutoPlayer::WaitUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds)
{
	for(; !hasCome(); seconds -= FrameTime) {
		if(seconds < 0) {
			Picture("stuck");
			throw Stuck("waited for " + what + "; there is: " + Words());
		}
		Frame();
	}
}

void AutoPlayer::WaitForScene(SceneType scene)
{
	WaitUntil("the scene " + NamesOf<SceneType>().NameOf(int(scene)),
	          [&] { return TavroSceneManager::Instance().CurrentSceneType == scene; });
}

Ref<Object> AutoPlayer::Find(const std::string &name, int place) const
{
	for(const Ref<Object> &object : World::FindAll<Object>())
		if(object->Name == name && object->IsInterface() && EventSystem::Reaches(*object, object->ScreenArea().Center()) &&
		   !place--)
			return object;
	return {};
}

bool AutoPlayer::CanTap(const std::string &name, int place) const
{
	return bool(Find(name, place));
}

Vec2 AutoPlayer::WaitForPlace(const std::string &name, int place)
{
	WaitUntil(name, [&] { return CanTap(name, place); });
	return Find(name, place)->ScreenArea().Center();
}

void AutoPlayer::Touch(Vec2 point, TouchPhase phase)
{
	Input::Get().Put({0, point, phase});
	Frame();
}

void AutoPlayer::Tap(const std::string &name, int place)
{
	TapAt(WaitForPlace(name, place));
}

void AutoPlayer::TapAt(Vec2 point)
{
	WaitUntil("a screen that takes touches", [&] {
		return std::ranges::all_of(Interface::Hits(point), [](const Ref<Object> &hit) {
			const Ref<CanvasGroup> group = hit->Above<CanvasGroup>();
			return !group || group->TakesTouches();
		});
	});
	TapAtOnce(point);
}

void AutoPlayer::TapAtOnce(Vec2 point)
{
	Touch(point, TouchPhase::Began);
	Touch(point, TouchPhase::Ended);
}

void AutoPlayer::TapWords(const std::string &words)
{
	Vec2 point;
	WaitUntil(words, [&] {
		return std::ranges::any_of(World::FindAll<Label>(), [&](const Ref<Label> &label) {
			const Ref<Selectable> control = label->Text() == words ? label->Owner().Above<Selectable>() : nullptr;
			return control && EventSystem::Reaches(control->Owner(), point = label->Owner().ScreenArea().Center());
		});
	});
	TapAt(point);
}

void AutoPlayer::DoubleTap(const std::string &name)
{
	const Vec2 point = WaitForPlace(name, 0);
	TapAtOnce(point);
	TapAtOnce(point);
}

void AutoPlayer::Hold(const std::string &name, float seconds, int place)
{
	const Vec2 point = WaitForPlace(name, place);
	Touch(point, TouchPhase::Began);
	Run(seconds);
	Touch(point, TouchPhase::Ended);
}

void AutoPlayer::Drag(Vec2 from, Vec2 to, float seconds)
{
	Touch(from, TouchPhase::Began);
	for(float time = FrameTime; time < seconds; time += FrameTime)
		Touch(from + (to - from) * (time / seconds), TouchPhase::Moved);
	Touch(to, TouchPhase::Moved);
	Touch(to, TouchPhase::Ended);
}

void AutoPlayer::PressBackKey()
{
	PutBackKey();
	Frame();
	Frame();
}

void AutoPlayer::PutBackKey()
{
	for(const uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
		SDL_Event event{type};
		event.key.keysym.sym = SDLK_ESCAPE;
		Input::Get().Handle(event);
	}
}

void AutoPlayer::Write(const std::string &name, const std::string &text)
{
	WaitUntil(name, [&] { return CanTap(name); });
	Find(name, 0)->Get<TextInput>()->SetText(text);
	Frame();
}

/// False on a hidden canvas, such as the fight's while in town.
static bool IsShown(const Label &label)
{
	for(Ref<Object> above = label.Owner(); above; above = above->Parent())
		if(const Ref<Canvas> sheet = above->Get<Canvas>(); sheet && sheet->IsHiding())
			return false;
	return true;
}

std::string AutoPlayer::Words() const
{
	std::string words;
	for(const Ref<Label> &label : World::FindAll<Label>())
		if(!label->Text().empty() && IsShown(*label))
			words += label->Text() + " | ";
	return words;
}

void AutoPlayer::Look(const std::string &name, float after)
{
	Run(after);
	Picture(name);
}

void AutoPlayer::Picture(const std::string &name)
{
	for(const Ref<Label> &label : World::FindAll<Label>())
		// Hidden labels have no size.
		if((IsShown(*label) && !label->IsWhole()) || label->Text().starts_with("lang.") ||
		   label->Text().starts_with(TextDataManager::MissingMark))
			Blemishes.insert(name + ": " + label->Text());
	for(const std::string &tile : Assets::Get().Catalogue.Fallbacks())
		Blemishes.insert("no picture for " + tile);
	for(const std::string &path : std::exchange(Template::plain, {}))
		Blemishes.insert(name + ": no template for " + path);
	if(Template::mistakes != _mistakes || World::failures != _failures)
		Blemishes.insert(name + ": the log tells of a mistake in a template, or of a call that failed");
	_mistakes = Template::mistakes;
	_failures = World::failures;
	if(_pictures.empty())
		return;
	Painter &painter = Drawing::Get().Painter;
	painter.Begin();
	GameLoop::Draw();
	char number[16];
	std::snprintf(number, sizeof number, "%02d-", ++_pictureCount);
	std::string fileName = number + name + ".png";
	std::ranges::replace(fileName, ' ', '-');
	const std::string file = _pictures / fileName;
	painter.Capture().Save(file);
	painter.End();
	std::puts(file.c_str());
}

} // namespace Tavro
