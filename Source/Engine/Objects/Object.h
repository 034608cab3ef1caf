#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Objects/Pose.h"
#include "Engine/UI/Layout.h"

namespace Tavro {

class Scene;

/// A named node of a scene's tree, with components and children. Owned by its parent.
///
/// An object with a widget, or below one, is a UI object: the layout gives it an area, and animation moves, scales, turns and
/// fades it from there. Any other object is a 3D object with a pose, which takes no memory until the object is moved. A
/// `position` in a template makes an object and its descendants 3D objects, even inside the UI. Position, rotation and scale work
/// for both.
class Object final : public Entity, public Placement {
public:
	explicit Object(std::string name = "") : Name(std::move(name)) {}
	~Object();
	/// Creates an object in the active scene, or under a parent.
	static Object &Make(std::string name, Object *parent = nullptr);

	/// Absent for the roots of a scene.
	Ref<Object> Parent() const;
	/// Makes it the parent's last child, or a root of the active scene. `keepPlace` keeps its world position.
	void SetParent(Object *parent, bool keepPlace = false);
	/// A copy of the list, so that children may be created or destroyed while iterating.
	std::vector<std::shared_ptr<Object>> Children() const { return _children; }
	/// The list itself, for loops that do not change it: layout, drawing, hit tests.
	const std::vector<std::shared_ptr<Object>> &ChildrenInPlace() const { return _children; }
	int ChildCount() const { return int(_children.size()); }
	Ref<Object> Child(int index) const;
	/// Finds a descendant by name or path: "UIPopup/ModalBase".
	Ref<Object> Child(std::string_view path) const;
	bool IsBelow(const Object &above) const;
	/// The sibling index; later siblings are drawn on top.
	int Index() const;
	void SetIndex(int index);
	void PlaceFirst() { SetIndex(0); }
	void PlaceLast();
	Tavro::Scene *Scene() const;

	bool IsActive() const;
	bool IsActiveSelf() const { return _active; }
	/// Everything below is disabled or enabled when this returns.
	void SetActive(bool active);

	/// Destroys the object at the end of the frame.
	void Destroy();
	/// Disables and destroys the object before returning. Calls that are running in it continue safely.
	void DestroyNow();
	/// Destroys the object after a delay in game time.
	void DestroyAfter(float seconds);
	void DestroyChildrenNow();
	/// A copy with everything below it, beside this one or under another parent, as the last child. References inside
	/// point into the copy. It is created and enabled when this returns, unless it is inactive like the original.
	Object &Clone(Object *parent = nullptr) const;

	/// On an active object, the new component is created and enabled when this returns.
	template <class T> T &Add();
	/// Adds a component by class name; absent when there is no such class.
	Ref<Component> Add(std::string_view className);
	const std::vector<std::shared_ptr<Component>> &Components() const { return _components; }
	/// The component of this class or interface.
	template <class T> Ref<T> Get() const;
	/// Like `Get`, but adds the component if it is missing.
	template <class T> T &Require();
	/// The first such component on this object or a descendant, depth first.
	template <class T> Ref<T> Below(bool evenInactive = false) const;
	template <class T> std::vector<Ref<T>> AllBelow(bool evenInactive = false) const;
	/// The first such component on this object or an ancestor.
	template <class T> Ref<T> Above() const;

	/// Calls the operation on every component that has it. False when none has.
	bool Send(std::string_view operation, const Argument &argument = {});

	/// True for a UI object, false for a 3D object.
	bool IsInterface() const;
	/// Makes the object and its descendants 3D objects, even under a UI parent.
	void EnterSpace() { OwnPose(); }
	/// The world position; for a UI object, the screen position of its pivot.
	Vec3 Position() const;
	void SetPosition(Vec3 position);
	/// The position relative to the parent; for a UI object, to the parent's pivot.
	Vec3 LocalPosition() const;
	void SetLocalPosition(Vec3 position);
	Quat Rotation() const;
	void SetRotation(Quat rotation);
	Quat LocalRotation() const;
	void SetLocalRotation(Quat rotation);
	Vec3 LocalEuler() const { return LocalRotation().ToEuler(); }
	void SetLocalEuler(Vec3 degrees);
	void LookAt(Vec3 target) { SetRotation(Quat::Look(target - Position())); }
	/// Rotates the object around an axis through a world point.
	void TurnAbout(Vec3 point, Vec3 axis, float degrees);
	Vec3 LocalScale() const;
	void SetLocalScale(Vec3 scale);
	/// Transforms a local point to world or screen coordinates.
	Vec3 ToWorld(Vec3 local) const;
	/// For a 3D object: its pose combined with those of all ancestors.
	Pose WorldPose() const;
	/// For a UI object: the animated offset, scale and turn of it and all ancestors, applied on top of the layout.
	Affine ScreenTransform() const;
	/// Like `ScreenTransform`, without the ancestors.
	Affine OwnTransform() const;
	bool IsMoved() const { return Offset != Vec2() || Scale != Vec2{1, 1} || Turn != 0; }
	/// The rectangle of the screen that it covers.
	Rect ScreenArea() const;
	/// The size of its area; before the first layout, its own width and height.
	Vec2 Size() const;

