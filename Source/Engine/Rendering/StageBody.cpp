/*
 * Keeps a list of the enabled bodies and submits those whose layer is in the mask and whose
 * nearest ancestor with a widget is the given space.
 */
#include "Engine/Rendering/StageBody.h"

namespace Tavro {

static std::vector<StageBody *> &Bodies()
{
	// Never destroyed, so a body disabled while the program exits still finds the list.
	static auto &bodies = *new std::vector<StageBody *>;
	return bodies;
}

void StageBody::OnEnable()
{
	Owner().EnterSpace();
	Bodies().push_back(this);
}

void StageBody::OnDisable()
{
	std::erase(Bodies(), this);
}

const Object *StageBody::SpaceOf(const Object &object)
{
	for(Ref<Object> above = object.Parent(); above; above = above->Parent())
		for(const auto &component : above->Components())
			if(component->AsWidget())
				return above.Get();
	return nullptr;
}

void StageBody::ShowAll(StagePainter &stage, const Object *space, uint64_t layers)
{
	for(StageBody *body : Bodies())
		if(layers >> body->Owner().Layer & 1 && SpaceOf(body->Owner()) == space)
			body->Show(stage);
}

} // namespace Tavro
