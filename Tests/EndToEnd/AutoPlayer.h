#pragma once

#include "Client/SceneManagement/TavroSceneManager.h"
#include "DevServer/DevServer.h"
#include "Engine/Net/LoopbackNetwork.h"

#include <filesystem>
#include <functional>
#include <set>

namespace Tavro {

/// Plays the game as somebody would who sees the screen: presses what can be pressed, waits for what there is to wait for,
/// and gives up when nothing comes. The servers are in the same process, and time passes as fast as the machine can go.
///
///     AutoPlayer player(world, "/tmp/pictures");
///     player.Start();
///     player.Tap("TouchToStartSection");
class AutoPlayer {
public:
	static constexpr float FrameTime = 1 / 30.f;

	/// `world`: the folder that tavro-pack has filled. Without a folder for pictures nothing is drawn.
	explicit AutoPlayer(const std::filesystem::path &world, std::filesystem::path pictures = {});
	~AutoPlayer();

	/// From the launcher. With `anew`, on a device that has never seen the game.
	void Start();
	void Frame();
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
	void Write(const std::string &name, const std::string &text);
	/// Everything that can be read now.
	std::string Words() const;

	/// What is seen now, as "03-title.png"; and whatever is wrong with it goes to `Blemishes`.
	void Picture(const std::string &name);
	/// Texts that are cut off or missing, and pictures that nobody has drawn.
	std::set<std::string> Blemishes;

	LoopbackNetwork &Net;
	StandIn::DevServer Server;

private:
	Ref<Object> Find(const std::string &name, int place) const;

	const std::filesystem::path _pictures, _data;
	int _pictureCount = 0;
};

} // namespace Tavro
