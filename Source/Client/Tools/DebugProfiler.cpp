/*
 * Reports memory, errors and system facts on the screen of a phone with a development build, and
 * can show the frame rate. OnFrame opens it on a gesture or key, and the buttons fill the report
 * text, which Draw then shows in every frame. A report is a snapshot: its figures change only when
 * it is requested again. The asset figures come from searching the objects of the world and adding
 * up what they hold. While the panel is open, a dark image on a canvas of very high order lies
 * over the game's own interface.
 */
#include "DebugProfiler.h"

#include "Client/Tools/Overlay.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Device/Device.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Input.h"
#include "Utils/TavroString.h"

#include <SDL.h>
#include <malloc.h>
#include <set>

namespace Tavro {

DESCRIBE(DebugProfiler, Component)

namespace {

using AssetKind = DebugProfiler::AssetKind;

// Indexed by AssetKind, so the order must match it.
constexpr const char *KindNames[] = {"Texture", "AnimationClip", "Mesh", "AudioClip", "Shader"};

struct Weight {
	std::string Name;
	uint64_t Bytes;
};

std::vector<Weight> WeighTextures()
{
	std::vector<Weight> weights;
	// A picture shared by several images is counted once, under the name of the first object found
	// with it.
	std::set<const Picture *> known;
	for(const Ref<Image> &image : World::FindAll<Image>(true))
		if(const Picture *picture = image->Sprite.Picture.get(); picture && known.insert(picture).second)
			weights.push_back({image->Owner().Name, uint64_t(4) * picture->Width * picture->Height});
	return weights;
}

std::vector<Weight> WeighClips()
{
	std::vector<Weight> weights;
	// One set serves players and animators alike, so a clip that both use is weighed once.
	std::set<const Clip *> known;
	const auto add = [&](const std::shared_ptr<const Clip> &clip) {
		if(!clip || !known.insert(clip.get()).second)
			return;
		// The clip itself and the elements of its lists; the curves and their keys are added
		// below, since the tracks only refer to them.
		uint64_t bytes = sizeof(Clip) + std::span(clip->Tracks).size_bytes() + std::span(clip->Calls).size_bytes();
		for(const Clip::Track &track : clip->Tracks)
			for(const Curve &curve : track.Curves)
				bytes += sizeof(Curve) + std::span(curve.Keys).size_bytes();
		weights.push_back({clip->Name, bytes});
	};
	for(const Ref<ClipPlayer> &player : World::FindAll<ClipPlayer>(true))
		if(!player->Clip.empty())
			add(AnimationFiles::Find<Clip>(player->Clip));
	// An animator without a graph is skipped; otherwise the clips of all its graph's states count,
	// not just the one playing.
	for(const Ref<Animator> &animator : World::FindAll<Animator>(true))
		if(const auto graph = animator->Graph.empty() ? nullptr : AnimationFiles::Find<AnimatorGraph>(animator->Graph))
			for(const AnimatorGraph::State &state : graph->States)
				add(state.Clip);
	return weights;
}

std::vector<Weight> WeighMeshes()
{
	// Nothing is merged here: each body is weighed by its own points and triangles, even if two
	// look alike.
	std::vector<Weight> weights;
	for(const Ref<MeshBody> &mesh : World::FindAll<MeshBody>(true))
		weights.push_back({mesh->Owner().Name, std::span(mesh->Points).size_bytes() + std::span(mesh->Triangles).size_bytes()});
	return weights;
}

/// At the size of their 16-bit stereo samples, also before those are synthesized.
std::vector<Weight> WeighSounds()
{
	std::vector<Weight> weights;
	std::set<std::string> known;
	for(const Ref<AudioSource> &source : World::FindAll<AudioSource>(true)) {
		// A source without a clip is listed under the name of its object.
		const std::string &name = source->Clip.empty() ? source->Owner().Name : source->Clip;
		if(known.insert(name).second && source->Length() > 0)
			weights.push_back({name, uint64_t(source->Length() * AudioClip::Rate) * 2 * sizeof(int16_t)});
	}
	return weights;
}

/// What the objects of the world hold of a kind, the heaviest first. The game loads no shaders: SDL's renderer has its own.
std::vector<Weight> Weigh(AssetKind kind)
{
	// Shaders have no branch below, so their list stays empty and their total is 0.
	std::vector<Weight> weights;
	if(kind == AssetKind::Texture)
		weights = WeighTextures();
	else if(kind == AssetKind::AnimationClip)
		weights = WeighClips();
	else if(kind == AssetKind::Mesh)
		weights = WeighMeshes();
	else if(kind == AssetKind::AudioClip)
		weights = WeighSounds();
	// Numbered before sorting, so the number in such a name is the order of discovery and not the
	// rank in the report.
	for(size_t i = 0; i < weights.size(); ++i)
		if(weights[i].Name.empty())
			weights[i].Name = TavroString::Format("{0}_{1}", KindNames[int(kind)], i);
	// Entries of equal size keep the order in which they were found.
	std::ranges::stable_sort(weights, std::greater(), &Weight::Bytes);
	return weights;
}

// Searches the world anew on each call, so it belongs in a report made on request and not in the
// work of each frame.
uint64_t Total(AssetKind kind)
{
	uint64_t total = 0;
	for(const Weight &weight : Weigh(kind))
		total += weight.Bytes;
	return total;
}

} // namespace

void DebugProfiler::OnCreate()
{
	// One instance stays, and only on a phone with a development build. Any other destroys its
	// object before it records, draws or blocks anything.
	if(Instance || !Device::Get().IsPhone() || !Device::Get().IsDevelopmentBuild)
		return Owner().Destroy();
	Instance = this;
	// Keeps the profiler alive across changes of scene.
	Scene::Persist(Owner());
	_errors.emplace(LogChannel::Error);
	Overlay::Show(Owner(), {this, [this] { Draw(); }});

	_blocker = Object::Make("Blocker", &Owner());
	// One below the highest possible order, which leaves room for a single layer above it.
	_blocker->Add<Canvas>().Order = std::numeric_limits<int>::max() - 1;
	_blocker->Add<Image>().Color = {0, 0, 0, 96};
	// The blocker starts hidden, so the game can be used until the panel is opened.
	SetUiInputDisabled(false);
}

void DebugProfiler::OnStart()
{
	_fpsTime = GameTime::RealNow;
}

void DebugProfiler::OnFrame(float)
{
	// Three fingers at once, or F1 on a keyboard.
	if(Input::Get().Touches().size() > 2 || Input::Get().DidKeyGoDown(SDLK_F1)) {
		_isProfile = true;
		SetUiInputDisabled(true);
		UpdateAssetMemoryInfo(AssetKind::Texture);
	}
	CountFrame();
}

void DebugProfiler::CountFrame()
{
	const double elapsed = GameTime::RealNow - _fpsTime;
	// With an empty text, Draw leaves out the window of the frame rate.
	if(!_isFPSEnabled)
		return _frameRate.clear();
	// Frames are gathered for at least two seconds, so the figure is an average and the text stays
	// readable.
	if(elapsed < 2) {
		++_frameCount;
		return;
	}
	const Device &device = Device::Get();
	_frameRate =
	    TavroString::Format("FPS: {0:0.0} / RES: {1}x{2} / MEM: {3} / '{4}'", _frameCount / elapsed, device.Display.Width,
	                        device.Display.Height, MemorySize(device.MemoryInUse()), device.IsDevelopmentBuild ? "D" : "R");
	// The frame that ends one interval is the first of the next. At a steady 60 frames a second,
	// 119 more follow before two seconds are over, and 120 / 2 gives 60.0.
	_frameCount = 1;
	_fpsTime = GameTime::RealNow;
}

bool DebugProfiler::UiInputDisabled() const
{
	// The state of the blocker is the only record of this, so the two cannot disagree.
	return _blocker && _blocker->IsActive();
}

void DebugProfiler::SetUiInputDisabled(bool disabled)
{
	SetActive(_blocker, disabled);
}

// ---- Reports

std::string DebugProfiler::MemorySize(uint64_t bytes)
{
	// A unit is used only above its own size: 1024 bytes are still shown as 1024.0B, while 1536
	// become 1.5KB. Gigabytes stay in MB.
	const auto [unit, name] = bytes > 1 << 20   ? std::pair(1 << 20, "MB")
	                          : bytes > 1 << 10 ? std::pair(1 << 10, "KB")
	                                            : std::pair(1, "B");
	return TavroString::Format("{0:0.0}{1}", double(bytes) / unit, name);
}

void DebugProfiler::SetReport(std::string text)
{
	_report = std::move(text);
	// The pages belong to the asset list and would otherwise remain below the new text.
	_pages.clear();
}

void DebugProfiler::ClearErrorLog()
{
	if(_errors)
		_errors->Clear();
	// A space instead of an empty text keeps the report window open, since Draw skips it when
	// there is no text.
	SetReport(" ");
}

void DebugProfiler::UpdateAssetMemoryInfo(AssetKind kind)
{
	using enum AssetKind;
	const uint64_t reserved = Device::Get().MemoryInUse();
	const struct mallinfo2 heap = mallinfo2();
	// Blocks in use on the heap plus those mapped separately. The sum is capped at the reserved
	// amount, because the unsigned difference below would otherwise wrap round to a huge number.
	const uint64_t allocated = std::min<uint64_t>(heap.uordblks + heap.hblkhd, reserved);
	const auto size = [](AssetKind of) { return MemorySize(Total(of)); };
	const std::vector<Weight> weights = Weigh(kind);

	_report = TavroString::Format("TotalReservedMemory({0}) = _Allocated({1}) + _UnusedReserved({2})\n", MemorySize(reserved),
	                              MemorySize(allocated), MemorySize(reserved - allocated));
	_report += TavroString::Format("MonoHeapSize({0}) / _MonoUsedSize({1})\n", MemorySize(heap.arena), MemorySize(heap.uordblks));
	// Shaders are missing from the sum because their total is 0.
	_report += TavroString::Format("TotalAsset({0}) = _Texture({1}) + _Anim({2}) + _Shader({3}) + _Mesh({4}) + _Audio({5})\n\n",
	                               MemorySize(Total(Texture) + Total(AnimationClip) + Total(Mesh) + Total(AudioClip)),
	                               size(Texture), size(AnimationClip), size(Shader), size(Mesh), size(AudioClip));
	// Heap and assets lie within what the program has reserved.
	_report += TavroString::Format("** AllEntireMemory **  : {0}\nTotal {1} Count : {2} / {3}\n", MemorySize(reserved),
	                               KindNames[int(kind)], weights.size(), size(kind));
	_pages.clear();
	for(size_t i = 0; i < weights.size(); ++i) {
		// A new page starts once the last one has grown past PageLength, so a page can exceed it
		// by one entry, but no entry is split between two. The line break goes between entries,
		// not at the start of a page.
		if(_pages.empty() || _pages.back().size() > PageLength)
			_pages.emplace_back();
		else
			_pages.back() += '\n';
		_pages.back() += TavroString::Format("{0}. {1} : {2}", i + 1, weights[i].Name, MemorySize(weights[i].Bytes));
	}
}

void DebugProfiler::UpdateErrorLog()
{
	SetReport("=== Log Start ===\n\n");
	// Needs the recorder from OnCreate, which exists before the button that leads here can be
	// drawn. Errors that arrive later show up at the next press.
	for(const LogRecorder::Line &line : _errors->Lines())
		_report += line.Text + "\n\n";
}

/// What the device tells of itself, and what SDL and the graphics driver add.
static auto GatherFacts()
{
	// A copy, to which emplace only adds: where the device has already given a value, that one is
	// kept.
	auto facts = Device::Get().Facts;
	const auto flag = [](bool holds) { return holds ? "True" : "False"; };
	// SDL returns null while no audio driver is in use, which becomes False.
	facts.emplace("supportsAudio", flag(SDL_GetCurrentAudioDriver()));
	// The renderer is found through the window of the current OpenGL context. Without one, the
	// graphics facts below are not added.
	SDL_Renderer *renderer = SDL_GL_GetCurrentWindow() ? SDL_GetRenderer(SDL_GL_GetCurrentWindow()) : nullptr;
	if(SDL_RendererInfo info; renderer && SDL_GetRendererInfo(renderer, &info) == 0) {
		facts.emplace("graphicsDeviceType", info.name);
		facts.emplace("graphicsMultiThreaded", flag(false));
		facts.emplace("maxTextureSize", std::to_string(info.max_texture_width));
		facts.emplace("supportsRenderTextures", flag(info.flags & SDL_RENDERER_TARGETTEXTURE));
		// The numbers are GL_VENDOR, GL_RENDERER, GL_VERSION and GL_SHADING_LANGUAGE_VERSION.
		const auto getString = reinterpret_cast<const char *(*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
		// The function is looked up at run time and may be missing, and it may return null for a
		// name; in both cases the fact is left out.
		for(const auto &[fact, name] : {std::pair("graphicsDeviceVendor", 0x1F00u),
		                                {"graphicsDeviceName", 0x1F01u},
		                                {"graphicsDeviceVersion", 0x1F02u},
		                                {"graphicsShaderLevel", 0x8B8Cu}})
			if(const char *value = getString ? getString(name) : nullptr)
				facts.emplace(fact, value);
	}
	return facts;
}

void DebugProfiler::UpdateSystemInfo()
{
	// This list decides which facts are shown and in which order; one gathered above but not named
	// here does not appear.
	static constexpr const char *facts[] = {"deviceModel",
	                                        "deviceName",
	                                        "deviceType",
	                                        "deviceUniqueIdentifier",
	                                        "graphicsDeviceID",
	                                        "graphicsDeviceName",
	                                        "graphicsDeviceType",
	                                        "graphicsDeviceVendor",
	                                        "graphicsDeviceVersion",
	                                        "graphicsMemorySize",
	                                        "graphicsMultiThreaded",
	                                        "graphicsShaderLevel",
	                                        "maxTextureSize",
	                                        "npotSupport",
	                                        "operatingSystem",
	                                        "processorCount",
	                                        "processorFrequency",
	                                        "processorType",
	                                        "supportedRenderTargetCount",
	                                        "supports3DTextures",
	                                        "supportsAccelerometer",
	                                        "supportsAudio",
	                                        "supportsComputeShaders",
	                                        "supportsGyroscope",
	                                        "supportsImageEffects",
	                                        "supportsInstancing",
	                                        "supportsLocationService",
	                                        "supportsRawShadowDepthSampling",
	                                        "supportsRenderTextures",
	                                        "supportsRenderToCubemap",
	                                        "supportsShadows",
	                                        "supportsSparseTextures",
	                                        "supportsStencil",
	                                        "supportsVibration",
	                                        "systemMemorySize"};
	const Device &device = Device::Get();
	const auto values = GatherFacts();
	SetReport("");
	for(const char *fact : facts) {
		// A fact that neither the device nor SDL supplied is still listed, as n/a.
		const auto known = values.find(fact);
		_report += TavroString::Format("{0} : {1}\n", fact, known == values.end() ? "n/a" : known->second);
	}
	_report += TavroString::Format("resolution (w x h) : {0} x {1}\n", device.Display.Width, device.Display.Height);
}

// ---- On the screen

void DebugProfiler::Draw()
{
	// White, red and green; the button for the text colour steps through them modulo 3, so the
	// index stays within the table.
	static const ImVec4 colors[] = {{1, 1, 1, 1}, {1, 0, 0, 1}, {0, 1, 0, 1}};
	// Each call must be paired with ImGui::End, as the three uses below do.
	const auto begin = [this](const char *name, ImVec2 at, ImVec2 size, ImGuiWindowFlags flags) {
		ImGui::SetNextWindowPos(at);
		ImGui::SetNextWindowSize(size);
		ImGui::Begin(name, nullptr, flags | ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove);
		Overlay::SetFontSize(_fontSize);
	};
	const ImVec2 screen = ImGui::GetIO().DisplaySize;
	if(_isProfile) {
		// The top 50 units stay free for the frame rate. On a screen 1280 wide the buttons start
		// at 1090 and the report ends at 1080.
		begin("Buttons", {screen.x - 190, 50}, {190, screen.y - 50}, 0);
		DrawButtons();
		ImGui::End();
	}
	if(_isProfile && !_report.empty()) {
		begin("Report", {0, 50}, {screen.x - 200, screen.y - 70}, 0);
		Overlay::Write(_report, colors[_contentColorType]);
		for(const std::string &page : _pages)
			Overlay::Write(page, colors[_contentColorType]);
		ImGui::End();
	}
	// Independent of the panel, so the rate stays visible after Exit. The size of 0 fits the
	// window to its text, and without inputs it lets touches through.
	if(!_frameRate.empty()) {
		begin("Frame rate", {0, 0}, {0, 0}, ImGuiWindowFlags_NoInputs);
		ImGui::TextColored(colors[_contentColorType], "%s", _frameRate.c_str());
		ImGui::End();
	}
}

void DebugProfiler::DrawButtons()
{
	static constexpr const char *reports[] = {"Texture\nMemory", "Animation\nMemory", "Mesh\nMemory", "Sound\nMemory",
	                                          "Shader\nMemory"};
	// The width of -1 stretches the button to the edge of the window. The height of 75 is used
	// again below to place the last buttons.
	const auto button = [](const char *caption) { return ImGui::Button(caption, {-1, 75}); };
	// The position of a caption is cast to the kind, so the captions must keep the order of
	// AssetKind.
	for(size_t kind = 0; kind < std::size(reports); ++kind)
		if(button(reports[kind]))
			UpdateAssetMemoryInfo(AssetKind(kind));
	if(button("Log"))
		UpdateErrorLog();
	if(button("Log Clear"))
		ClearErrorLog();
	if(button("System\nInfo"))
		UpdateSystemInfo();
	if(button("Text\nColor"))
		_contentColorType = (_contentColorType + 1) % 3;
	// The caption names what a press will do, not the present state.
	if(button(UiInputDisabled() ? "Input\nEnabled" : "Input\nDisabled"))
		SetUiInputDisabled(!UiInputDisabled());
	if(button(_isFPSEnabled ? "FPS\nDisabled" : "FPS\nEnabled"))
		_isFPSEnabled = !_isFPSEnabled;
	if(button("Fort\nSizeUp"))
		Overlay::ChangeFontSize(_fontSize, 2);
	if(button("Fort\nSizeDown"))
		Overlay::ChangeFontSize(_fontSize, -2);

	// Sets the last three buttons against the lower edge: three heights with their spacing, and
	// the padding of the window. Another button here means changing the 3.
	ImGui::SetCursorPosY(ImGui::GetWindowHeight() - 3 * (75 + ImGui::GetStyle().ItemSpacing.y) -
	                     ImGui::GetStyle().WindowPadding.y);
	// Unreferenced memory is freed already; this returns it to the system.
	if(button("GC"))
		malloc_trim(0);
	// The empty text makes the report window disappear, unlike Log Clear, which leaves it open.
	if(button("Clear"))
		SetReport("");
	if(button("Exit")) {
		// The report is kept but not drawn; opening the panel again replaces it with the one on
		// textures.
		_isProfile = false;
		SetUiInputDisabled(false);
	}
}

} // namespace Tavro