	/// The fields that a template can give to any object.
	static const Description &Fields();

	std::string Name;
	std::string Tag;
	/// The layer, which decides which cameras see it: an index into the layer names.
	int Layer = 0;
	static std::vector<std::string> LayerNames;
	/// -1 when there is none of this name.
	static int FindLayer(std::string_view name);

	/// Where the layout put it: final at the end of each frame, or after `Layout::Now`.
	Rect Area;
	/// For animation, on top of the layout and never touched by it: offset, scale, rotation in degrees, and an alpha that
	/// descendants inherit.
	Vec2 Offset;
	Vec2 Scale{1, 1};
	float Turn = 0, Alpha = 1;

private:
	void Attach(std::shared_ptr<Object> child);
	void Attach(std::shared_ptr<Component> component);
	std::shared_ptr<Object> Detach();
	/// Brings components in line with the activity of their objects: all are created before the first is enabled.
	static void Switch(const std::vector<std::shared_ptr<Component>> &all);
	void SwitchAll();
	void Gather(std::vector<std::shared_ptr<Component>> &all, bool activeOnly) const;
	void VanishAll();
	std::shared_ptr<Object> Copy(Copies &copies) const;
	/// A clone that is not attached to a scene yet.
	std::shared_ptr<Object> Twin() const;
	Pose &OwnPose();
	void MustBePresent() const;

	Object *_parent = nullptr;
	std::vector<std::shared_ptr<Object>> _children;
	std::vector<std::shared_ptr<Component>> _components;
	std::unique_ptr<Pose> _pose;
	/// Set only on the hidden parent of a scene's roots.
	Tavro::Scene *_rootsOf = nullptr;
	bool _active = true, _isLeaving = false;

	bool _isPlaced = false;
	/// The layout's cached measurement, and the pass that it is from.
	unsigned _measuredIn = 0;
	float _measuredWidth = 0;
	Vec2 _measured;

	friend class Component;
	friend class Layout;
	friend class Scene;
	friend class Template;
	friend class TemplateBuilder;
	friend class World;
};

/// Copies the object that carries this component, as the last child of a parent: `Clone(Prefab, *Content)`.
template <class T> Ref<T> Clone(const Ref<T> &original, Object *parent = nullptr);

namespace TavroUtil {
inline void Destroy(const Ref<Object> &object)
{
	object.If([](Object &present) { present.Destroy(); });
}
} // namespace TavroUtil

template <class T> T &Object::Add()
{
	auto made = std::make_shared<T>();
	Attach(made);
	return *made;
}

template <class T> Ref<T> Object::Get() const
{
	if constexpr(std::is_same_v<T, Object>)
		return const_cast<Object *>(this);
	else
		for(const auto &component : _components)
			if(auto *found = dynamic_cast<T *>(component.get()); found && component->IsPresent())
				return found;
	return {};
}

template <class T> T &Object::Require()
{
	if(Ref<T> found = Get<T>())
		return *found;
	return Add<T>();
}

template <class T> Ref<T> Object::Below(bool evenInactive) const
{
	if(!evenInactive && !_active)
		return {};
	if(auto found = Get<T>())
		return found;
	for(const auto &child : _children)
		if(auto found = child->Below<T>(evenInactive))
			return found;
	return {};
}

template <class T> std::vector<Ref<T>> Object::AllBelow(bool evenInactive) const
{
	std::vector<Ref<T>> all;
	auto gather = [&](auto &self, const Object &object) -> void {
		if(!evenInactive && !object._active)
			return;
		if constexpr(std::is_same_v<T, Object>)
			all.push_back(const_cast<Object *>(&object));
		else
			for(const auto &component : object._components)
				if(auto *found = dynamic_cast<T *>(component.get()); found && component->IsPresent())
					all.push_back(found);
		for(const auto &child : object._children)
			self(self, *child);
	};
	gather(gather, *this);
	return all;
}

template <class T> Ref<T> Object::Above() const
{
	for(const Object *object = this; object; object = object->_parent)
		if(auto found = object->Get<T>())
			return found;
	return {};
}

template <class T> Ref<T> Clone(const Ref<T> &original, Object *parent)
{
	if constexpr(std::is_same_v<T, Object>)
		return original->Clone(parent);
	else
		return dynamic_cast<const Component &>(*original).Owner().Clone(parent).template Get<T>();
}

} // namespace Tavro
