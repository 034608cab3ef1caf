/*
 * Plays the states of an animator graph: parameters decide which state is entered, and the state
 * brings its clip and behaviours. `OnEnable` enters the first state; after that, each `Step`
 * chooses, enters, advances the clip, updates the behaviours and at the end follows `Then`. Clips
 * and behaviours can change the state in the middle of this, so `Step` and `Tell` compare it with
 * the one they began with. `_state` points into `_graph`, which the animator holds for as long as
 * it needs it.
 */
#include "Engine/Animation/Animator.h"

#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Objects/World.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Animator, Component, Graph, Speed, Trigger, Play)

void Animator::Load() const
{
	if(_graph || Graph.empty())
		return;
	_graph = AnimationFiles::Find<AnimatorGraph>(Graph);
	// An empty graph stands in for an unknown one, so that the search is not repeated.
	if(!_graph)
		_graph = std::make_shared<const AnimatorGraph>();
	// This replaces parameters that were set before `Graph` had a name.
	_parameters = _graph->Parameters;
}

Parameter *Animator::Find(ParameterName name) const
{
	Load();
	const auto found = std::ranges::find(_parameters, name, &Parameter::Name);
	return found == _parameters.end() ? nullptr : &*found;
}

void Animator::Set(ParameterName name, ParameterKind kind, float value)
{
	// The kind matters just for a new parameter. With a named graph, unknown names are ignored;
	// without one, they are added.
	if(Parameter *parameter = Find(name))
		parameter->Value = value;
	else if(Graph.empty())
		_parameters.push_back({name, kind, value});
}

float Animator::Get(ParameterName name) const
{
	const Parameter *parameter = Find(name);
	return parameter ? parameter->Value : 0;
}

bool Animator::HasParameter(ParameterName name, ParameterKind kind) const
{
	const Parameter *parameter = Find(name);
	return parameter && parameter->Kind == kind;
}

void Animator::OnEnable()
{
	// After a freeze it goes on where it was.
	if(_state)
		return;
	Load();
	if(!_graph || _graph->States.empty())
		return;
	const AnimatorGraph::State *first = Choose();
	Enter(first ? *first : _graph->States[0]);
}

void Animator::OnDisable()
{
	// Switching off the component alone is a freeze and keeps everything. When the object goes
	// inactive, state and parameters start over, but the behaviours already made are kept.
	if(Owner().IsActive())
		return;
	_state = _wanted = nullptr;
	_run = nullptr;
	_parameters = _graph ? _graph->Parameters : std::vector<Parameter>();
}

// A state with a trigger is returned at once and uses up its triggers, even if a state without one
// comes earlier. Otherwise the first state that fits is returned only when it differs from the
// last call's. If "Run" fits for ten frames, it is returned in the first, so a later `Play` or
// `Then` isn't undone by the next frame.
const AnimatorGraph::State *Animator::Choose()
{
	const AnimatorGraph::State *wanted = nullptr;
	for(const AnimatorGraph::State &state : _graph->States) {
		const auto holds = [this](const AnimatorGraph::Condition &one) { return one.Holds(Get(one.Name)); };
		if(state.When.empty() || !std::ranges::all_of(state.When, holds) ||
		   (!state.From.empty() && (!_state || std::ranges::find(state.From, _state->Name) == state.From.end())))
			continue;
		if(std::ranges::none_of(state.When, &AnimatorGraph::Condition::IsTrigger)) {
			wanted = wanted ? wanted : &state;
			continue;
		}
		for(const AnimatorGraph::Condition &one : state.When)
			if(one.IsTrigger)
				ResetTrigger(one.Name);
		return &state;
	}
	return std::exchange(_wanted, wanted) == wanted ? nullptr : wanted;
}

void Animator::Enter(const AnimatorGraph::State &state)
{
	// The exit must be told while `_state` is still the old state, since `Tell` takes its
	// behaviours from there.
	Tell(&StateBehaviour::OnStateExit);
	_state = &state;
	_time = 0;
	_run = state.Clip ? std::make_shared<ClipRun>(state.Clip, Owner(), state.Fade) : nullptr;
	if(const auto run = _run) {
		// The offset is a share of the clip: 0.25 of a length of 2 starts at 0.5.
		run->Show(Get(state.Offset) * state.Clip->Length);
		run->Advance(0);
	}
	// Behaviours are made on the first entry and reused later, so a missing one is warned about
	// once per state.
	if(const auto [known, isNew] = _behaviours.try_emplace(&state); isNew) {
		for(const std::string &name : state.Behaviours)
			if(const auto maker = StateBehaviour::Makers().find(name); maker != StateBehaviour::Makers().end())
				known->second.push_back(maker->second());
			else
				World::Warn("there is no state behaviour " + name + " for " + _graph->Name + "." + state.Name);
	}
	Tell(&StateBehaviour::OnStateEnter);
}

void Animator::Tell(void (StateBehaviour::*what)(Animator &))
{
	const auto *state = _state;
	if(!state)
		return;
	// Once a behaviour changes the state, the rest of the old state's list is skipped.
	for(const auto &one : std::vector(_behaviours[state]))
		if(_state == state)
			World::Guard(*this, state->Name.c_str(), [&] { ((*one).*what)(*this); });
}

void Animator::OnFrame(float seconds)
{
	Step(seconds);
}

void Animator::Step(float seconds)
{
	if(!_state)
		return;
	if(const auto *next = Choose())
		Enter(*next);
	// Calls and behaviours may bring another state, or switch the object off.
	const auto *state = _state;
	// The copy keeps the run alive if its own calls replace `_run`.
	const auto run = _run;
	seconds *= Speed * (state ? Get(state->Speed) : 0);
	_time += seconds;
	if(run)
		run->Advance(seconds);
	// A state that is entered again has the same address but a new run, so both are compared.
	if(_state == state && _run == run)
		Tell(&StateBehaviour::OnStateUpdate);
	if(_state && _state == state && _run == run && !state->Then.empty() && StateTime() >= 1)
		Enter(*_graph->Find(state->Then));
}

const std::string &Animator::State() const
{
	static const std::string none;
	return _state ? _state->Name : none;
}

float Animator::StateTime() const
{
	// Without a clip this is the scaled time since entry, so `Then` follows after one second at
	// full speed, or half a second at double speed.
	return _run ? _run->Share() : float(_time);
}

void Animator::Play(std::string state)
{
	// Conditions and `From` are not asked. Before the first state is entered, or for an unknown
	// name, nothing happens; the current state starts over.
	if(const auto *next = _state ? _graph->Find(state) : nullptr)
		Enter(*next);
}

} // namespace Tavro
