#pragma once

#include "Engine/Rendering/Bodies.h"

#include <array>

namespace Tavro {

/// Lightning, a beam, a whip: a wavy line from one place to another. It is redrawn at intervals with another wave, as long as its
/// object lives.
class LineWaveEx : public Component {
public:
	/// The wave's amplitude: fixed, derived from the frequency, or random for each line.
	enum class AmpType { Normal, Frequency, Random };
	/// The number of points: fixed, or by the length of the line.
	enum class SizeType { FixedSize, ExtendedSize };
	friend auto WordsOf(AmpType) { return std::array{"Normal", "Frequency", "Random"}; }
	friend auto WordsOf(SizeType) { return std::array{"FixedSize", "ExtendedSize"}; }
	void Describe(Description &d) override;

	/// The start defaults to this object. Without a target no line is drawn.
	Ref<Object> OptionalStart, OptionalTarget;
	/// The icon that lies along the line; without one it is a soft band. An unknown one switches the line off.
	std::string TraceMaterial;
	float TraceWidth = .3f;
	/// In seconds: how long a line stays, the interval from one line to the next, and the delay before the first.
	float LineLifeTime = .5f, LineDrawRepeatRate = .5f, StartDelay = 0;
	/// The random displacement of the inner points, as a share of the distance between points.
	Vec3 PositionRandomize;
	/// The texture is a sprite sheet. The next frame comes with each new line, or at a fixed rate.
	int UvAnimationTileX = 24, UvAnimationTileY = 1;
	bool SyncTextureUVAndLineDrawing = true;
	float FramesPerSecond = 10;
	/// Recomputes the wave with every texture frame, so that it follows moving ends.
	bool SyncVertexPosition = false;
	AmpType ampType = AmpType::Normal;
	Vec2 AmpRandom{.5f, 1.5f};
	SizeType sizeType = SizeType::FixedSize;
	int BaseSize = 10;
	float BaseJointGap = 1;
	Color StartColor{255, 0, 0}, EndColor{255, 235, 4};
	float Freq = 2.5f, Amp = 1;
	/// The phase of the wave, its envelope along the line, and whether it is a spiral.
	bool Centered = true, CentCrest = true, Warp = true, WarpInvert = false, Spiral = false;
	float WarpRandom = 0, WalkManual = 0, WalkAuto = 0;

	/// Starts drawing lines.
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
