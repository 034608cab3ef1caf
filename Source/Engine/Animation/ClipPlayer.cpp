/*
 * Plays one clip at a time on the owner, followed by a queue of names. Play and the end of a clip
 * both lead to Start, which creates a new ClipRun; OnFrame advances it. Calls in a clip can
 * re-enter this class, so the methods that advance a run hold their own pointer to it.
 */
#include "Engine/Animation/ClipPlayer.h"

#include "Engine/Animation/AnimationFiles.h"

namespace Tavro {

DESCRIBE(ClipPlayer, Component, Clip, PlayOnStart, Speed, Stop, Rewind)

void ClipPlayer::OnEnable()
{
	if(PlayOnStart)
		Play();
}

void ClipPlayer::OnDisable()
{
	Stop();
}

bool ClipPlayer::Play(const std::string &name)
{
	const std::string &wanted = name.empty() ? Clip : name;
	if(wanted.empty() || !IsActiveAndEnabled())
		return false;
	const auto clip = AnimationFiles::Find<Tavro::Clip>(wanted);
	if(!clip)
		return false;
	// Cleared before Start, whose calls at time 0 may queue clips again.
	_queue.clear();
	Start(wanted, clip);
	return true;
}

void ClipPlayer::Start(const std::string &name, const std::shared_ptr<const Tavro::Clip> &clip)
{
	_name = name;
	const auto run = _run = std::make_shared<ClipRun>(clip, Owner());
	run->Advance(0);
}

void ClipPlayer::Queue(const std::string &name)
{
	if(_run)
		_queue.push_back(name);
	else
		Play(name);
}

void ClipPlayer::Stop()
{
	_run = nullptr;
	_queue.clear();
}

void ClipPlayer::Rewind()
{
	// Calls at time 0 do not fire again, but later ones do.
	if(_run)
		_run->Show(0);
}

bool ClipPlayer::IsPlaying(const std::string &name) const
{
	return _run && (name.empty() || name == _name);
}

void ClipPlayer::SetSpeed(const std::string &name, float speed)
{
	_speeds[name] = speed;
}

float ClipPlayer::Length(const std::string &name) const
{
	if(name.empty() && _run)
		return _run->Clip().Length;
	const auto clip = AnimationFiles::Find<Tavro::Clip>(name.empty() ? Clip : name);
	return clip ? clip->Length : 0;
}

void ClipPlayer::OnFrame(float seconds)
{
	// What the clip calls may stop it, or play another one.
	const auto run = _run;
	if(!run)
		return;
	const auto speed = _speeds.find(_name);
	run->Advance(seconds * Speed * (speed == _speeds.end() ? 1 : speed->second));
	// A looping clip ends only when another is queued.
	if(run != _run || !(run->IsOver() || (!_queue.empty() && run->Share() >= 1)))
		return;
	_run = nullptr;
	// Skips names without a clip. Start may also end the loop, when a call empties the queue.
	while(!_run && !_queue.empty()) {
		const std::string next = std::move(_queue.front());
		_queue.pop_front();
		if(const auto clip = AnimationFiles::Find<Tavro::Clip>(next))
			Start(next, clip);
	}
}

} // namespace Tavro
