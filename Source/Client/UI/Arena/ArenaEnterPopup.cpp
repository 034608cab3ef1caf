#include "ArenaEnterPopup.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Arena/ArenaBattleRecordPopup.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Combat/CombatSettingPopup.h"
#include "Client/UI/Rankings/ArenaRankingElem.h"
#include "Client/UI/Rankings/ArenaRankingPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Prices.h"
#include "Rules/Ranks.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(ArenaMatchingView, TavroView, MyCharacterView, OpponentCharacterView, OnClickBackButton, OnClickOpponentInfoButton,
         OnClickArenaButton, OnClickAttackCombatSettingButton)
DESCRIBE(ArenaEnterPopup, TavroPopup, MatchingView, ArenaBackground, ArenaRankingView, ChanceCountLabel, ChanceChargeTimeLabel,
         StartArenaButton, BetaSeasonGuide, PartyJoinGuide, OnClickArenaButton, OnClickDisabledArenaButton,
         OnClickBattleRecordButton, OnClickDefenceCombatSettingButton, OnClickHallOfHonorButton, OnClickCharacter,
         OnClickInfoButton)

/// The page of the world map on which the arena lies.
static constexpr int32_t ArenaChapter = 2000;

/// A request about the player's character. `ifEmpty` is logged when the server agrees and sends no answer.
template <class Request>
static void Ask(Errand &errand, const char *ifEmpty, std::function<void(const typename Request::Answer &)> onAnswer)
{
	const auto isAnswered = std::make_shared<bool>();
	const auto report = [=](bool isAccepted) {
		if(isAccepted && !*isAnswered)
			TavroLog::LogError(ifEmpty);
	};
	const auto answered = [=](const typename Request::Answer &answer) {
		*isAnswered = true;
		onAnswer(answer);
	};
	errand.Send(OwnRequest<Request>(), answered, {}, {.OnEnded = {&errand, report}});
}

// ---- The gate

void ArenaEnterPopup::OnCreate()
{
	TavroPopup::OnCreate();
	// Not at each showing: the opponent must still be there when a popup that covered him closes.
	SetActive(MatchingView, false);
}

void ArenaEnterPopup::OnEnable()
{
	SoundManager::Instance().PlaySound("Snd_UI_Button_StartGame");
	_around.HideTopBar().HideNavigation();
}

void ArenaEnterPopup::Invalidate(const ResArenaInfo &answer)
{
	_info = std::make_shared<ResArenaInfo>(answer);
	Invalidate();
}

void ArenaEnterPopup::Invalidate()
{
	UserManager &user = *UserManager::Instance();
	if(!user.MyArenaInfo) {
		TavroLog::LogError("ArenaInfo is null.");
		return Close();
	}
	user.LastChapter = ArenaChapter;
	SetActive(BetaSeasonGuide, user.IsArenaBetaSeason());
	ArenaBackground.If([](CharacterBackground &stage) { stage.UpdateCharacterModel(); });
	ArenaRankingView.If([&](ArenaRankingElem &view) {
		view.RankingLabelFormat = Lang("lang.arena.ranking.format");
		view.Invalidate(*user.MyArenaInfo, nullptr, _info ? _info->TotalRankerCount() : 0);
		if(user.IsArenaBetaSeason())
			view.ShowRankingGroup(false);
	});
	InvalidateChanceCount();
}

int ArenaEnterPopup::MaxChance()
{
	return GameDataManager::GetConfigNumber("config.arena.combat.count.max", 0);
}

void ArenaEnterPopup::InvalidateChanceCount()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.MyArenaInfo)
		return;
	const ArenaChances chances = GetArenaChances(*user.MyArenaInfo);
	const int most = MaxChance();
	_partyBlock = user.Party && IsTooNewForArena(*user.Party);
	SetActive(PartyJoinGuide, _partyBlock);
	SetInteractable(StartArenaButton, chances.Count > 0 && !_partyBlock);
	SetLang(ChanceCountLabel, "lang.arena.try.count", chances.Count, most);
	if(chances.Count >= most) {
		CancelInvoke(&ArenaEnterPopup::InvalidateChanceCount);
		return SetLang(ChanceChargeTimeLabel, "lang.arena.combat.count.full");
	}
	const uint64_t seconds = chances.NextIn / 1000;
	const std::string format = Lang("lang.arena.combat.count.time");
	SetText(ChanceChargeTimeLabel, TavroString::Format(format.empty() ? "({0:D2}:{1:D2})" : format, seconds / 60, seconds % 60));
	if(!IsInvoking(&ArenaEnterPopup::InvalidateChanceCount))
		InvokeRepeating(&ArenaEnterPopup::InvalidateChanceCount, .5f, .5f);
}

