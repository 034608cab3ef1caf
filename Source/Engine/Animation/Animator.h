#pragma once

#include "Engine/Animation/AnimatorGraph.h"
#include "Engine/Animation/Clip.h"

#include <map>

namespace Tavro {

/// An animation state machine: game code sets numbers, bools and triggers, and a state graph in Content/Animations chooses the
/// clip. Without a graph it only stores the parameters.
///
/// Deactivating its object resets everything, parameters too; values set while it is inactive apply from the next activation.
/// Disabling only the component freezes the pose.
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
	/// A trigger stays set until a transition consumes it.
	void SetTrigger(ParameterName name) { Set(name, ParameterKind::Trigger, 1); }
	void ResetTrigger(ParameterName name) { Set(name, ParameterKind::Trigger, 0); }
	/// 0 when there is no such parameter.
	int GetInteger(ParameterName name) const { return int(Get(name)); }
	float GetFloat(ParameterName name) const { return Get(name); }
	bool GetBool(ParameterName name) const { return Get(name) != 0; }
	bool HasParameter(ParameterName name) const { return Find(name); }
	bool HasParameter(ParameterName name, ParameterKind kind) const;

	/// True while the animator is active and has a state.
	bool IsInitialized() const { return bool(_state); }
	/// The name of its state now; empty while it is inactive or has no graph.
	const std::string &State() const;
	/// Normalized time of the state's clip: .5 in the middle of the first loop, 1.5 of the second.
	float StateTime() const;
	/// Enters a state directly, ignoring the graph's conditions.
	void Play(std::string state);
	/// Advances immediately, for a caller that needs the new state in this frame.
	void Step(float seconds);

	/// For templates and events: `click="Trigger(show)"`.
	void Trigger(std::string name) { SetTrigger(name); }

private:
	void Set(ParameterName name, ParameterKind kind, float value);
	float Get(ParameterName name) const;
	float Get(const AnimatorGraph::Number &number) const { return number.Name ? Get(*number.Name) : number.Value; }
	Parameter *Find(ParameterName name) const;
	void Load() const;
	/// The state to enter now, or null to stay. Consumes that state's triggers.
	const AnimatorGraph::State *Choose();
	void Enter(const AnimatorGraph::State &state);
	void Tell(void (StateBehaviour::*what)(Animator &));

	/// Loaded on first use.
	mutable std::shared_ptr<const AnimatorGraph> _graph;
	mutable std::vector<Parameter> _parameters;
	const AnimatorGraph::State *_state = nullptr;
	/// The state that the parameters asked for last, triggers aside.
	const AnimatorGraph::State *_wanted = nullptr;
	std::shared_ptr<ClipRun> _run;
	/// In seconds, since the state began.
	double _time = 0;
	/// The behaviours of each state entered so far; they are reused when it is entered again.
	std::map<const AnimatorGraph::State *, std::vector<std::shared_ptr<StateBehaviour>>> _behaviours;
};

} // namespace Tavro
