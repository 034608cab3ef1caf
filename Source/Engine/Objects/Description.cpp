/*
 * Reads, fills and copies component fields and calls operations through type-erased tables, and
 * keeps the registry of classes behind them. `Register` files a class by type and by name; `Find`
 * goes by name, while `Of` and `DescriptionOf` start from a live component and cache what they
 * find or build.
 */
#include "Engine/Objects/Description.h"

#include "Engine/Objects/World.h"

#include <map>
#include <typeindex>

namespace Tavro {

bool Field::IsEmpty(void *in) const
{
	return IsReference() && (kind->list ? !kind->list(At(in), false).second : !*static_cast<const AnyRef *>(At(in)));
}

bool Field::Take(void *in, Object &object) const
{
	auto take = [&](Entity &entity) {
		void *to = kind->cast(entity);
		if(to) {
			// A list grows by one and its new last slot is filled; a single reference counts as a
			// list of one, so slot 0 is overwritten even if it was set.
			auto [all, count] = kind->list ? kind->list(At(in), true) : std::pair(static_cast<AnyRef *>(At(in)), size_t(1));
			all[count - 1] = AnyRef(to, entity);
		}
		return to != nullptr;
	};
	return take(object) ||
	       std::any_of(object.Components().begin(), object.Components().end(), [&](const auto &c) { return take(*c); });
}

void Field::Copy(void *to, const void *from, const Copies &copies) const
{
	void *source = At(const_cast<void *>(from));
	if(!IsReference())
		return kind->copy(At(to), source);
	auto [sources, count] = kind->list ? kind->list(source, false) : std::pair(static_cast<AnyRef *>(source), size_t(1));
	// The target list is asked for again on each pass, since adding a slot may move its storage.
	// It must start empty, so that the slot just added is slot i.
	for(size_t i = 0; i < count; ++i) {
		AnyRef reference = sources[i];
		// A target outside the copied tree is not in the map, so original and copy share it.
		if(auto copy = copies.find(reference.Target()); copy != copies.end())
			reference = AnyRef(kind->cast(*copy->second), *copy->second);
		(kind->list ? kind->list(At(to), true).first : static_cast<AnyRef *>(At(to)))[i] = reference;
	}
}

void Operation::Call(Component &to, const Argument &argument) const
{
	std::visit(
	    [&]<class... A>(void (Component::*operation)(A...)) {
		    if constexpr(sizeof...(A) == 0)
			    (to.*operation)();
		    else {
			    using T = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<A...>>>;
			    if(!std::holds_alternative<T>(argument))
				    throw std::invalid_argument(std::string(name) + " needs an argument of another kind");
			    (to.*operation)(std::get<T>(argument));
		    }
	    },
	    call);
}

Argument Operation::Read(const std::string &text) const
{
	return std::visit(
	    [&]<class... A>(void (Component::*)(A...)) -> Argument {
		    if constexpr(sizeof...(A) == 0)
			    return {};
		    else {
			    std::remove_cvref_t<std::tuple_element_t<0, std::tuple<A...>>> value;
			    ReadValue(value, text);
			    return value;
		    }
	    },
	    call);
}

/// Never destroyed: other statics may still ask at the very end.
static auto &Classes()
{
	// Entries stay in place when the table grows, so components and the name index can hold
	// pointers to them.
	static auto &classes = *new std::unordered_map<std::type_index, ComponentClass>;
	return classes;
}

static auto &ClassesByName()
{
	static auto &classes = *new std::map<std::string, const ComponentClass *, std::less<>>;
	return classes;
}

void ComponentClass::Register(const std::type_info &type, ComponentClass made)
{
	ComponentClass &entry = Classes()[type] = std::move(made);
	if(!ClassesByName().emplace(entry.name, &entry).second)
		World::Warn("two component classes are named " + entry.name);
}

const ComponentClass *ComponentClass::Find(std::string_view name)
{
	auto it = ClassesByName().find(name);
	return it == ClassesByName().end() ? nullptr : it->second;
}

const ComponentClass &ComponentClass::Of(const Component &component)
{
	if(!component._class) {
		// An unregistered class gets an entry without a factory here, so it can't be cloned or
		// made by name.
		ComponentClass &entry = Classes()[typeid(component)];
		if(entry.name.empty())
			entry.name = ClassName(typeid(component));
		component._class = &entry;
	}
	return *component._class;
}

const Description &ComponentClass::DescriptionOf(Component &component)
{
	const ComponentClass &entry = Of(component);
	if(!entry.description) {
		// Offsets count from the `Component` address, so fields must later be given a `Component
		// *`, not a derived pointer.
		auto description = std::make_unique<Description>(&component);
		component.Describe(*description);
		entry.description = std::move(description);
	}
	return *entry.description;
}

} // namespace Tavro