void ArenaEnterPopup::OnClickClose()
{
	if(MatchingView && !MatchingView->IsHidden())
		MatchingView->OnClickBackButton();
	else
		TavroPopup::OnClickClose();
}

void ArenaEnterPopup::OnClickArenaButton()
{
	Ask<ReqArenaMatch>(_errand, "resArenaMatch is null.", [this](const ResArenaMatch &match) {
		if(!MatchingView)
			return;
		MatchingView->Show();
		MatchingView->Invalidate(match, {this, [this] { Invalidate(); }});
	});
}

void ArenaEnterPopup::OnClickDisabledArenaButton()
{
	if(_partyBlock)
		return Toast("lang.arena.desc.partyjoin.enter.block");
	const PriceList *price = GetConfigPrice("config.arena.combat.count.gem.price");
	if(!price)
		return TavroLog::LogError("Fail to get config.arena.combat.count.gem.price");
	const auto buy = [this](MessagePopupResult result) {
		if(result == MessagePopupResult::Yes)
			Ask<ReqArenaChanceCharge>(_errand, "resArenaChanceCharge is null.",
			                          [this](const ResArenaChanceCharge &) { Invalidate(); });
	};
	UIManager::Instance()->ShowCurrencyMessagePopup(Lang("lang.arena.challenge.count"), *price,
	                                                Lang("lang.arena.desc.challenge.count", ""), {this, buy});
}

void ArenaEnterPopup::OnClickBattleRecordButton()
{
	PopUp<ArenaBattleRecordPopup>((_info ? *_info : ResArenaInfo::default_instance()).ArenaHistories());
}

void ArenaEnterPopup::OnClickDefenceCombatSettingButton()
{
	PopUp<ArenaCombatSettingPopup>(CombatSettingType::SoloArenaDefence);
}

void ArenaEnterPopup::OnClickHallOfHonorButton()
{
	Ask<ReqArenaRanking>(_errand, "ResArenaRanking is null.",
	                     [](const ResArenaRanking &answer) { PopUp<ArenaRankingPopup>(answer); });
}

void ArenaEnterPopup::OnClickCharacter()
{
	ArenaBackground.If([](CharacterBackground &stage) { stage.PlayPvpTouch(); });
	SoundManager::Instance().PlayArenaTouchVoice();
}

void ArenaEnterPopup::OnClickInfoButton()
{
	ShowHelp("lang.arena.desc.info");
}

// ---- Face to face

void ArenaMatchingView::Invalidate(const ResArenaMatch &match, Callback<> onClose)
{
	UserManager &user = *UserManager::Instance();
	user.MyArenaTarget = match.HasArenaTarget() ? std::make_shared<ArenaTarget>(match.ArenaTarget()) : nullptr;
	_dungeonKey = match.DungeonKey();
	_onCloseCallback = std::move(onClose);
	Fill(OpponentCharacterView, user.MyArenaTarget);
	if(user.MyArenaInfo)
		Fill(MyCharacterView, *user.MyArenaInfo, user.CurrentCharacter().get(), 0);
}

void ArenaMatchingView::Show()
{
	TavroView::Show();
	// Its fight button lies where the player has just pressed.
	Owner().Above<ModalPopup>().If([](ModalPopup &popup) { popup.AwaitSight(); });
	SoundManager::Instance().PlaySound("Snd_UI_Battle_Boss_Appear");
}

void ArenaMatchingView::OnClickBackButton()
{
	Confirm(Lang("lang.arena.combat.exit"), Lang("lang.arena.desc.combat.exit"), {this, [this] {
		                                                                              _onCloseCallback();
		                                                                              Hide();
	                                                                              }});
}

void ArenaMatchingView::OnClickOpponentInfoButton()
{
	OpponentCharacterView.If([](ArenaRankingElem &opponent) { opponent.OnClickDetailInfoButton(); });
}

void ArenaMatchingView::OnClickArenaButton()
{
	if(_dungeonKey.empty())
		return TavroLog::LogError("Arena DungeonKey is null.");
	auto request = OwnRequest<ReqArenaStartBattle>();
	request.SetDungeonKey(_dungeonKey);
	const auto join = [this](const ResArenaStartBattle &answer) {
		_dungeonKey.clear();
		UserManager &user = *UserManager::Instance();
		const auto enter = [&user, key = answer.DungeonKey()] {
			DungeonManager::Instance().JoinArena(user.RoomId(), user.CharacterId, key, "", "");
		};
		user.BeginPaidFight({&user, enter}, {this, [this] { ClosePopupOf(*this); }});
	};
	if(_start.Send(request, join))
		SoundManager::Instance().PlayArenaBattleVoice();
}

void ArenaMatchingView::OnClickAttackCombatSettingButton()
{
	PopUp<ArenaCombatSettingPopup>(CombatSettingType::SoloArenaAttack);
}

} // namespace Tavro
