#include "LineWaveEx.h"

#include "Engine/Rendering/Drawing.h"
#include "Engine/Time/GameTime.h"
#include "Utils/TavroRandom.h"

#include <cmath>
#include <numbers>

namespace Tavro {

DESCRIBE(LineWaveEx, Component, OptionalStart, OptionalTarget, TraceMaterial, ampType, sizeType, TraceWidth, LineLifeTime,
         LineDrawRepeatRate, StartDelay, PositionRandomize, UvAnimationTileX, UvAnimationTileY, SyncTextureUVAndLineDrawing,
         FramesPerSecond, SyncVertexPosition, AmpRandom, BaseSize, BaseJointGap, StartColor, EndColor, Freq, Amp, Centered,
         CentCrest, Warp, WarpInvert, Spiral, WarpRandom, WalkManual, WalkAuto)

static constexpr float Pi = std::numbers::pi_v<float>;

static float Between(float from, float to)
{
	return from + (to - from) * TavroRandom::Prob();
}

void LineWaveEx::Init()
{
	_line = Owner().Require<LineBody>();
	_line->SetEnabled(false);
	LineDrawRepeatRate = std::max(LineDrawRepeatRate, LineLifeTime);
	CancelInvoke();
	_textureIndex = 0;
	if(!TraceMaterial.empty()) {
		PictureStore &pictures = Drawing::Get().Pictures;
		if(!pictures.HasIcon(TraceMaterial))
			return SetEnabled(false);
		_line->Sprite = pictures.Icon(TraceMaterial, PictureStore::Distant);
	}
	if(StartDelay > 0)
		InvokeAfter(&LineWaveEx::MakeLine, StartDelay);
	else
		MakeLine();
}

void LineWaveEx::MakeLine()
{
	if(!_line || !OptionalTarget)
		return;
	_line->From = StartColor;
	_line->To = EndColor;
	_line->Width = TraceWidth;
	const float length = (TargetPos() - StartPos()).Length();
	// Its own x axis points to the target.
	Owner().LookAt(TargetPos());
	Owner().TurnAbout(Owner().Position(), Owner().Rotation() * Vec3(0, 1, 0), -90);
	const int count = sizeType == SizeType::FixedSize ? BaseSize : int(std::nearbyint(length / BaseJointGap));
	_vertexCount = count < 3 ? 2 : count;
	_ampT = Amp * (ampType == AmpType::Normal      ? 1
	               : ampType == AmpType::Frequency ? std::sin(Freq * Pi)
	                                               : std::sin(Between(0, 360) * Pi) * Between(AmpRandom.x, AmpRandom.y));
	if(Warp && WarpInvert)
		_ampT /= 2;
	if(!SyncVertexPosition)
		UpdateVertexPosition();
	CancelInvoke(&LineWaveEx::UpdateFrame);
	if(!SyncTextureUVAndLineDrawing && FramesPerSecond > 0)
		InvokeRepeating(&LineWaveEx::UpdateFrame, 1 / FramesPerSecond, 1 / FramesPerSecond);
	else if(!SyncTextureUVAndLineDrawing)
		_textureIndex = -1;
	UpdateFrame();
	_line->SetEnabled(true);
	InvokeAfter(&LineWaveEx::ClearLine, LineLifeTime);
}

void LineWaveEx::ClearLine()
{
	if(!_line)
		return;
	_line->SetEnabled(false);
	InvokeAfter(&LineWaveEx::MakeLine, LineDrawRepeatRate - LineLifeTime);
}

void LineWaveEx::UpdateFrame()
{
	UpdateTextureUV();
	if(SyncVertexPosition)
		UpdateVertexPosition();
}

/// From left to right, the uppermost row first.
void LineWaveEx::UpdateTextureUV()
{
	const int columns = std::max(1, UvAnimationTileX), rows = std::max(1, UvAnimationTileY);
	_textureIndex = (_textureIndex + 1) % (columns * rows);
	_line->Part = {float(_textureIndex % columns) / float(columns), float(_textureIndex / columns) / float(rows),
	               1 / float(columns), 1 / float(rows)};
}

void LineWaveEx::UpdateVertexPosition()
{
	const int n = _vertexCount;
	if(n < 1 || !_line)
		return;
	const Vec3 start = StartPos(), way = TargetPos() - start;
	_line->Points.assign(size_t(n) + 1, start);
	const float walk = WalkAuto / float(n) * GameTime::Step;
	// The first point stays at the start, and takes its share of the walk all the same.
	_walkShift += walk;
	for(int i = 1; i < n; ++i) {
		_walkShift += walk;
		float angle = Freq * float(i) * 2 * Pi / float(n) + WalkManual + _walkShift;
		if(Centered)
			angle -= Freq * Pi + (CentCrest ? Pi / 2 : 0);
		float swell = 1;
		if(Warp) {
			swell = std::sin((1 + std::max(0.f, WarpRandom)) * Pi * float(n - i) / float(n));
			if(WarpInvert)
				swell = 1 / swell;
		}
		Vec3 &point = _line->Points[size_t(i)];
		point += way * (float(i) / float(n)) + Vec3(std::sin(angle), 0, Spiral ? std::cos(angle) : 0) * (_ampT * swell);
		const auto jump = [&](float most, float along) {
			return Between(-1, 1) * std::min(std::abs(most), .5f) * along / float(n);
		};
		point += Vec3(jump(PositionRandomize.x, way.x), jump(PositionRandomize.y, way.y), jump(PositionRandomize.z, way.z));
	}
	_line->Points[size_t(n)] = start + way;
}

} // namespace Tavro
