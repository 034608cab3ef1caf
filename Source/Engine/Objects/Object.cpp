/*
 * Builds and changes the scene tree and keeps components in step with it. Attaching something or
 * changing the active flag ends in `Switch`, which creates, enables or disables the affected
 * components. `DestroyNow` takes the same path with the object marked as leaving, then marks the
 * branch absent and hands it to the world. Cloning builds a detached tree first and attaches it as
 * a whole. The geometry methods branch on `IsInterface`: a UI object works with `Offset`, `Scale`
 * and `Turn` over its layout area, a 3D object with its pose.
 */
#include "Engine/Objects/Object.h"

#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Time/Routines.h"

#include <algorithm>

namespace Tavro {

Object::~Object()
{
	// A child may be kept alive longer than its parent.
	for(const auto &child : _children)
		child->_parent = nullptr;
}

std::vector<std::string> Object::LayerNames{"Default"};

int Object::FindLayer(std::string_view name)
{
	auto it = std::find(LayerNames.begin(), LayerNames.end(), name);
	return it == LayerNames.end() ? -1 : int(it - LayerNames.begin());
}

Object &Object::Make(std::string name, Object *parent)
{
	auto made = std::make_shared<Object>(std::move(name));
	(parent ? *parent : *Scene::Active()._top).Attach(made);
	return *made;
}

Ref<Object> Object::Parent() const
{
	// The hidden node above a scene's roots counts as no parent here.
	return _parent && !_parent->_rootsOf ? _parent : nullptr;
}

void Object::SetParent(Object *parent, bool keepPlace)
{
	MustBePresent();
	if(!parent)
		parent = Scene::Active()._top.get();
	parent->MustBePresent();
	// `IsBelow` counts an object as below itself, so this also refuses the object as its own
	// parent.
	if(parent->IsBelow(*this))
		throw std::invalid_argument(Name + " can't go below itself");
	// The old place is read before the move, as it depends on the old ancestors. A UI object keeps
	// only its position, a 3D object its whole pose.
	bool flat = keepPlace && IsInterface();
	Vec3 position = flat ? Position() : Vec3();
	Pose pose = keepPlace && !flat ? WorldPose() : Pose();
	parent->Attach(Detach());
	if(flat)
		SetPosition(position);
	else if(keepPlace)
		OwnPose() = pose.Within(_parent->WorldPose());
}

Ref<Object> Object::Child(int index) const
{
	return index >= 0 && index < ChildCount() ? _children[index].get() : nullptr;
}

Ref<Object> Object::Child(std::string_view path) const
{
	size_t slash = path.find('/');
	// The first child with the name decides; a later namesake is not searched. For `A/B/C`, child
	// `A` is handed `B/C`.
	for(const auto &child : _children)
		if(child->Name == path.substr(0, slash))
			return slash == std::string_view::npos ? Ref<Object>(*child) : child->Child(path.substr(slash + 1));
	return {};
}

bool Object::IsBelow(const Object &above) const
{
	const Object *object = this;
	while(object && object != &above)
		object = object->_parent;
	return object;
}

int Object::Index() const
{
	if(!_parent)
		return 0;
	auto &all = _parent->_children;
	return int(std::find_if(all.begin(), all.end(), [this](const auto &child) { return child.get() == this; }) - all.begin());
}

void Object::SetIndex(int index)
{
	if(!_parent)
		return;
	auto &all = _parent->_children;
	auto from = all.begin() + Index(), to = all.begin() + std::clamp(index, 0, int(all.size()) - 1);
	// Rotating keeps the others in order: in A B C D, moving A to 2 gives B C A D, and moving D to
	// 1 gives A D B C.
	if(from < to)
		std::rotate(from, from + 1, to + 1);
	else
		std::rotate(to, from, from + 1);
}

void Object::PlaceLast()
{
	if(_parent)
		SetIndex(_parent->ChildCount());
}

Scene *Object::Scene() const
{
	const Object *object = this;
	while(object->_parent)
		object = object->_parent;
	return object->_rootsOf;
}

void Object::Attach(std::shared_ptr<Object> child)
{
	MustBePresent();
	// The child must already be out of any other parent's list. It is linked both ways before its
	// components run, so they see the new parent.
	child->_parent = this;
	child->_isPlaced = false;
	_children.push_back(child);
	child->SwitchAll();
}

void Object::Attach(std::shared_ptr<Component> component)
{
	MustBePresent();
	component->_owner = this;
	_components.push_back(component);
	Switch({component});
}

std::shared_ptr<Object> Object::Detach()
{
	// Taken before the erase, as the parent's list may hold the last owning pointer.
	std::shared_ptr<Object> self = std::static_pointer_cast<Object>(shared_from_this());
	if(_parent)
		std::erase(_parent->_children, self);
	_parent = nullptr;
	return self;
}

bool Object::IsActive() const
{
	const Object *object = this;
	// One inactive or leaving ancestor makes the whole branch inactive. So does a top without
	// `_rootsOf`, as in a clone that is not attached yet.
	while(object->_active && !object->_isLeaving) {
		if(!object->_parent)
			return object->_rootsOf;
		object = object->_parent;
	}
	return false;
}

void Object::SetActive(bool active)
{
	MustBePresent();
	if(std::exchange(_active, active) != active)
		SwitchAll();
}

void Object::SwitchAll()
{
	std::vector<std::shared_ptr<Component>> all;
	// When the object is active, branches switched off by their own flag stay off and are left
	// out; otherwise everything below is gathered.
	Gather(all, IsActive());
	Switch(all);
}

void Object::Switch(const std::vector<std::shared_ptr<Component>> &all)
{
	// Each call may deactivate or destroy any other component, so each is checked again before its turn.
	auto isAwake = [](const Component &c) { return c.IsPresent() && c._owner->IsActive(); };
	for(const auto &c : all)
		if(!c->_created && isAwake(*c)) {
			// Set before the call, so that a nested `Switch` does not create it twice; `_enabled`
			// is flipped early below for the same reason.
			c->_created = true;
			World::Guard(*c, "OnCreate", [&] { c->OnCreate(); });
		}
	for(const auto &c : all) {
		bool awake = isAwake(*c);
		if(!awake)
			Routines::End(*c);
		// Skips what is already in the wanted state and what was never created.
		if((awake && c->_switchedOn) == c->_enabled || !c->_created)
			continue;
		c->_enabled = !c->_enabled;
		if(c->_enabled) {
			World::List(*c);
			World::Guard(*c, "OnEnable", [&] { c->OnEnable(); });
		}
		else {
			c->_whileEnabled = nullptr;
			World::Guard(*c, "OnDisable", [&] { c->OnDisable(); });
		}
	}
}

void Object::Gather(std::vector<std::shared_ptr<Component>> &all, bool activeOnly) const
{
	all.insert(all.end(), _components.begin(), _components.end());
	for(const auto &child : _children)
		if(child->_active || !activeOnly)
			child->Gather(all, activeOnly);
}

void Object::MustBePresent() const
{
	if(!IsPresent())
		throw Absent("destroyed: " + Name);
}

void Object::Destroy()
{
	World::DestroyLater(*this, -1);
}
void Object::DestroyAfter(float seconds)
{
	World::DestroyLater(*this, seconds);
}

void Object::DestroyNow()
{
	// The mark stops a second call made from a callback. It also makes `IsActive` false, so the
	// `Switch` below disables the whole branch.
	if(!IsPresent() || std::exchange(_isLeaving, true))
		return;
	std::vector<std::shared_ptr<Component>> all;
	Gather(all, false);
	Switch(all);
	// `VanishAll` comes after this loop, so the branch is not yet marked absent during
	// `OnDestroy`. Clearing `_created` also makes a `Switch` that is still running skip the
	// component.
	for(const auto &c : all)
		if(std::exchange(c->_created, false))
			World::Guard(*c, "OnDestroy", [&] { c->OnDestroy(); });
	VanishAll();
	World::Bury(Detach());
}

void Object::VanishAll()
{
	Vanish();
	for(const auto &component : _components)
		component->Vanish();
	for(const auto &child : _children)
		child->VanishAll();
}

void Object::DestroyChildrenNow()
{
	for(const auto &child : Children())
		child->DestroyNow();
}

Object &Object::Clone(Object *parent) const
{
	std::shared_ptr<Object> copy = Twin();
	(parent ? *parent : _parent ? *_parent : *Scene::Active()._top).Attach(copy);
	return *copy;
}

std::shared_ptr<Object> Object::Twin() const
{
	Copies copies;
	std::shared_ptr<Object> copy = Copy(copies);
	// Fields follow once the map is complete, so a reference can also be redirected to something
	// that was copied later than its holder.
	for(auto [from, to] : copies)
		if(auto *component = dynamic_cast<Component *>(to))
			for(const Field &field : ComponentClass::DescriptionOf(*component).fields)
				field.Copy(component, static_cast<const Component *>(from), copies);
	return copy;
}

std::shared_ptr<Object> Object::Copy(Copies &copies) const
{
	auto copy = std::make_shared<Object>(Name);
	copies[this] = copy.get();
	// Takes only the `Placement` part. A new member of `Object` that clones should keep needs its
	// own line here.
	static_cast<Placement &>(*copy) = *this;
	copy->Tag = Tag;
	copy->Layer = Layer;
	copy->_active = _active;
	copy->Offset = Offset;
	copy->Scale = Scale;
	copy->Turn = Turn;
	copy->Alpha = Alpha;
	if(_pose)
		copy->_pose = std::make_unique<Pose>(*_pose);
	copy->_components.reserve(_components.size());
	for(const auto &component : _components) {
		const ComponentClass &type = ComponentClass::Of(*component);
		if(!type.make)
			throw std::logic_error("components of " + type.name + " can't be copied: the class is not described");
		copy->_components.push_back(type.make());
		Component &twin = *copy->_components.back();
		twin._owner = copy.get();
		twin._class = &type;
		copies[component.get()] = &twin;
	}
	copy->_children.reserve(_children.size());
	for(const auto &child : _children) {
		copy->_children.push_back(child->Copy(copies));
		copy->_children.back()->_parent = copy.get();
	}
	return copy;
}

Ref<Component> Object::Add(std::string_view className)
{
	const ComponentClass *type = ComponentClass::Find(className);
	if(!type || !type->make)
		return {};
	std::shared_ptr<Component> made = type->make();
	Attach(made);
	return *made;
}

bool Object::Send(std::string_view operation, const Argument &argument)
{
	bool any = false;
	// Loops over a copy, as an operation may add components. One that has vanished before its turn
	// is skipped and does not count.
	for(const auto &component : std::vector(_components))
		if(const Operation *found = ComponentClass::DescriptionOf(*component).FindOperation(operation);
		   found && component->IsPresent()) {
			any = true;
			World::Guard(*component, found->name, [&] { found->Call(*component, argument); });
		}
	return any;
}

const Description &Object::Fields()
{
	// The sample object gives the address that offsets count from and is kept for good. Writing
	// `Active` through its field sets the flag alone; `SetActive` also switches components.
	static const Description &fields = [&]() -> Description & {
		auto &any = *new Object;
		auto &d = *new Description(&any);
#define ADD_FIELD(NAME) d.Add(#NAME, any, &Object::NAME);
		FOR_EACH(ADD_FIELD, Name, Tag, Dock, At, Width, Height, Margin, Padding, Pivot, Offset, Scale, Turn, Alpha)
#undef ADD_FIELD
		d.Add("Active", any, &Object::_active);
		return d;
	}();
	return fields;
}

bool Object::IsInterface() const
{
	// The nearest answer upwards wins, and on each object the pose is checked before the widgets.
	// Creating a pose therefore turns a UI object into a 3D one, which is why the setters ask here
	// before they call `OwnPose`.
	for(const Object *object = this; object; object = object->_parent) {
		if(object->_pose)
			return false;
		for(const auto &component : object->_components)
			if(component->AsWidget())
				return true;
	}
	return false;
}

Pose &Object::OwnPose()
{
	if(!_pose)
		_pose = std::make_unique<Pose>();
	return *_pose;
}

Pose Object::WorldPose() const
{
	Pose pose = _pose ? *_pose : Pose();
	for(const Object *above = _parent; above; above = above->_parent)
		if(above->_pose)
			pose = *above->_pose * pose;
	return pose;
}

Affine Object::OwnTransform() const
{
	Vec2 pivot = Area.At(Pivot), at = pivot + Offset;
	float angle = Turn * float(M_PI) / 180, c = std::cos(angle), s = std::sin(angle);
	Affine change{c * Scale.x, s * Scale.x, -s * Scale.y, c * Scale.y, 0, 0};
	// Shifts the result so that the pivot lands on `at`. With the pivot at (50, 20), `Offset` (10,
	// 0), `Scale` 2 and no turn, `moved` is (100, 40), the shift is (-40, -20), and the pivot maps
	// to (60, 20).
	Vec2 moved = change * pivot;
	change.e = at.x - moved.x;
	change.f = at.y - moved.y;
	return change;
}

Affine Object::ScreenTransform() const
{
	Affine all;
	for(const Object *object = this; object; object = object->_parent)
		if(object->IsMoved())
			all = object->OwnTransform() * all;
	return all;
}

Rect Object::ScreenArea() const
{
	Affine change = ScreenTransform();
	Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
	// A turned area has slanted edges, so all four corners count: a 100 by 100 square turned by 45
	// degrees covers about 141 by 141.
	for(Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
		Vec2 p = change * Area.At(corner);
		low = {std::min(low.x, p.x), std::min(low.y, p.y)};
		high = {std::max(high.x, p.x), std::max(high.y, p.y)};
	}
	return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vec2 Object::Size() const
{
	return _isPlaced ? Area.Size() : Vec2{Width.units, Height.units};
}

Vec3 Object::Position() const
{
	if(!IsInterface())
		return WorldPose().position;
	Layout::Need(*this);
	return ScreenTransform() * Area.At(Pivot);
}

void Object::SetPosition(Vec3 position)
{
	if(!IsInterface()) {
		OwnPose().position = _parent ? _parent->WorldPose().In(position) : position;
		return;
	}
	Layout::Need(*this);
	// Scale and turn leave the object's own pivot in place, so only the ancestors are undone. If
	// those are unmoved and the pivot is at (50, 20), position (80, 20) gives `Offset` (30, 0).
	Offset = (_parent ? _parent->ScreenTransform().Inverse() * position.Flat() : position.Flat()) - Area.At(Pivot);
}

Vec3 Object::LocalPosition() const
{
	if(!IsInterface())
		return _pose ? _pose->position : Vec3();
	Layout::Need(*this);
	// Both pivots are in layout coordinates, so the parent's own offset, scale and turn play no
	// part.
	return Area.At(Pivot) + Offset - (_parent ? _parent->Area.At(_parent->Pivot) : Vec2());
}

void Object::SetLocalPosition(Vec3 position)
{
	if(!IsInterface())
		OwnPose().position = position;
	else
		Offset += position.Flat() - LocalPosition().Flat();
}

Vec3 Object::ToWorld(Vec3 local) const
{
	return IsInterface() ? Vec3(ScreenTransform() * (Area.At(Pivot) + local.Flat())) : WorldPose().Out(local);
}

void Object::TurnAbout(Vec3 point, Vec3 axis, float degrees)
{
	Quat turn = Quat::About(axis, degrees);
	// Swings the arm from the point to the object: around the origin, 180 degrees about z takes
	// (1, 0, 0) to (-1, 0, 0).
	SetPosition(point + turn * (Position() - point));
	SetRotation(turn * Rotation());
}

Quat Object::Rotation() const
{
	if(!IsInterface())
		return WorldPose().rotation;
	float turn = 0;
	// Flat turns add up: 30 degrees under a parent's 45 gives 75.
	for(const Object *object = this; object; object = object->_parent)
		turn += object->Turn;
	return Quat::Euler({0, 0, turn});
}

void Object::SetRotation(Quat rotation)
{
	SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

Quat Object::LocalRotation() const
{
	return IsInterface() ? Quat::Euler({0, 0, Turn}) : _pose ? _pose->rotation : Quat();
}

void Object::SetLocalRotation(Quat rotation)
{
	if(IsInterface())
		Turn = rotation.ToEuler().z;
	else
		OwnPose().rotation = rotation;
}

void Object::SetLocalEuler(Vec3 degrees)
{
	// Stored as given, so 720 degrees stays 720; a quaternion would lose the full turns.
	if(IsInterface())
		Turn = degrees.z;
	else
		OwnPose().rotation = Quat::Euler(degrees);
}

Vec3 Object::LocalScale() const
{
	// A UI object has no depth: z reads as 1, and `SetLocalScale` drops it.
	return IsInterface() ? Vec3(Scale.x, Scale.y, 1) : _pose ? _pose->scale : Vec3(1, 1, 1);
}

void Object::SetLocalScale(Vec3 scale)
{
	if(IsInterface())
		Scale = scale.Flat();
	else
		OwnPose().scale = scale;
}

} // namespace Tavro
