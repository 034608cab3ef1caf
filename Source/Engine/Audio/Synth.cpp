#include "Engine/Audio/Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Tavro {

namespace {

const float Rate = AudioClip::Rate;

struct Instrument {
	std::string_view name;
	/// The envelope in seconds: attack, decay to a third (0: sustained as long as the note), release.
	float attack, fade, release;
	/// Partials: how many, how they thin out, how much each is out of tune with the last.
	int partials;
	float thinning, stretch;
	/// The detune of a second voice, as a fraction of the pitch.
	float chorus;
	/// Filtered noise: its level, and the multiples of the pitch that it sweeps from and to.
	float noise, noiseFrom, noiseTo;
	/// The pitch starts this many times higher and drops, as a drum's does.
	float drop;
};

const Instrument Instruments[] = {
    {"bell", .002f, .55f, .3f, 6, 1.1f, .19f, 0, 0, 0, 0, 1},
    {"glass", .002f, .3f, .3f, 4, 1.6f, .42f, .001f, 0, 0, 0, 1},
    {"harp", .003f, .45f, .2f, 7, 1.7f, .0004f, .0008f, 0, 0, 0, 1},
    {"flute", .07f, 0, .12f, 4, 2.1f, 0, .0015f, .05f, 2, 2, 1},
    {"strings", .45f, 0, .7f, 7, 1.35f, 0, .0035f, 0, 0, 0, 1},
    {"choir", .5f, 0, .8f, 10, 1.5f, 0, .005f, .015f, 3, 3, 1},
    {"brass", .05f, 0, .15f, 10, 1.0f, 0, .0015f, 0, 0, 0, 1},
    {"bass", .008f, .9f, .15f, 5, 1.5f, 0, .0006f, 0, 0, 0, 1},
    {"drum", .002f, .16f, .1f, 3, 1.6f, .53f, 0, .25f, 3, 1, 2.2f},
    {"shaker", .004f, .035f, .03f, 0, 0, 0, 0, 1, 30, 30, 1},
    {"whoosh", .09f, .12f, .1f, 0, 0, 0, 0, 1, 2, 14, 1},
    {"sweep", .03f, .16f, .1f, 0, 0, 0, 0, 1, 14, 2, 1},
    {"thud", .001f, .07f, .05f, 2, 1.5f, .4f, 0, .6f, 4, 2, 1.8f},
    {"clash", .001f, .16f, .1f, 9, .5f, .37f, 0, .35f, 9, 6, 1},
    {"spark", .001f, .09f, .05f, 3, .8f, .7f, 0, .5f, 8, 16, .6f},
    {"voice", .03f, 0, .06f, 24, 0, 0, .004f, .02f, 6, 6, 1.06f},
};

/// The formant gain of a frequency for the vowel a, e, i, o or u.
float Vowel(int vowel, float frequency)
{
	static const float tones[5][3] = {
	    {800, 1200, 2500}, {450, 1900, 2500}, {300, 2200, 3000}, {450, 850, 2600}, {330, 700, 2300}};
	float sum = 0;
	for(int i = 0; i < 3; ++i) {
		const float away = (frequency - tones[vowel][i]) / (90 + 70 * float(i));
		sum += (i ? .45f : 1) / (1 + away * away);
	}
	return sum;
}

} // namespace

Synth::Synth(float seconds, bool isLoop, unsigned seed)
    : _frames(size_t(seconds * Rate)), _isLoop(isLoop), _random(seed), _sound(_frames * 2)
{
}

float Synth::Note(std::string_view name)
{
	static const int places[] = {9, 11, 0, 2, 4, 5, 7};
	if(name.size() < 2 || name[0] < 'A' || name[0] > 'G')
		return 69;
	const bool isSharp = name[1] == '#';
	return float(places[name[0] - 'A'] + isSharp + 12 * (name.back() - '0' + 1));
}

void Synth::Add(size_t frame, float left, float right)
{
	if(frame >= _frames && !_isLoop)
		return;
	frame %= _frames;
	_sound[frame * 2] += left;
	_sound[frame * 2 + 1] += right;
}

