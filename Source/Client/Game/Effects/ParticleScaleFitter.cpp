/*
 * Fits the scale of a particle image to its object's current size, compared with a recorded one.
 * OnStart must run first, since until then SetScale does nothing.
 */
#include "ParticleScaleFitter.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/ParticleImage.h"

namespace Tavro {

DESCRIBE(ParticleScaleFitter, Component, PrevWidth, PrevHeight, PrevScale, Invalidate, Revert)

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
	// RootScale cancels out in SetScale and matters only for the range check. A ratio of 1.5 at
	// 100 percent under a root of .5 gives 75, which passes, and then a scale of 1.5.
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

} // namespace Tavro
