#include "Moves.h"

#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Rendering/FigureBody.h"

namespace Tavro {

DESCRIBE(MoveStrip, StageView, Clip, Model, Count)

void MoveStrip::OnCreate()
{
	const auto clip = AnimationFiles::Find<Tavro::Clip>(Clip);
	Reach = 2.1f;
	for(int i = 0; clip && i < Count; ++i)
	{
		Object &figure = Object::Make(Model, &Owner());
		auto &body = figure.Add<FigureBody>();
		figure.SetLocalPosition({1.7f * (float(i) - float(Count - 1) / 2 - .15f), 0, 0});
		figure.SetLocalScale(Vec3(1, 1, 1) * (1.5f / body.Look.Height));
		ClipRun(clip, figure).Show(clip->Length * float(i) / float(Count));
	}
}

} // namespace Tavro