void Synth::Play(std::string_view name, float note, float start, float length, float volume, float side)
{
	const auto instrument =
	    std::find_if(std::begin(Instruments), std::end(Instruments), [&](const Instrument &one) { return one.name == name; });
	if(instrument == std::end(Instruments) || _frames == 0)
		return;
	const Instrument &in = *instrument;
	const float pitch = 440 * std::exp2((note - 69) / 12);
	const size_t first = size_t(std::max(start, 0.f) * Rate);
	const float whole = in.fade > 0 ? std::min(length, in.fade * 5) + in.release : length + in.release;
	const size_t count = size_t(whole * Rate);
	std::vector<float> sound(count);

	const int vowel = Draw(5);
	for(int voice = 0; voice < (in.chorus > 0 ? 2 : 1); ++voice)
		for(int partial = 0; partial < in.partials; ++partial) {
			const float tuned = pitch * (1 + (voice ? -in.chorus : in.chorus));
			const float frequency = tuned * float(partial + 1) * (1 + in.stretch * float(partial));
			if(frequency > Rate * .4f)
				break;
			float loud = name == "voice" ? Vowel(vowel, frequency) : std::pow(float(partial + 1), -in.thinning);
			// High partials die first.
			const float dying = in.fade > 0 ? std::exp(-1 / (Rate * in.fade / (1 + .5f * float(partial)))) : 1;
			// A rotating phasor generates the sine; it slows down as the pitch drops.
			float x = 1, y = 0;
			float dropping = in.drop;
			float turn = 2 * std::numbers::pi_v<float> * frequency / Rate;
			float c = std::cos(turn * dropping), s = std::sin(turn * dropping);
			for(size_t i = 0; i < count; ++i) {
				if(in.drop != 1 && i % 32 == 0) {
					dropping = 1 + (dropping - 1) * .965f;
					c = std::cos(turn * dropping);
					s = std::sin(turn * dropping);
				}
				const float next = x * c - y * s;
				y = x * s + y * c;
				x = next;
				sound[i] += y * loud;
				loud *= dying;
			}
		}
	if(in.noise > 0) {
		// A band-pass filter on the noise.
		float low = 0, band = 0;
		const float dying = in.fade > 0 ? std::exp(-1 / (Rate * in.fade)) : 1;
		float loud = in.noise * 2;
		for(size_t i = 0; i < count; ++i) {
			const float way = float(i) / float(count);
			const float center = std::min(pitch * (in.noiseFrom + (in.noiseTo - in.noiseFrom) * way), Rate * .15f);
			const float f = 2 * std::sin(std::numbers::pi_v<float> * center / Rate);
			const float white = float(_random()) / float(std::minstd_rand::max()) * 2 - 1;
			low += f * band;
			band += f * (white - low - .5f * band);
			sound[i] += band * loud;
			loud *= dying;
		}
	}

	const float attack = in.attack * Rate, release = in.release * Rate;
	const float left = volume * std::sqrt(.5f - side * .5f), right = volume * std::sqrt(.5f + side * .5f);
	for(size_t i = 0; i < count; ++i) {
		const float shape = std::min({1.f, float(i) / attack, float(count - i) / release});
		Add(first + i, sound[i] * shape * left, sound[i] * shape * right);
	}
}

AudioClip::Samples Synth::Finish(float room, float peak)
{
	if(room > 0 && _frames > 0) {
		// Reverb: delay lines of unrelated lengths. A loop is processed twice; the first pass fills the delays.
		static const std::array<size_t, 4> distances = {1687, 2053, 2389, 2777};
		const AudioClip::Samples dry = _sound;
		for(size_t ear = 0; ear < 2; ++ear)
			for(size_t distance : distances) {
				std::vector<float> wall(distance + ear * 37);
				float dull = 0;
				for(size_t i = 0, at = 0; i < _frames * (_isLoop ? 2 : 1); ++i, at = at + 1 == wall.size() ? 0 : at + 1) {
					const size_t frame = i % _frames;
					const float back = wall[at];
					dull += .45f * (back - dull);
					wall[at] = dry[frame * 2 + (distance % 2 ? ear : 1 - ear)] + dull * .78f;
					if(!_isLoop || i >= _frames)
						_sound[frame * 2 + ear] += back * room * .3f;
				}
			}
	}
	float loudest = 1e-6f;
	for(float x : _sound)
		loudest = std::max(loudest, std::abs(x));
	for(float &x : _sound)
		x *= peak / loudest;
	if(!_isLoop)
		for(size_t i = 0, fade = std::min<size_t>(_frames, size_t(Rate * .03f)); i < fade; ++i)
			for(size_t ear = 0; ear < 2; ++ear)
				_sound[(_frames - 1 - i) * 2 + ear] *= float(i) / float(fade);
	return std::move(_sound);
}

} // namespace Tavro
