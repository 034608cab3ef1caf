#include "StatSetupSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Character/StatResetPopup.h"
#include "Client/UI/Character/TalentResetPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Effects/TavroPolygon.h"
#include "Engine/Animation/Animator.h"
#include "Engine/UI/CanvasGroup.h"
#include "Rules/Growth.h"
#include "Rules/Talents.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(StatSetupSection, Component, Graph, StatCaptions, StatViewer, CardAnimator, Nodes, StatCard, NoCards,
         SelectCompleteMessage, Points, ResetButton, CancelButton, LearnButton, OnLearnButton, OnRefreshButton,
         OnLearnButtonDisabled, OnCancelButtonDisabled, OnInfoButton, OnExitButton)

void StatSetupSection::OnEnable()
{
	_around.HideNavigation();
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), [this](const auto &) { FollowLevel(); }});
	FollowLevel();
}

/// The party goes on gaining levels, and each brings a point.
void StatSetupSection::FollowLevel()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!_character || !character || character->CommonTalentPoint() <= _character->CommonTalentPoint() ||
	   !_learnStatCards.empty() || _learning.IsUnderWay())
		return;
	if(!_character->CommonTalentPoint())
		return Invalidate();
	// The offer is the same, and a finger may be on a card.
	_character = character;
	UpdateStatGraph();
	SetLang(Points, "lang.character.desc.talent.point.left", character->CommonTalentPoint());
}

void StatSetupSection::Invalidate()
{
	CancelInvoke();
	_learnStatCards.clear();
	_character = UserManager::Instance()->CurrentCharacter();
	if(!_character)
		return;
	const auto onPress = [this](bool use) {
		if(use)
			OnResetButton();
	};
	SetResetPrice(ResetButton, TalentKind::Common, {this, onPress}, {this, [this] { OnResetButton(); }});
	UpdateStatGraph();
	PrepareCard();
	// "Learn" and "Undo All" are disabled now, and would answer the rest of a double tap that nothing is chosen.
	LearnButton.If([](TavroButton &button) { button.Owner().Parent().If(CanvasGroup::AwaitSight); });
}

void StatSetupSection::UpdateStatGraph()
{
	static constexpr StatType StatList[] = {ST_AttackPower, ST_Crit,       ST_Hit,     ST_MaxHP,
	                                        ST_Defence,     ST_Resilience, ST_Evasion, ST_CritDmg};
	CharacterStatViewer::Preview picks;
	for(const StatType type : _learnStatCards)
		++picks[type];
	std::vector<float> reaches;
	for(size_t axis = 0; axis < std::size(StatList); ++axis) {
		const StatType type = StatList[axis];
		reaches.push_back(
		    std::min(GetTalentReach(*_character, type, StatHelper::GetCharacterValue(type, *_character) + picks[type]), 1.f));
		if(axis < StatCaptions.size())
			Fill(StatCaptions[axis], type, picks[type]);
	}
	reaches.push_back(reaches.front());
	if(Graph)
		Graph->VerticesDistances = std::move(reaches);
	Fill(StatViewer, _character, picks, true);
	SetInteractable(LearnButton, !_learnStatCards.empty());
	SetInteractable(CancelButton, !_learnStatCards.empty());
}

void StatSetupSection::PrepareCard()
{
	const int picked = int(_learnStatCards.size()), left = int(_character->CommonTalentPoint()) - picked;
	const ClassType classType = UserManager::Instance()->CurrentClass();
	const uint32_t spent = uint32_t(GetSpentTalentPoints(*_character) + picked);
	const CommonTalentInfoSpec *offer = left > 0 ? GetCommonTalentOffer(classType, spent) : nullptr;
	if(left > 0 && !offer)
		TavroLog::LogError("Fail to load talentInfo common_talent.{0}.{1}", StatHelper::ClassToSymbol(classType), spent % 10 + 1);

	const bool isLastRank = !GetCharacterGrade(classType, uint32_t(_character->Grade()) + 1);
	SetLang(Points, "lang.character.desc.talent.point.left", left);
	SetLang(SelectCompleteMessage, offer        ? "lang.character.experttalent.select"
	                               : left > 0   ? "lang.character.desc.talent.point"
	                               : picked     ? "lang.character.experttalent.desc.select.acquire"
	                               : isLastRank ? "lang.character.desc.talent.point.last"
	                                            : "lang.character.desc.talent.point.none");
	SetActive(NoCards, !offer);
	const auto typeAt = [=](int index) { return StatType(offer->StatTypes()[index]); };
	_cards.Deal(
	    StatCard, Nodes, offer ? offer->StatTypes().size() : 0,
	    [&](Tavro::StatCard &card, int index) { card.Invalidate(typeAt(index), StatHelper::CommonStatPoint(typeAt(index))); },
	    {this, [=, this](int index) { SaveLearnStat(typeAt(index)); }});
	CardAnimator.If([](Animator &animator) { animator.SetTrigger("Fill"); });
}

void StatSetupSection::SaveLearnStat(StatType type)
{
	_learnStatCards.push_back(type);
	UpdateStatGraph();
	InvokeAfter(&StatSetupSection::PrepareCard, CardOffer::PickTime);
}

void StatSetupSection::OnLearnButton()
{
	if(_learnStatCards.empty())
		return;
	Protocol::ReqCharacterCommonTalent request;
	request.SetCharacterId(_character->Dbid());
	for(const StatType type : _learnStatCards)
		request.AddStat(type);
	// After a failure, reload the hero's state from the server.
	const auto onFailure = [this] {
		Protocol::ReqCharacterCheck check;
		check.SetCharacterId(_character->Dbid());
		_learning.Send(check, [this](const auto &) { Invalidate(); });
	};
	_learning.Send(
	    request, [this](const auto &) { Invalidate(); }, onFailure);
}

void StatSetupSection::OnResetButton()
{
	PopUp<StatResetPopup>(Callback<>(this, [this] { Invalidate(); }));
}

void StatSetupSection::OnLearnButtonDisabled()
{
	Toast("lang.toast.talent.select.none");
}

void StatSetupSection::OnInfoButton()
{
	ShowHelp("lang.character.talent.info");
}

void StatSetupSection::OnExitButton()
{
	UpdateStatEvent();
	Owner().SetActive(false);
}

} // namespace Tavro
