#pragma once

#include "Engine/Animation/AnimatorGraph.h"
#include "Engine/Animation/Clip.h"

#include <map>

namespace Tavro {

/// Shows what its parameters say: game code sets numbers, switches and triggers, and a graph of states in
/// Content/Animations chooses the clip. Without a graph it only keeps the parameters.
///
/// Its object going inactive sets everything back, parameters too; what is set while it is inactive holds from the next
/// activation on. Disabling the component alone freezes the pose.
class Animator : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	void OnFrame(float seconds) override;

	/// The name of the graph.
	std::string Graph;
	float Speed = 1;

	void SetInteger(ParameterName name, int value) { Set(name, ParameterKind::Integer, float(value)); }
	void SetFloat(ParameterName name, float value) { Set(name, ParameterKind::Float, value); }
	void SetBool(ParameterName name, bool value) { Set(name, ParameterKind::Bool, value); }
	/// Stays set until a state takes it.
	void SetTrigger(ParameterName name) { Set(name, ParameterKind::Trigger, 1); }
	void ResetTrigger(ParameterName name) { Set(name, ParameterKind::Trigger, 0); }
	/// 0 when there is no such parameter.
	int GetInteger(ParameterName name) const { return int(Get(name)); }
	float GetFloat(ParameterName name) const { return Get(name); }
	bool GetBool(ParameterName name) const { return Get(name) != 0; }
	bool HasParameter(ParameterName name) const { return Find(name); }
	bool HasParameter(ParameterName name, ParameterKind kind) const;

	/// Active, so that its states can be asked for.
	bool IsInitialized() const { return bool(_state); }
	/// The name of its state now; empty while it is inactive or has no graph.
	const std::string &State() const;
	/// How often the clip of the state was played through: .5 in the middle of the first time.
	float StateTime() const;
	/// Goes to a state, whatever the graph says.
	void Play(std::string state);
	/// Moves on at once, for who needs the new state in this frame.
	void Step(float seconds);

	/// For templates and events: `click="Trigger(show)"`.
	void Trigger(std::string name) { SetTrigger(name); }

private:
	void Set(ParameterName name, ParameterKind kind, float value);
	float Get(ParameterName name) const;
	float Get(const AnimatorGraph::Number &number) const { return number.Name ? Get(*number.Name) : number.Value; }
	Parameter *Find(ParameterName name) const;
	void Load() const;
	/// The state that is due now, if it is another one; its triggers are taken.
	const AnimatorGraph::State *Choose();
	void Enter(const AnimatorGraph::State &state);
	void Tell(void (StateBehaviour::*what)(Animator &));

	/// Read when they are first asked for.
	mutable std::shared_ptr<const AnimatorGraph> _graph;
	mutable std::vector<Parameter> _parameters;
	const AnimatorGraph::State *_state = nullptr;
	/// The state that the parameters asked for last, triggers aside.
	const AnimatorGraph::State *_wanted = nullptr;
	std::shared_ptr<ClipRun> _run;
	/// In seconds, since the state began.
	double _time = 0;
	/// Of each state that was entered: they keep what they know from one time to the next.
	std::map<const AnimatorGraph::State *, std::vector<std::shared_ptr<StateBehaviour>>> _behaviours;
};

} // namespace Tavro
