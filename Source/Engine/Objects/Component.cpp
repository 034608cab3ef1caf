#include "Engine/Objects/Component.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/Routines.h"

namespace Tavro {

void Component::Describe(Description &d)
{
	d.Add("Enabled", *this, &Component::_switchedOn);
}

bool Component::IsActiveAndEnabled() const
{
	return _switchedOn && IsPresent() && _owner && _owner->IsActive();
}

void Component::SetEnabled(bool enabled)
{
	if(std::exchange(_switchedOn, enabled) != enabled && _owner)
		Object::Switch({std::static_pointer_cast<Component>(shared_from_this())});
}

RoutineHandle Component::StartRoutine(Routine routine)
{
	if(!IsPresent())
		throw Absent("a destroyed " + ClassName(typeid(*this)) + " starts no routine");
	if(!_owner || !_owner->IsActive()) {
		World::Warn("no routine starts on an inactive object: " + ClassName(typeid(*this)));
		return {};
	}
	return Routines::Start(*this, std::move(routine));
}

Mortal *Component::WhileEnabled()
{
	static struct Gone : Mortal {
		Gone() { Vanish(); }
	} gone;
	if(!_enabled)
		return &gone;
	if(!_whileEnabled)
		_whileEnabled = std::make_unique<Mortal>();
	return _whileEnabled.get();
}

void Component::StopRoutines()
{
	Routines::End(*this);
}

Component::DelayedCall Component::FindCall(std::string_view operation)
{
	const Operation *found = ComponentClass::DescriptionOf(*this).FindOperation(operation);
	if(found && std::holds_alternative<DelayedCall>(found->call))
		return std::get<DelayedCall>(found->call);
	World::Warn(ClassName(typeid(*this)) + " has no operation " + std::string(operation) + " without an argument");
	return nullptr;
}

std::shared_ptr<void> Component::KeepAll()
{
	// Keep the object too, so that `Owner()` stays valid.
	using Both = std::pair<std::shared_ptr<Entity>, std::shared_ptr<Entity>>;
	return std::make_shared<Both>(shared_from_this(), _owner ? _owner->shared_from_this() : nullptr);
}

} // namespace Tavro
