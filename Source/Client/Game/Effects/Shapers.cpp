/*
 * Gives effects their shape and size: it builds a flat fan mesh, fits a particle image to its
 * area, and hands cloud settings to the stage painter. The fan is built only on enabling, so later
 * changes to its fields show after the next one. The clouds are passed on at each Show.
 */
#include "Shapers.h"

#include "Engine/Rendering/Bodies.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/ParticleImage.h"

#include <numbers>

namespace Tavro {

DESCRIBE(FanShapeDraw, Component, degree, intervalDegree, beginOffsetDegree, radius, uvRadius, uvCenter)
DESCRIBE(ParticleScaleFitter, Component, PrevWidth, PrevHeight, PrevScale, Invalidate, Revert)
DESCRIBE(CloudController, StageBody, cloudTex, cloudColor, cloudScrollX, cloudScrollY, cloudScale, cloudSpeed, cloudThreshold,
         cloudSmooth, cloudSteepMasking)

void FanShapeDraw::OnEnable()
{
	const Ref<MeshBody> mesh = Owner().Get<MeshBody>();
	if(!mesh || intervalDegree == 0)
		return;
	const float whole = std::abs(degree), slice = std::abs(intervalDegree);
	const auto addCorner = [&](float way) {
		// The corner is cut off at the full opening: 12 degrees in slices of 5 end at 5, 10 and
		// 12. The sign of `degree` gives the direction.
		const float angle = (beginOffsetDegree + std::copysign(std::min(way, whole), degree)) * std::numbers::pi_v<float> / 180;
		const Vec2 ray{std::cos(angle), std::sin(angle)};
		mesh->Points.push_back({Vec3(ray.x, 0, ray.y) * radius, {}, uvCenter + ray * (radius > 0 ? uvRadius : -uvRadius)});
	};
	// The centre must stay at index 0, because every triangle starts there.
	mesh->Points = {{{}, {}, uvCenter}};
	mesh->Triangles.clear();
	for(int i = 0; float(i) * slice < whole; ++i) {
		addCorner(float(i) * slice);
		addCorner(float(i + 1) * slice);
		// Each slice adds two corners of its own. A positive opening swaps them, so that the fan
		// faces the same way whichever direction it opens.
		mesh->Triangles.insert(mesh->Triangles.end(), {0, 2 * i + 1 + (degree > 0), 2 * i + 2 - (degree > 0)});
	}
}

void ParticleScaleFitter::OnStart()
{
	RootScale = 1;
	for(Ref<Object> above = Owner(); above && !above->Get<Canvas>(); above = above->Parent())
		RootScale *= above->Scale.x;
	_valid = Owner().Get<ParticleImage>() && RootScale != 0;
	Invalidate();
}

void ParticleScaleFitter::Invalidate()
{
	if(PrevWidth <= 0 || PrevHeight <= 0)
		return;
	const Vec2 size = Owner().Size();
	if(const float scale = std::min(size.x / PrevWidth, size.y / PrevHeight) * PrevScale * RootScale; scale >= 10 && scale <= 900)
		SetScale(scale);
}

void ParticleScaleFitter::Revert()
{
	SetScale(100);
}

void ParticleScaleFitter::SetScale(float percent)
{
	// What lies above it enlarges the sparks by itself.
	if(_valid)
		Owner().Scale = Vec2{1, 1} * (percent / 100 / RootScale);
}

void ParticleScaleFitter::GetProperties()
{
	PrevWidth = Owner().Size().x;
	PrevHeight = Owner().Size().y;
	PrevScale = 100;
}

void CloudController::Show(StagePainter &stage)
{
	if(!stage.Settings.CloudOn)
		return;
	// The drift follows from the absolute time, so no offset has to be kept between frames.
	const Vec2 drift = Vec2{cloudScrollX, cloudScrollY} * (cloudSpeed * float(GameTime::Now));
	stage.Clouds = {cloudColor, cloudScale, drift + Vec2{0, stage.Settings.CloudGroundOffset}, cloudThreshold, cloudSmooth};
}

} // namespace Tavro
