/*
 * Makes clips from the lines of a sound list. `Find` reads the line into a recipe and computes the
 * length at once, while the synthesis is left to a function that the clip runs later. "Music"
 * lines are composed by `MakeMusic`, and lines of other kinds go to `MakeEffect`. The seed is a
 * hash of the name, so it stays the same from run to run.
 */
#include "Engine/Audio/Sounds.h"

#include "Engine/Audio/Synth.h"

#include <cmath>
#include <cstdlib>
#include <sstream>

namespace Tavro {

namespace {

/// The settings of a sound: a line of the list, with its attributes read as numbers and notes.
struct Recipe {
	AssetEntry entry;
	unsigned seed;

	std::string Word(std::string_view name, std::string_view otherwise = "") const
	{
		return std::string(entry.Word(name, otherwise));
	}
	float Number(std::string_view name, float otherwise) const
	{
		const std::string word = Word(name);
		return word.empty() ? otherwise : std::strtof(word.c_str(), nullptr);
	}
	// With "A4" and 3 syllables this gives A4 and two more notes, each at most 3 semitones away.
	// They depend only on the recipe, so `Find`, which counts them for the length, and
	// `MakeEffect` get the same list.
	std::vector<float> Notes() const
	{
		std::istringstream in(Word("notes", "A4"));
		std::vector<float> notes;
		for(std::string note; in >> note;)
			notes.push_back(Synth::Note(note));
		// Speech: further syllables on random notes around the first one.
		for(int more = int(Number("syllables", 1)) - 1; more > 0; --more)
			notes.push_back(notes[0] + float((seed >> more) % 7) - 3);
		return notes;
	}
	float Step() const { return Number("step", .08f); }
	float Length() const { return Number("length", .3f); }
};

AudioClip::Samples MakeEffect(const Recipe &recipe, float seconds)
{
	Synth synth(seconds, false, recipe.seed);
	const auto notes = recipe.Notes();
	const std::string with = recipe.Word("with");
	if(!with.empty())
		synth.Play(with, notes[0], 0, recipe.Length(), .6f);
	// Notes start one step apart and may overlap: with a step of .08 the third begins at .16 s.
	for(size_t i = 0; i < notes.size(); ++i)
		synth.Play(recipe.Word("play"), notes[i], float(i) * recipe.Step(), recipe.Length(), 1, .3f * std::sin(float(i) * 2));
	return synth.Finish(recipe.Number("room", .5f), recipe.Number("volume", .5f));
}

const int Bars = 16, Beats = 4;

/// Composes a song of four lines with four bars each, in the form A A B A, over a repeating chord progression.
AudioClip::Samples MakeMusic(const Recipe &recipe, float seconds)
{
	Synth synth(seconds, true, recipe.seed);
	const float beat = 60 / recipe.Number("tempo", 80), root = Synth::Note(recipe.Word("root", "D4"));
	const int drums = int(recipe.Number("drums", 0));
	const std::string lead = recipe.Word("lead", "flute"), pad = recipe.Word("pad", "strings");
	static const int minor[] = {0, 2, 3, 5, 7, 8, 10}, major[] = {0, 2, 4, 5, 7, 9, 11};
	const int *scale = recipe.Word("scale") == "major" ? major : minor;
	auto tone = [&](int degree) {
		// Rounds down for negative degrees as well, which keeps the index within 0 to 6: degree -1
		// is octave -1, index 6, in minor 10 - 12 = -2 semitones from the root.
		const int octave = degree >= 0 ? degree / 7 : (degree - 6) / 7;
		return root + float(scale[degree - octave * 7] + octave * 12);
	};
	std::vector<int> chords;
	std::istringstream in(recipe.Word("chords", "1 6 3 7"));
	for(int chord; in >> chord;)
		chords.push_back(chord - 1);

	// Two melodies: for each half beat of four bars a step from the chord's root, or a rest.
	const int Rest = -100;
	int melodies[2][4 * Beats * 2];
	for(auto &melody : melodies)
		for(int i = 0, at = 4; i < 4 * Beats * 2; ++i) {
			// Every second bar ends with a breath: of its last four half beats only the first, a
			// strong one, has a tone.
			const bool isStrong = i % 4 == 0, isEnd = i % 16 >= 12;
			at = std::clamp(at + synth.Draw(5) - 2, 0, 9);
			// Strong places go down to an even degree, 7 to 6 for instance, since the pad builds
			// its chords from the degrees 0, 2 and 4.
			if(isStrong)
				at = std::min(at / 2 * 2, 8);
			melody[i] = isStrong || (!isEnd && synth.Draw(5) < 2) ? at : Rest;
		}

	for(int bar = 0; bar < Bars; ++bar) {
		const float start = float(bar * Beats) * beat;
		const int chord = chords[size_t(bar) % chords.size()], line = bar / 4;
		// Chords from the fifth up are played an octave lower to keep the pad in one range: in
		// minor the sixth lies 8 semitones above the root and moves to 4 below it.
		for(int voice = 0; voice < 3; ++voice)
			synth.Play(pad, tone(chord + voice * 2) - (chord > 3 ? 12.f : 0.f), start, beat * Beats, .1f, float(voice - 1) * .6f);
		for(int half = 0; half < Beats * 2; ++half) {
			const float when = start + float(half) * beat / 2;
			static const int arpeggio[] = {0, 4, 7, 9, 11, 9, 7, 4};
			if(line != 0 || half % 2 == 0)
				synth.Play("harp", tone(chord + arpeggio[half] - 7), when, beat, line == 2 ? .16f : .12f, half % 2 ? .4f : -.4f);
			// The third line has the second melody; the first line has only the accompaniment.
			const int *melody = melodies[line == 2];
			const int place = bar % 4 * Beats * 2 + half;
			if(line > 0 && melody[place] != Rest) {
				// A tone is held through the rests after it, for at most four half beats: two
				// rests make it three half beats long.
				int held = 1;
				while(held < 4 && place + held < 4 * Beats * 2 && melody[place + held] == Rest)
					++held;
				synth.Play(lead, tone(chord + melody[place]) + (chord > 3 ? 0.f : 12.f), when, beat / 2 * float(held) * .95f,
				           .17f, .1f);
			}
			// The bass plays on every beat with `drums` above 1, otherwise on every second one;
			// any drums add the fourth half beat.
			if(half % (drums > 1 ? 2 : 4) == 0 || (drums > 0 && half == 3))
				synth.Play("bass", tone(chord) - 24, when, beat, .3f);
			if(drums > 0 && (half % 4 == 0 || (drums > 1 && (half == 3 || half == 6 || half == 7))))
				synth.Play("drum", 36 + float(half % 3) * 3, when, beat, half % 4 ? .28f : .45f);
			if(drums > 0)
				synth.Play("shaker", 60, when, beat, half % 2 ? .05f : .09f, -.3f);
		}
	}
	return synth.Finish(recipe.Number("room", .7f), recipe.Number("volume", .5f));
}

} // namespace

Sounds::Sounds(const std::filesystem::path &content) : _list(content / "Sounds/Sounds.xml", "name") {}

std::shared_ptr<AudioClip> Sounds::Find(const std::string &name)
{
	auto &clip = _clips[name];
	if(auto present = clip.lock())
		return present;
	// An unknown name has no kind: the result is null, and the next call searches the list again.
	const Recipe recipe{_list.Find(name), PatternList::Hash(name)};
	std::shared_ptr<AudioClip> made;
	if(recipe.entry.Kind == "Music") {
		// The default tempo must equal that in `MakeMusic`, or the song would not fill its clip:
		// 64 beats at 80 a minute take 48 s.
		const float seconds = float(Bars * Beats) * 60 / recipe.Number("tempo", 80);
		// Captures the recipe by value, because the clip calls this after `Find` has returned.
		made = std::make_shared<AudioClip>(name, seconds, [=] { return MakeMusic(recipe, seconds); });
	}
	else if(!recipe.entry.Kind.empty()) {
		// The start of the last note, its length and a tail: a single note with the defaults takes
		// 0 + .3 + .35 = .65 s.
		const float seconds = float(recipe.Notes().size() - 1) * recipe.Step() + recipe.Length() + recipe.Number("tail", .35f);
		made = std::make_shared<AudioClip>(name, seconds, [=] { return MakeEffect(recipe, seconds); });
		// Effects stay in memory for reuse. Music is held only by its users and is made anew after
		// the last one lets go.
		_kept.push_back(made);
	}
	clip = made;
	return made;
}

} // namespace Tavro
