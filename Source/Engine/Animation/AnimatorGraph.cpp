/*
 * Builds an animator's state graph from an XML element and evaluates the conditions for entering
 * its states. The constructor reads the parameters first, because the conditions and numbers of
 * the states are looked up among them, then the states, and last it checks each `then`, which may
 * name a state further down. An error is reported to the template file, and reading goes on with
 * the next word or state.
 */
#include "Engine/Animation/AnimatorGraph.h"

#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Animation/Clip.h"

#include <algorithm>

namespace Tavro {

std::map<std::string, StateBehaviour::Maker, std::less<>> &StateBehaviour::Makers()
{
	// Created on first use, so that static initializers in other source files can register in any
	// order, and not destroyed at exit.
	static auto &makers = *new std::map<std::string, Maker, std::less<>>;
	return makers;
}

AnimatorGraph::AnimatorGraph(const TemplateFile &file, const pugi::xml_node &element) : Name(element.attribute("name").value())
{
	const auto guard = [&](const pugi::xml_node &at, auto &&read) {
		try {
			read();
		}
		catch(const std::exception &error) {
			file.Report(at, error.what());
		}
	};
	constexpr std::pair<const char *, ParameterKind> KINDS[] = {{"ints", ParameterKind::Integer},
	                                                            {"floats", ParameterKind::Float},
	                                                            {"bools", ParameterKind::Bool},
	                                                            {"triggers", ParameterKind::Trigger}};
	for(const auto &[words, kind] : KINDS)
		for(const std::string &word : SplitWords(element.attribute(words).value()))
			guard(element, [&, kind = kind] {
				// `AttackType=-1` gives the name AttackType and the value -1. Without a `=` the
				// whole word is the name and the value stays 0.
				const size_t equal = word.find('=');
				Parameter parameter{word.substr(0, equal), kind};
				if(equal != word.npos)
					ReadValue(parameter.Value, word.substr(equal + 1));
				Parameters.push_back(parameter);
			});
	for(const pugi::xml_node child : element.children("State"))
		guard(child, [&] {
			State state;
			state.Name = child.attribute("name").value();
			state.Then = child.attribute("then").value();
			state.From = SplitWords(child.attribute("from").value());
			state.Behaviours = SplitWords(child.attribute("is").value());
			state.Fade = child.attribute("fade").as_float();
			if(const std::string clip = child.attribute("clip").value(); !clip.empty())
				if(!(state.Clip = AnimationFiles::Find<Tavro::Clip>(clip)))
					file.Report(child, "there is no clip " + clip);
			state.Speed = ReadNumber(child.attribute("speed").value(), 1);
			state.Offset = ReadNumber(child.attribute("offset").value(), 0);
			for(const std::string &word : SplitWords(child.attribute("when").value()))
				state.When.push_back(ReadCondition(word));
			// One unreadable condition or number skips this line and drops the whole state; an
			// unknown clip is only reported, and the state stays without one.
			States.push_back(std::move(state));
		});
	for(const State &state : States)
		if(!state.Then.empty() && !Find(state.Then))
			file.Report(element, state.Name + ": there is no state " + state.Then);
}

const AnimatorGraph::State *AnimatorGraph::Find(std::string_view name) const
{
	const auto found = std::ranges::find(States, name, &State::Name);
	return found == States.end() ? nullptr : &*found;
}

const Parameter &AnimatorGraph::Named(const std::string &name) const
{
	const auto found = std::ranges::find(Parameters, ParameterName(name), &Parameter::Name);
	if(found == Parameters.end())
		throw std::runtime_error("there is no parameter " + name);
	return *found;
}

AnimatorGraph::Condition AnimatorGraph::ReadCondition(const std::string &word) const
{
	// Starts at 1, so that the `!` of `!IsCenter` is not taken for the test.
	const size_t test = word.find_first_of("=<>!", 1);
	const bool isOff = word[0] == '!';
	const Parameter &parameter = Named(word.substr(isOff, test - isOff));
	// A bare name becomes "not 0", and `!name` becomes "equal to 0".
	Condition condition{parameter.Name, isOff ? '=' : '!', {0}, parameter.Kind == ParameterKind::Trigger};
	if(test != word.npos) {
		condition.Test = word[test];
		condition.Values.clear();
		// `ActionType=1|2` yields 1, then 2. The loop runs at least once, so Holds can rely on
		// Values[0].
		for(size_t start = test + 1; start <= word.size();) {
			const size_t end = std::min(word.find('|', start), word.size());
			ReadValue(condition.Values.emplace_back(), word.substr(start, end - start));
			start = end + 1;
		}
	}
	return condition;
}

bool AnimatorGraph::Condition::Holds(float value) const
{
	// `=` needs one of the values and `!` none of them; `<` and `>` compare with the first alone.
	const bool isOne = std::ranges::find(Values, value) != Values.end();
	return Test == '=' ? isOne : Test == '!' ? !isOne : Test == '<' ? value < Values[0] : value > Values[0];
}

AnimatorGraph::Number AnimatorGraph::ReadNumber(const std::string &text, float otherwise) const
{
	if(text.empty())
		return {otherwise, {}};
	if(isalpha(text[0]))
		return {otherwise, Named(text).Name};
	ReadValue(otherwise, text);
	return {otherwise, {}};
}

} // namespace Tavro
