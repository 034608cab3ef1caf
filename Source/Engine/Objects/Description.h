#pragma once

#include "Engine/Objects/Ref.h"
#include "Engine/Objects/Values.h"

#include <string_view>
#include <unordered_map>
#include <variant>

/// Describes and registers a component class, in its source file: class, base class, then the names of the fields and
/// operations that templates, events and copies may use. The header declares `void Describe(Description &d) override;`
///   DESCRIBE(MissionPopup, TavroPopup, TagGroup, MissionSection, OnInfoButton)
#define DESCRIBE(CLASS, BASE, ...)                                                                                               \
	static const ::Tavro::Registered<CLASS> registered##CLASS(#CLASS);                                                           \
	void CLASS::Describe(::Tavro::Description &d)                                                                                \
	{                                                                                                                            \
		using Self [[maybe_unused]] = CLASS;                                                                                     \
		BASE::Describe(d);                                                                                                       \
		FOR_EACH(DESCRIBE_MEMBER, __VA_ARGS__)                                                                                   \
	}
#define DESCRIBE_MEMBER(NAME) d.Add(#NAME, *this, &Self::NAME);

#define FOR_EACH(MACRO, ...) __VA_OPT__(FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(FOR_EACH_NEXT(MACRO, __VA_ARGS__))))))
#define FOR_EACH_3(...) FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(__VA_ARGS__))))
#define FOR_EACH_2(...) FOR_EACH_1(FOR_EACH_1(FOR_EACH_1(FOR_EACH_1(__VA_ARGS__))))
#define FOR_EACH_1(...) __VA_ARGS__
#define FOR_EACH_NEXT(MACRO, FIRST, ...) MACRO(FIRST) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_NONE(MACRO, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_NEXT
#define FOR_EACH_NONE ()

namespace Tavro {

class Binding;
class Component;
class Object;

/// Maps each cloned object or component to its clone.
using Copies = std::unordered_map<const Entity *, Entity *>;

/// Type-erased operations on a field: one table for each field type.
struct FieldKind {
	/// The type of the field; of a reference or a list of them, the type that it points to.
	const std::type_info &type;
	void (*read)(void *field, const std::string &text) = nullptr;
	void (*copy)(void *field, const void *from) = nullptr;
	/// Only for references: casts the entity to the field's target type; null when it is not of that type.
	void *(*cast)(Entity &entity) = nullptr;
	/// Only for lists of references: all of them, after adding one if asked for.
	std::pair<AnyRef *, size_t> (*list)(void *field, bool add) = nullptr;
	/// Only for events: the operation that the template names.
	Binding &(*event)(void *field) = nullptr;
};

template <class T> struct KindOf {
	static constexpr FieldKind kind = {
	    typeid(T), [](void *field, const std::string &text) { ReadValue(*static_cast<T *>(field), text); },
	    [](void *field, const void *from) { *static_cast<T *>(field) = *static_cast<const T *>(from); }};
};
template <class T> struct KindOf<Ref<T>> {
	static constexpr FieldKind kind = {typeid(T), nullptr, nullptr,
	                                   [](Entity &entity) -> void * { return dynamic_cast<T *>(&entity); }};
};
/// A list takes every object of its name, in order.
template <class T> struct KindOf<std::vector<Ref<T>>> {
	static constexpr FieldKind kind = {typeid(T), nullptr, nullptr, KindOf<Ref<T>>::kind.cast,
	                                   [](void *field, bool add) -> std::pair<AnyRef *, size_t> {
		                                   auto &all = *static_cast<std::vector<Ref<T>> *>(field);
		                                   if(add)
			                                   all.emplace_back();
		                                   return {all.data(), all.size()};
	                                   }};
};

/// A described field of a class. `in` is the object or component that has it.
class Field {
public:
	const char *name;
	ptrdiff_t offset;
	const FieldKind *kind;

