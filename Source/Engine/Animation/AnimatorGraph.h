#pragma once

#include "Engine/Objects/Values.h"
#include "Engine/Templates/TemplateFile.h"

#include <map>
#include <memory>
#include <optional>

namespace Tavro {

class Animator;
class Clip;

/// The name of a parameter, hashed: `static constexpr ParameterName AnimActionType = "ActionType";`
class ParameterName {
public:
	constexpr ParameterName(std::string_view name)
	{
		for(char c : name)
			Hash = (Hash ^ uint8_t(c)) * 16777619;
	}
	constexpr ParameterName(const char *name) : ParameterName(std::string_view(name)) {}
	ParameterName(const std::string &name) : ParameterName(std::string_view(name)) {}
	constexpr bool operator==(const ParameterName &) const = default;

	uint32_t Hash = 2166136261;
};

enum class ParameterKind { Integer, Float, Bool, Trigger };
struct Parameter {
	ParameterName Name;
	ParameterKind Kind;
	float Value = 0;
};

/// Callbacks on a state of a graph, attached by name: `<State name="Dead" is="UnitDeadState" ...>`. Each animator has its own
/// instance. Register it in its source file with `StateBehaviour::Register<UnitDeadState>("UnitDeadState")`.
class StateBehaviour {
public:
	virtual ~StateBehaviour() = default;
	virtual void OnStateEnter(Animator &) {}
	/// In every frame of the state; `Animator::StateTime` says how far it is.
	virtual void OnStateUpdate(Animator &) {}
	/// Called on leaving or re-entering the state, but not when the object is deactivated.
	virtual void OnStateExit(Animator &) {}

	using Maker = std::shared_ptr<StateBehaviour> (*)();
	template <class T> static bool Register(const char *name)
	{
		Makers()[name] = []() -> std::shared_ptr<StateBehaviour> { return std::make_shared<T>(); };
		return true;
	}
	static std::map<std::string, Maker, std::less<>> &Makers();
};

/// The states of an animator and the transitions between them:
///   <Animator name="Unit" ints="ActionType AttackType=-1" floats="AnimOffset" bools="IsCenter" triggers="action">
///     <State name="Idle" clip="Unit.Idle"/>                                    the first one is the initial state
///     <State name="Strike" clip="Unit.Strike" when="action ActionType=1|2 AttackType&lt;5" then="Idle"/>
///     <State name="Dead" clip="Unit.Dead" when="action ActionType=201" is="UnitDeadState"/>
///   </Animator>
/// `when`: the conditions for entering the state, all of which must hold. A trigger or bool by its name, `!IsCenter` for a bool
/// that is false, a number with = ! < >, and several values with |. The first state whose conditions hold is entered; one without
/// a trigger among them is not entered again while it is the current one. `from`: the only states that it can follow. `then`: the
/// state after the end of its clip. `fade`: the cross-fade into the state, in seconds. `speed` and `offset` (the normalized time
/// at which the clip starts) are numbers or names of parameters.
class AnimatorGraph {
public:
	static constexpr const char *Element = "Animator";
	AnimatorGraph() = default;
	AnimatorGraph(const TemplateFile &file, const pugi::xml_node &element);

	struct Condition {
		ParameterName Name;
		char Test;
		std::vector<float> Values;
		bool IsTrigger;

		bool Holds(float value) const;
	};
	/// A number, or the parameter that has it.
	struct Number {
		float Value;
		std::optional<ParameterName> Name;
	};
	struct State {
		std::string Name, Then;
		std::shared_ptr<const Tavro::Clip> Clip;
		std::vector<Condition> When;
		std::vector<std::string> From, Behaviours;
		float Fade = 0;
		Number Speed{1, {}}, Offset{0, {}};
	};

	std::string Name;
	std::vector<Parameter> Parameters;
	std::vector<State> States;
	const State *Find(std::string_view name) const;

private:
	const Parameter &Named(const std::string &name) const;
	Condition ReadCondition(const std::string &word) const;
	Number ReadNumber(const std::string &text, float otherwise) const;
};

} // namespace Tavro
