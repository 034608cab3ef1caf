#pragma once

#include "Engine/Rendering/Bodies.h"

#include <array>

namespace Tavro {

/// Lightning, a beam, a whip: a wavy line from one place to another. It is redrawn at intervals with another wave, as long as its
/// object lives.
class LineWaveEx : public Component {
public:
	/// How high a line's wave is: as it is, by its frequency, or another one each time.
	enum class AmpType { Normal, Frequency, Random };
	/// How many points it has: always as many, or by its length.
	enum class SizeType { FixedSize, ExtendedSize };
	friend auto WordsOf(AmpType) { return std::array{"Normal", "Frequency", "Random"}; }
	friend auto WordsOf(SizeType) { return std::array{"FixedSize", "ExtendedSize"}; }
	void Describe(Description &d) override;

	/// Itself, when nothing else is given. Without a target there is no line.
	Ref<Object> OptionalStart, OptionalTarget;
	/// The icon that lies along the line; without one it is a soft band. An unknown one switches the line off.
	std::string TraceMaterial;
	float TraceWidth = .3f;
	/// Seconds: how long one line stays, from one to the next, and before the first.
	float LineLifeTime = .5f, LineDrawRepeatRate = .5f, StartDelay = 0;
	/// How far the points between may jump, in shares of their distance.
	Vec3 PositionRandomize;
	/// The texture is a sprite sheet. The next frame comes with each new line, or at a fixed rate.
	int UvAnimationTileX = 24, UvAnimationTileY = 1;
	bool SyncTextureUVAndLineDrawing = true;
	float FramesPerSecond = 10;
	/// With each moment of the picture the wave follows its ends, and is another one.
	bool SyncVertexPosition = false;
	AmpType ampType = AmpType::Normal;
	Vec2 AmpRandom{.5f, 1.5f};
	SizeType sizeType = SizeType::FixedSize;
	int BaseSize = 10;
	float BaseJointGap = 1;
	Color StartColor{255, 0, 0}, EndColor{255, 235, 4};
	float Freq = 2.5f, Amp = 1;
	/// Where the wave begins, and whether it swells towards the middle.
	bool Centered = true, CentCrest = true, Warp = true, WarpInvert = false, Spiral = false;
	float WarpRandom = 0, WalkManual = 0, WalkAuto = 0;

	/// From now on.
	void Init();
	Vec3 StartPos() const { return OptionalStart ? OptionalStart->Position() : Owner().Position(); }
	Vec3 TargetPos() const { return OptionalTarget ? OptionalTarget->Position() : StartPos(); }

private:
	void MakeLine();
	void ClearLine();
	void UpdateFrame();
	void UpdateTextureUV();
	void UpdateVertexPosition();

	Ref<LineBody> _line;
	int _vertexCount = 0, _textureIndex = 0;
	float _ampT = 0, _walkShift = 0;
};

} // namespace Tavro