	void *At(void *in) const { return static_cast<char *>(in) + offset; }
	/// A pointer to the field if it has type T, else null: for code that animates or shows values by name.
	template <class T> T *As(void *in) const
	{
		return !IsReference() && kind->type == typeid(T) ? static_cast<T *>(At(in)) : nullptr;
	}
	bool IsReference() const { return kind->cast; }
	/// Whether it is a reference that points to nothing.
	bool IsEmpty(void *in) const;
	/// Whether the field can still take an object: an empty reference, or a list.
	bool IsOpen(void *in) const { return IsReference() && (kind->list || IsEmpty(in)); }
	/// Points the reference to the object, or to its component of the right class. False when it has none.
	bool Take(void *in, Object &object) const;
	/// Copies the value; a reference to something copied points to its copy.
	void Copy(void *to, const void *from, const Copies &copies) const;
};

/// The one value that an event can hand to an operation.
using Argument = std::variant<std::monostate, bool, int, float, std::string>;

/// A described operation: returns nothing, and takes one argument or none.
struct Operation {
	const char *name;
	std::variant<void (Component::*)(), void (Component::*)(bool), void (Component::*)(int), void (Component::*)(float),
	             void (Component::*)(std::string), void (Component::*)(const std::string &)>
	    call;

	/// Throws when it needs an argument of another kind.
	void Call(Component &to, const Argument &argument = {}) const;
	/// Parses a text into this operation's argument type.
	Argument Read(const std::string &text) const;
};

/// The named fields and operations of one class. Built from the first instance, then cached.
class Description {
public:
	explicit Description(void *of) : _of(static_cast<char *>(of)) {}

	/// The first letter may be lower case: `Title` is `title` in a template.
	const Field *FindField(std::string_view name) const { return Find(fields, name); }
	const Operation *FindOperation(std::string_view name) const { return Find(operations, name); }

	template <class Self, class C, class T>
	requires(!std::is_function_v<T>) void Add(const char *name, Self &self, T C::*field)
	{
		fields.push_back({name, reinterpret_cast<char *>(&(self.*field)) - _of, &KindOf<T>::kind});
	}
	template <class Self, class C, class... A> void Add(const char *name, Self &, void (C::*call)(A...))
	{
		operations.push_back({name, static_cast<void (Component::*)(A...)>(static_cast<void (Self::*)(A...)>(call))});
	}

	std::vector<Field> fields;
	std::vector<Operation> operations;

private:
	template <class T> static const T *Find(const std::vector<T> &all, std::string_view name)
	{
		for(const T &one : all)
			if(!name.empty() && (name[0] | 32) == (one.name[0] | 32) && name.substr(1) == one.name + 1)
				return &one;
		return nullptr;
	}

	char *_of;
};

/// A registered component class: its factory, and which per-frame calls it overrides.
struct ComponentClass {
	std::string name;
	std::shared_ptr<Component> (*make)() = nullptr;
	/// False for the calls that the class does not override.
	bool hasFixedStep = true, hasFrame = true, hasLateFrame = true;
	mutable std::unique_ptr<const Description> description = nullptr;

	/// Null when there is no class of this name.
	static const ComponentClass *Find(std::string_view name);
	static const ComponentClass &Of(const Component &component);
	static const Description &DescriptionOf(Component &component);

	static void Register(const std::type_info &type, ComponentClass made);
};

template <class T> struct Registered {
	explicit Registered(const char *name)
	{
		// The name of an inherited member function has the type of the class that defines it.
		ComponentClass made{name, nullptr, !std::is_same_v<decltype(&T::OnFixedStep), void (Component::*)()>,
		                    !std::is_same_v<decltype(&T::OnFrame), void (Component::*)(float)>,
		                    !std::is_same_v<decltype(&T::OnLateFrame), void (Component::*)()>};
		if constexpr(!std::is_abstract_v<T>)
			made.make = []() -> std::shared_ptr<Component> { return std::make_shared<T>(); };
		ComponentClass::Register(typeid(T), std::move(made));
	}
};

} // namespace Tavro
