#pragma once

#include "Client/SceneManagement/TavroSceneManager.h"
#include "DevServer/DevServer.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Engine/UI/Input.h"
#include "Players/BuildFolder.h"

#include <filesystem>
#include <functional>
#include <set>

namespace Tavro {

namespace StandIn {
class PlatformStandIn;
}

/// Drives the client through its UI: taps visible controls, waits for conditions, and throws `Stuck` on a timeout. The servers
/// run in the same process, and simulated time passes as fast as the machine allows.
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

	/// The fake phone platform. The first call, which must come before `Start`, turns the device into a phone.
	StandIn::PlatformStandIn &Phone();
	/// Starts the client at the launcher scene.
	void Start();
	virtual void Frame();
	void Run(float seconds);

	/// Thrown when the game doesn't go on.
	struct Stuck : std::runtime_error {
		using runtime_error::runtime_error;
	};
	/// Runs frames until the condition holds. `what` describes it in the timeout's message.
	void WaitUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds = 60);
	void WaitForScene(SceneType scene);
	/// True when the control can be tapped now and nothing covers it. `place`: the index among controls of this name.
	bool CanTap(const std::string &name, int place = 0) const;
	/// Waits until the control can be tapped, then taps it.
	void Tap(const std::string &name, int place = 0);
	/// Taps twice in quick succession, to provoke a double action.
	void DoubleTap(const std::string &name);
	/// Waits until the screen there takes touches: a popup that has just opened does not.
	void TapAt(Vec2 point);
	void TapAtOnce(Vec2 point);
	/// Taps the control that shows this text.
	void TapWords(const std::string &words);
	void Hold(const std::string &name, float seconds, int place = 0);
	void Drag(Vec2 from, Vec2 to, float seconds = .3f);
	void PressBackKey();
	/// Runs no frame: the key counts in the next one, beside whatever else is pressed then.
	void PutBackKey();
	void Write(const std::string &name, const std::string &text);
	/// All text on the canvases that are shown now, even where it is covered or scrolled away.
	std::string Words() const;

	/// Saves a screenshot, such as "03-title.png", and adds the screen's defects to `Blemishes`.
	void Picture(const std::string &name);
	/// Like `Picture`, after waiting for animations to end.
	void Look(const std::string &name, float after = .5f);
	/// Defects found so far: clipped or missing texts, fallback pictures, generated templates and failed calls.
	std::set<std::string> Blemishes;

	LoopbackNetwork &Net;
	StandIn::DevServer Server;

	// How often each request was sent to the game server, by path: "/shop/buyitem".
	std::map<std::string, int> Asked;
	std::map<std::string, Protocol::ResponseInfo::ErrorCode> Refusals;
	/// The path of a request that the server handles, but whose answer is dropped.
	std::string Lost;
	std::function<void(const std::string &)> BeforeAnswer, AfterAnswer;
	std::function<void()> AfterFrame;
	/// The sequence number of the last request that reached the server.
	uint32_t LastRequest = 0;

	/// Absent while no control of this name can be tapped.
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
