#pragma once

#include "Client/SceneManagement/TavroSceneManager.h"
#include "DevServer/DevServer.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Engine/UI/Input.h"

#include <filesystem>
#include <functional>
#include <set>

namespace Tavro {

namespace StandIn {
class PlatformStandIn;
}

/// Plays the game as somebody would who sees the screen: presses what can be pressed, waits for what there is to wait for,
/// and gives up when nothing comes. The servers are in the same process, and time passes as fast as the machine can go.
///
///     AutoPlayer player(world, "/tmp/pictures");
///     player.Start();
///     player.Tap("TouchToStartSection");
class AutoPlayer {
public:
	static constexpr float FrameTime = 1 / 30.f;
	static constexpr Device::Size DefaultWindow{540, 960};

	/// `world`: the folder that tavro-pack has filled. Without a folder for pictures nothing is drawn.
	explicit AutoPlayer(const std::filesystem::path &world, std::filesystem::path pictures = {},
	                    Device::Size screen = DefaultWindow);
	virtual ~AutoPlayer();

	/// The platform of his phone. The first call, before he starts, puts one in his hand.
	StandIn::PlatformStandIn &Phone();
	/// From the launcher.
	void Start();
	virtual void Frame();
	void Run(float seconds);

	/// Thrown when the game doesn't go on.
	struct Stuck : std::runtime_error {
		using runtime_error::runtime_error;
	};
	/// `what` it waits for, to be told if it doesn't come.
	void WaitUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds = 60);
	void WaitForScene(SceneType scene);
	/// A control that can be pressed now: nothing lies over it. `place`: of several with this name.
	bool CanTap(const std::string &name, int place = 0) const;
	/// Waits until it can be pressed.
	void Tap(const std::string &name, int place = 0);
	/// So fast that it counts twice, if the game lets it.
	void DoubleTap(const std::string &name);
	void TapAt(Vec2 point);
	/// The control on which this can be read.
	void TapWords(const std::string &words);
	void Hold(const std::string &name, float seconds, int place = 0);
	void Drag(Vec2 from, Vec2 to, float seconds = .3f);
	void PressBackKey();
	void Write(const std::string &name, const std::string &text);
	/// Everything that can be read now.
	std::string Words() const;

	/// What is seen now, as "03-title.png"; and whatever is wrong with it goes to `Blemishes`.
	void Picture(const std::string &name);
	/// The same, once what moves has come to rest.
	void Look(const std::string &name, float after = .5f);
	/// Texts that are cut off or missing, pictures and templates that nobody has made, calls that failed.
	std::set<std::string> Blemishes;

	LoopbackNetwork &Net;
	StandIn::DevServer Server;

	// The line to the game server, by the path of a request: "/shop/buyitem".
	std::map<std::string, int> Asked;
	std::map<std::string, Protocol::ResponseInfo::ErrorCode> Refusals;
	/// The server does what is asked, and its answer never comes.
	std::string Lost;
	std::function<void(const std::string &)> BeforeAnswer;

	/// None while there is nothing of this name to press.
	Ref<Object> Find(const std::string &name, int place = 0) const;

protected:
	WebAnswer Answer(const WebRequest &request);

private:
	void Touch(Vec2 point, TouchPhase phase);
	Vec2 WaitForPlace(const std::string &name, int place);

	const std::filesystem::path _pictures, _data;
	int _pictureCount = 0, _mistakes, _failures;
};

} // namespace Tavro
