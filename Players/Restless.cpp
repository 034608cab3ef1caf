#include "Players/Restless.h"

#include "Players/Audit.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "DevServer/CombatServer.h"
#include "Engine/UI/Layout.h"
#include "Engine/UI/TextInput.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/DeviceClock.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroTime.h"

#include <climits>

namespace Tavro {

static const std::string oddTexts[] = {"",
                                       " ",
                                       "Maren",
                                       "0",
                                       "-1",
                                       "99999999999999999999",
                                       "{0} {1} %s",
                                       "<color=#f00><b>loud",
                                       "</b></size>",
                                       "잿쥐 หนู 🐀",
                                       "lang.common.ok",
                                       std::string(300, 'W')};

static SceneType CurrentScene()
{
	return TavroSceneManager::Instance().CurrentSceneType;
}

/// False at the launcher, the title and the character selection.
static bool IsInGame()
{
	return CurrentScene() >= SceneType::Lobby;
}

static std::string ScreenOf(const std::string &control)
{
	return control.substr(0, control.find('/'));
}

Restless::Restless(AutoPlayer &player, unsigned seed) : _player(player), _chance(seed), _movesToMidnight(Roll(600))
{
	_player.BeforeAnswer = [this](const std::string &path) { BeforeAnswer(path); };
	_player.AfterAnswer = [this](const std::string &path) { AfterAnswer(path); };
	_player.AfterFrame = [this] {
		WatchControls();
		ChangeMind();
	};
}

Restless::~Restless()
{
	_player.BeforeAnswer = _player.AfterAnswer = {};
	_player.AfterFrame = {};
}

void Restless::Note(std::string deed)
{
	WritePlatformLog(LogChannel::Info, "Restless: " + deed);
	_trail.push_back(std::move(deed));
	if(_trail.size() > 25)
		_trail.pop_front();
}

std::string Restless::Trail() const
{
	std::string trail;
	for(const std::string &deed : _trail)
		trail += "\n  " + deed;
	return trail;
}

// ---- Watching

void Restless::Blame(const std::string &kind, const std::string &text)
{
	if(Faults.emplace(kind, text + Trail()).second)
		Note("!! " + text);
}

bool Restless::IsWaiting() const
{
	const NetworkManager &network = NetworkManager::Instance();
	return network.Busy || network.IsUnderWay(_player.LastRequest);
}

bool Restless::IsPressAtWork() const
{
	// A request that blocks nobody may wait for the answer to another, and then not have reached a slow server yet.
	return IsWaiting() || float(_frame - _lastPress) * AutoPlayer::FrameTime <= 4 * _player.Net.Delay;
}

void Restless::CompareRecords()
{
	const Ref<UserManager> user = IsInGame() ? UserManager::Instance() : Ref<UserManager>();
	StandIn::Ledger &ledger = _player.Server.Game.Ledger;
	const StandIn::Hero *hero = user ? ledger.FindHero(user->CharacterId) : nullptr;
	if(!hero || !hero->Told.HasCharacter() || _isOutOfTouch || IsWaiting())
		return;
	if(const Ref<GlobalTopInfoBar> bar = GnbSceneRoot::Instance ? GnbSceneRoot::Instance->TopInfoBar : nullptr;
	   bar && bar->IsActiveAndEnabled() && bar->GoldText)
		if(const std::string gold = TavroString::ConvertBigNumber(user->CurrentCharacter()->Gold());
		   bar->GoldText->Text() != gold)
			Blame("the top bar", "The top bar shows " + bar->GoldText->Text() + " gold, the player has " + gold);
	for(const Difference &difference : Tavro::CompareRecords(*hero, ledger.Accounts.at(hero->Told.Character().UserId())))
		Blame(difference.Place, difference.Text);
}

/// All controls, and whatever else can be pressed.
static std::vector<Ref<Object>> FindControls()
{
	std::vector<Ref<Object>> controls;
	for(const Ref<PointerListener> &listener : World::FindAll<PointerListener>())
		if(const Ref<Object> body = dynamic_cast<Component &>(*listener).Owner(); controls.empty() || controls.back() != body)
			controls.push_back(body);
	return controls;
}

/// The popup or the scene that has this control.
static Ref<Object> FindScreen(Object &control)
{
	if(const Ref<ModalPopup> popup = control.Above<ModalPopup>())
		return popup->Owner();
	Ref<Object> top = control;
	while(top->Parent())
		top = top->Parent();
	return top;
}

void Restless::WatchControls()
{
	++_frame;
	_since.clear();
	std::map<const Object *, int> screens;
	std::map<std::string, int> paths;
	for(const Ref<Object> &control : FindControls()) {
		const Ref<Object> screen = FindScreen(*control);
		std::string path;
		for(Ref<Object> part = control; part != screen; part = part->Parent())
			path += part->Name + "/";
		// Lists have many of one name, and build them anew.
		path += std::to_string(++paths[path]);
		Sight &sight = _inSight[screen->Name + "/" + path];
		// While a screen is covered, none of its controls can be seen, but all are still known.
		const auto shown = _screens.find(screen.Get());
		if(sight.Screen != screen || shown == _screens.end() || sight.Last < shown->second)
			sight = {screen, _frame, _frame};
		sight.Last = screens[screen.Get()] = _frame;
		_since[control.Get()] = sight.Since;
	}
	for(const auto &[screen, frame] : screens)
		_screens[screen] = frame;
	WatchBackKey();
	CountPresses();
}

static Ref<ModalPopup> FindTopPopup()
{
	if(const Ref<UIManager> ui = IsInGame() ? UIManager::Instance() : Ref<UIManager>())
		for(const auto *stack : {ui->TopModalStack(), ui->ModalStack()})
			if(stack && !stack->empty())
				return stack->back();
	return {};
}

void Restless::WatchBackKey()
{
	const Ref<ModalPopup> last = std::exchange(_topPopup, FindTopPopup());
	const bool wasOpen = std::exchange(_isTopPopupOpen, _topPopup && !_topPopup->IsHiding());
	const bool hasClosed = _topPopup && !_isTopPopupOpen && (wasOpen || _topPopup != last);
	if(!hasClosed || !Input::Get().DidBackKeyGoDown())
		return;
	// A question may be declined at once. And the reports of the road close by themselves, also when he has only just come back.
	if(const Object &popup = _topPopup->Owner(); !_topPopup->IsSeen() && !popup.Get<MessagePopup>() &&
	                                             !popup.Get<AdventureAdvanceRewardPopup>() && !popup.Get<AdventureRewardPopup>())
		Blame(popup.Name, "The back key closed " + popup.Name + " before anybody could see it");
	// Whoever has left a screen wants nothing there any more.
	else if(!Input::Get().DidPointerGoUp() && !IsPressAtWork())
		_presses = 0;
}

void Restless::CountPresses()
{
	const Ref<Object> pressed = EventSystem::Get().Selected();
	if(!pressed || !Input::Get().IsPointerHeld())
		return;
	if(!Input::Get().DidPointerGoDown()) {
		// A button that is held goes on paying.
		_presses = std::max(_presses, int(IsKnown(*pressed)));
		return;
	}
	_presses = (_takesAnything || IsKnown(*pressed)) + (IsPressAtWork() ? _presses : 0);
	_lastPress = _frame;
}

bool Restless::IsKnown(const Object &control) const
{
	// A popup is filled a few frames after it was opened.
	constexpr int halfASecond = int(.5f / AutoPlayer::FrameTime) - 3;
	const auto since = _since.find(&control);
	return since != _since.end() && _frame - since->second >= halfASecond;
}

std::map<std::string, int64_t> Restless::CountPossessions() const
{
	std::map<std::string, int64_t> counts;
	const Ref<UserManager> user = IsInGame() ? UserManager::Instance() : Ref<UserManager>();
	if(!user)
		return counts;
	for(const auto &[id, hero] : _player.Server.Game.Ledger.Heroes) {
		if(id != user->CharacterId) {
			counts["what others were sent"] += int64_t(hero.Mail.ByteSizeLong() + hero.Invites.size() + hero.Applications.size());
			continue;
		}
		const Protocol::ResCharacterSelect &state = hero.State;
		for(int type = 0; type < GameData::CurrencyType_ARRAYSIZE; ++type)
			counts[GameData::CurrencyType_Name(type)] = StandIn::GetMoney(state.Character(), GameData::CurrencyType(type));
		const auto add = [&counts](const auto &...lists) {
			const auto addOne = [&counts](const auto &record) {
				if constexpr(requires { record.Count(); })
					counts[record.GetDescriptor()->name() + " " + record.Dbid()] = record.Count();
				else
					counts[record.GetDescriptor()->name() + " " + record.Dbid()] = 1;
			};
			(std::ranges::for_each(lists, addOne), ...);
		};
		add(state.Items(), state.Equips(), state.Skills(), state.Relics(), state.Antiques(), state.RiftStones(),
		    state.BindingStones());
	}
	return counts;
}

void Restless::BeforeAnswer(const std::string &path)
{
	UpsetServer(path);
	_possessions = CountPossessions();
}

void Restless::AfterAnswer(const std::string &path)
{
	// The game asks these by itself, and they pay what was won; a box on the map may open to a touch by chance.
	static const std::set<std::string> harmless = {"/character/select",   "/adventure/stagefinish", "/adventure/challengefinish",
	                                               "/instance/finish",    "/instance/riftfinish",   "/instance/worldbossfinish",
	                                               "/arena/finishbattle", "/instance/check",        "/mystery/reward"};
	if(path == "/character/select")
		_isOutOfTouch = false;
	const auto now = CountPossessions();
	if(harmless.contains(path) || _possessions.empty() || now == _possessions)
		return;
	if(_presses > 0) {
		--_presses;
		return;
	}
	std::string change;
	for(const auto &[name, count] : now)
		if(const auto before = _possessions.find(name); before == _possessions.end() || before->second != count)
			change += " " + name + " " + std::to_string(before == _possessions.end() ? 0 : before->second) + " -> " +
			          std::to_string(count);
	for(const auto &[name, count] : _possessions)
		if(!now.contains(name))
			change += " no " + name;
	Blame(path, path + " came without a press:" + change);
}

// ---- Fidgeting

void Restless::UpsetServer(const std::string &path)
{
	_player.Refusals.clear();
	_player.Lost.clear();
	const int luck = _isServerMoody && IsInGame() ? Roll(100) : 99;
	if(luck < 8) {
		Note("the server refuses " + path);
		_player.Refusals[path] = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH;
	}
	else if(luck == 8) {
		Note("the server loses " + path);
		_player.Lost = path;
		_isOutOfTouch = true;
	}
}

std::vector<Restless::Control> Restless::Controls() const
{
	std::vector<Control> controls;
	for(const Ref<Object> &control : FindControls()) {
		Object &body = *control;
		const Vec2 point = body.ScreenArea().Center();
		// A deleted account would end the run.
		if(!IsKnown(body) || !Layout::Screen.Contains(point) || body.Name == "DeleteAccount" ||
		   !EventSystem::Reaches(body, point))
			continue;
		const Ref<ModalPopup> popup = body.Above<ModalPopup>();
		const std::string screen = popup ? popup->Owner().Name : NamesOf<SceneType>().NameOf(int(CurrentScene()));
		// With the parent's name, since every entry of a menu has a "Button".
		controls.push_back({body, screen + "/" + (body.Parent() ? body.Parent()->Name : "") + "/" + body.Name});
	}
	return controls;
}

const Restless::Control &Restless::Choose(const std::vector<Control> &controls)
{
	const Control *best = nullptr;
	for(int least = INT_MAX; const Control &control : controls) {
		// Controls that close a screen are chosen less often, or the run would never get far.
		const bool isWayOut = control.Name.find("Close") != std::string::npos || control.Name.find("/Back") != std::string::npos;
		const auto tries = Tried.find(control.Name);
		const int wear = (1 + (tries == Tried.end() ? 0 : tries->second) + (isWayOut ? 2 : 0)) * (10 + Roll(90));
		if(wear < least) {
			least = wear;
			best = &control;
		}
	}
	return *best;
}

Vec2 Restless::Anywhere()
{
	return Layout::Screen.Center() + Vec2{float(Roll(1000) - 500), float(Roll(1800) - 900)};
}

void Restless::TapAnywhere()
{
	_takesAnything = true;
	_player.TapAtOnce(Anywhere());
	_takesAnything = false;
}

void Restless::Use(const Control &control)
{
	++Tried[_last = control.Name];
	const Vec2 point = control.Body->ScreenArea().Center();
	// From the frame in which the press takes effect to three seconds later, mostly soon.
	if(!Roll(3))
		_framesToBackKey = 1 + Roll(1 + Roll(90));
	const int manner = Roll(10);
	if(const Ref<TextInput> input = control.Body->Get<TextInput>()) {
		const std::string &text = oddTexts[Roll(std::size(oddTexts))];
		Note("writes \"" + text.substr(0, 30) + "\" in " + control.Name);
		_player.TapAtOnce(point);
		input.If([&](TextInput &line) { line.SetText(text); });
		input.If([](TextInput &line) { line.Blur(); });
	}
	else if(manner == 0) {
		Note("holds " + control.Name);
		_player.Drag(point, point, 1.2f);
	}
	else {
		Note((manner < 3 ? "taps twice " : "taps ") + control.Name);
		_player.TapAtOnce(point);
		if(manner < 3)
			_player.TapAtOnce(point);
	}
}

void Restless::LosePatience()
{
	if(!NetworkManager::Instance().Busy || _player.Net.Delay < .3 || Roll(2))
		return;
	Note("presses the back key and taps again while the game waits");
	const Vec2 last = Input::Get().PointerPosition();
	_player.PressBackKey();
	_player.TapAtOnce(last);
}

void Restless::ChangeMind()
{
	if(!_framesToBackKey || --_framesToBackKey)
		return;
	Note("presses the back key after all");
	_player.PutBackKey();
}

void Restless::BreakOff(int way)
{
	switch(way) {
	case 0:
		Note("starts anew");
		SettingManager::RestartGame();
		break;
	case 1:
		// At the title there is none to leave.
		if(!UserManager::Instance()->IsCharacterSelected)
			return;
		Note("takes another hero");
		SettingManager::ChangeCharacter();
		break;
	default:
		Note("loses the line to the fight");
		_player.Server.Game.Combat->HangUp();
	}
	_player.Run(3);
}

void Restless::WaitForMidnight()
{
	const DateTime now = DeviceClock::UtcNow();
	const TimeSpan rest = now.Date() + std::chrono::hours(24) - now - std::chrono::seconds(1 + Roll(20));
	if(rest <= TimeSpan())
		return;
	Note("waits until shortly before midnight");
	DeviceClock::Advance(rest);
}

void Restless::Move()
{
	const std::vector<Control> controls = Controls();
	// A control that led to something new counts as untried.
	const auto isNew = [this](const Control &control) { return !Tried.contains(control.Name); };
	if(std::ranges::any_of(controls,
	                       [&](const Control &control) { return isNew(control) && ScreenOf(control.Name) != ScreenOf(_last); }))
		if(const auto last = Tried.find(_last); last != Tried.end())
			last->second = 0;
	const int whim = Roll(100);
	if(whim < 4) {
		Note("presses the back key");
		_player.PressBackKey();
	}
	else if(whim < 10) {
		Note("drags");
		const Vec2 from = Anywhere();
		_player.Drag(from, Anywhere());
	}
	else if(whim < 30 && CurrentScene() == SceneType::Lobby && !UIManager::Instance()->ModalOpened()) {
		Note("turns the village");
		_player.Drag({540, 1640}, {Roll(2) ? 40.f : 1040.f, 1640});
	}
	else if(whim < 13 || controls.empty()) {
		Note("taps somewhere");
		TapAnywhere();
	}
	else {
		Use(Choose(controls));
		LosePatience();
	}
	if(!Roll(700) && !IsWaiting()) {
		Note("dozes off");
		DeviceClock::Advance(std::chrono::hours(13));
	}
	if(const int way = Roll(200); way < 3 && !NetworkManager::Instance().Busy)
		return BreakOff(way);
	if(--_movesToMidnight <= 0 && !IsWaiting()) {
		WaitForMidnight();
		_movesToMidnight = Roll(600);
	}
	if(!Roll(20))
		_player.Net.Delay = Roll(3) ? 0 : .1 * (1 + Roll(20));
	// Usually wait until the result is visible.
	_player.Run(controls.empty() ? 1.5f : Roll(4) ? .4f : .05f);
	CompareRecords();
}

void Restless::Play(int moves)
{
	for(; moves > 0; --moves) {
		if(!IsInGame())
			FindBack();
		_isServerMoody = true;
		Move();
	}
}

// ---- The way back

bool Restless::TapAnyOf(std::initializer_list<const char *> names)
{
	const auto name = std::ranges::find_if(names, [this](const char *one) { return _player.CanTap(one); });
	if(name == names.end())
		return false;
	Note(std::string("goes back by ") + *name);
	_player.Tap(*name);
	return true;
}

void Restless::StepIn()
{
	if(_player.CanTap("SignInButton"))
		_player.Write("Nickname", "Hilde");
	// Some hero, who may not get into his fight at first.
	const bool isChoosing = CurrentScene() == SceneType::CharacterSelect;
	_player.Server.Game.Combat->Refuses = isChoosing && !Roll(3) ? TavroErrorCode::DungeonLoadFailed : TavroErrorCode::Success;
	if(const std::vector<Control> controls = Controls(); isChoosing && !controls.empty() && Roll(3))
		return Use(controls[Roll(controls.size())]);
	if(!TapAnyOf({"BtnDualYes", "BtnDone", "SurimakCI", "SignInButton", "TouchToStartSection", "CharacterStartButton",
	              "BackToCharacterSelectButton", "BackButton"}))
		_player.Run(1);
}

void Restless::StepBack()
{
	UIManager &ui = *UIManager::Instance();
	const bool isOnRoad = DungeonManager::Instance().CurDungeonType() == DungeonType::Adventure;
	if(TapAnyOf({isOnRoad ? "BtnDualNo" : "BtnDualYes", "BtnDone"}))
		return;
	if(ui.IsGuideViewPopupOpened()) {
		// Play the guide to its end, since each step may have a fault.
		if(!TapAnyOf({"HighlightSectionTrans"}))
			_player.TapAt(Layout::Screen.Center());
		return;
	}
	if(ui.ModalOpened() || !ui.TopModalStack()->empty() || !TapAnyOf({"CombatButton"})) {
		// Some screens ignore the back key and have a button instead.
		if(const std::vector<Control> controls = Controls(); !controls.empty() && !Roll(4))
			return Use(controls[Roll(controls.size())]);
		if(!Roll(6)) {
			Note("goes back by a touch");
			return TapAnywhere();
		}
		Note("goes back by the key");
		_player.PressBackKey();
	}
}

void Restless::FindBack()
{
	_isServerMoody = false;
	_player.Net.Delay = 0;
	const auto isBack = [this] {
		const DungeonManager &fights = DungeonManager::Instance();
		return CurrentScene() == SceneType::Combat && fights.CurDungeonType() == DungeonType::Adventure &&
		       !UIManager::Instance()->ModalOpened() && _player.CanTap("TerritoryButton");
	};
	for(int steps = 0; !isBack(); ++steps) {
		_player.WaitUntil(
		    "a way back", [=] { return steps < 300; }, 0);
		if(IsInGame())
			StepBack();
		else
			StepIn();
		_player.Run(.7f);
	}
	_player.Server.Game.Combat->Refuses = TavroErrorCode::Success;
	_player.WaitUntil(
	    "the upper bar", [] { return GnbSceneRoot::Instance->TopInfoBar->Owner().IsActive(); }, 5);
	_player.WaitUntil("the fight to go on", [] { return DungeonManager::Instance().State() == DungeonState::InCombat; });
	if(UIManager::Instance()->BlockWaitIndicator)
		throw AutoPlayer::Stuck("the game no longer shows that it waits for the server");
}

} // namespace Tavro
