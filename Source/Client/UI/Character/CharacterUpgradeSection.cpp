#include "CharacterUpgradeSection.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/CharacterSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Character/TalentResetPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Engine/UI/CanvasGroup.h"
#include "Rules/Missions.h"
#include "Rules/Talents.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(QuestElem, Component, Check, Caption)
DESCRIBE(CharacterUpgradeSection, Component, GradeName, NewGradeName, ClassTag, UpgradeSection, FullUpgradeMessage, NotYetMessage,
         Prefab, Reward1, Reward2, Reward3, Reward4, UpgradeText, UpgradeButton, UpgradeAnimator, Blocker, TouchScreenButton,
         ExportPointSection, SelectCompleteMessage, GuideObject, SelectSkillGuideObject, DualButtonSection, NoTalents, Points,
         CardAnimator, Nodes, StatCard, ExpertIcons, ResetButton, OnUpgrade, OnTouchTheScreenButton, OnLearnButton, OnCancelAll,
         OnInfoButton, OnExit, PlayAdvancementVoice)

bool QuestElem::InvalidateLevelCondition(uint32_t level)
{
	return Show(Lang("lang.character.level.attainment", level),
	            UserManager::Instance()->CurrentCharacterLevel() >= int64_t(level));
}

bool QuestElem::InvalidateAchievementCondition(uint64_t achievementUid, uint32_t step)
{
	const auto *spec = GameDataManager::GetData<AchievementInfoSpec>(achievementUid);
	if(!spec) {
		TavroLog::LogError("Cannot get AchievementInfoSpec for {0}", achievementUid);
		return Show(Lang("lang.common.unknown"), false);
	}
	const auto progress = UserManager::Instance()->GetAchievement(achievementUid);
	return Show(Lang("lang.character.grade.achievementConditions", GetAchievementDesc(*spec, step)),
	            progress && int64_t(progress->Achievement->ProcessIndex()) >= int64_t(step));
}

bool QuestElem::Show(const std::string &caption, bool isAchieved)
{
	SetText(Caption, caption);
	Tavro::SetEnabled(Check, isAchieved);
	return isAchieved;
}

void CharacterUpgradeSection::OnEnable()
{
	_around.HideNavigation();
	Animate(_animation);
	const auto follow = [this](const auto &...) { FollowConditions(); };
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), follow});
	UserManager::Instance()->OnAchievementUpdated.Add({WhileEnabled(), follow});
	FollowConditions();
}

/// The party may reach the level or the achievements that the next rank needs.
void CharacterUpgradeSection::FollowConditions()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!_character || !character || _isCelebrating || _errand.IsUnderWay() || !UpgradeSection || !UpgradeSection->IsActiveSelf())
		return;
	// The promotion was answered while something covered the tab.
	if(character->Grade() != _character->Grade())
		return Invalidate(_modelView);
	if(const auto *grade = GetCharacterGrade(UserManager::Instance()->CurrentClass(), uint32_t(_character->Grade())))
		InvalidateUpdateSection(*grade);
}

void CharacterUpgradeSection::OnFixedStep()
{
	_modelView.If([](CharacterBackground &stage) { stage.PlayVictory(); });
}

void CharacterUpgradeSection::Invalidate(Ref<CharacterBackground> modelView)
{
	CancelInvoke();
	// "Rank up" or other cards may come where the finger is.
	CanvasGroup::AwaitSight(Owner());
	_modelView = modelView;
	_learnStatCards.clear();
	_isCelebrating = false;
	SetActive(Blocker, false);
	SetActive(TouchScreenButton, false);
	_character = UserManager::Instance()->CurrentCharacter();
	if(!_character)
		return;
	if(!GameDataManager::GetData<CharacterInfoSpec>(_character->Uid()))
		return TavroLog::LogError("Fail to get grade spec for {0}", _character->Uid());
	const ClassType classType = UserManager::Instance()->CurrentClass();
	const CharacterGradeInfoSpec *grade = GetCharacterGrade(classType, uint32_t(_character->Grade()));
	if(!grade)
		return TavroLog::LogError("Fail to get grade spec for character_grade.{0}.{1}", StatHelper::ClassToSymbol(classType),
		                          _character->Grade());

	const bool hasPoints = _character->ExpertTalentPoint() > 0;
	UpdateClassInfo(*grade);
	ShowLeanedExpertSkills();
	SetActive(ExportPointSection, hasPoints);
	SetActive(FullUpgradeMessage, !hasPoints && !grade->LevelCondition());
	SetActive(UpgradeSection, !hasPoints && grade->LevelCondition());
	if(hasPoints)
		PrepareCard();
	else
		InvalidateUpdateSection(*grade);
	Animate(hasPoints ? "TalentPick" : "Enter");
	const auto onPress = [this](bool use) {
		if(use)
			OnReset();
	};
	SetResetPrice(ResetButton, TalentKind::Expert, {this, onPress}, {this, [this] { OnReset(); }});
}

void CharacterUpgradeSection::OnInfoButton()
{
	ShowHelp("lang.character.classtransfer.info");
}

void CharacterUpgradeSection::Animate(const char *trigger)
{
	_animation = trigger;
	UpgradeAnimator.If([=](Animator &animator) { animator.SetTrigger(trigger); });
}

// ---- The grade

void CharacterUpgradeSection::UpdateClassInfo(const CharacterGradeInfoSpec &grade)
{
	SetText(GradeName, grade.Name());
	SetText(NewGradeName, grade.Name());
	ClassTag.If([&](TavroImage &emblem) {
		emblem.SetSprite(TavroSpriteHelper::GetClassInfo(grade.ClassType(), int(grade.CharacterGrade())));
	});
}

void CharacterUpgradeSection::InvalidateUpdateSection(const CharacterGradeInfoSpec &grade)
{
	if(!grade.LevelCondition())
		return;
	UpdateRewardInfo(GetCharacterGrade(grade.ClassType(), grade.CharacterGrade() + 1));
	const bool isUpgradable = InflateQuestList(grade);
	SetActive(UpgradeButton, isUpgradable);
	SetActive(NotYetMessage, !isUpgradable);
	SetLang(UpgradeText, IsClassTransfer() ? "lang.character.classtransfering" : "lang.character.advancement");
}

void CharacterUpgradeSection::UpdateRewardInfo(const CharacterGradeInfoSpec *next)
{
	const auto *passive = next ? GameDataManager::GetData<SkillInfoSpec>(next->PassiveSkillUid()) : nullptr;
	SetActive(Reward1, next);
	SetActive(Reward2, next && next->CharacterGrade() > 1 && next->CharacterGrade() % 5 == 1);
	SetActive(Reward3, next && next->CommonTalent());
	SetActive(Reward4, passive);
	if(next)
		SetLang(Reward1, "lang.character.grade.reward.point", next->CommonTalent());
	if(passive)
		SetLang(Reward4, "lang.character.grade.reward.experttalent", passive->Name());
}

bool CharacterUpgradeSection::InflateQuestList(const CharacterGradeInfoSpec &grade)
{
	_questList.Clear(Prefab);
	if(!Prefab)
		return false;
	bool isMet = _questList.Add(Prefab)->InvalidateLevelCondition(grade.LevelCondition());
	for(int i = 0; i < grade.AchievementConditions().size(); ++i) {
		if(i >= grade.AchievementConditionIndex().size()) {
			TavroLog::LogError("Grade Condition uid and index counts are not match");
			break;
		}
		isMet &= _questList.Add(Prefab)->InvalidateAchievementCondition(grade.AchievementConditions()[i],
		                                                                grade.AchievementConditionIndex()[i]);
	}
	return isMet;
}

// ---- The promotion

void CharacterUpgradeSection::OnUpgrade()
{
	auto request = OwnRequest<Protocol::ReqCharacterUpgrade>();
	SetActive(UpgradeButton, false);
	_errand.Send(
	    request, [this](const auto &) { OnUpgradeComplete(); }, [this] { SetActive(UpgradeButton, true); });
}

void CharacterUpgradeSection::OnUpgradeComplete()
{
	if(!IsActiveAndEnabled())
		return _modelView.If([](CharacterBackground &stage) { stage.UpdateCharacterModel(); });
	_isCelebrating = true;
	SetActive(Blocker, true);
	Animate("Rise");
	LobbyCharacterController::EnableTouch = false;
	if(IsClassTransfer())
		PlayUpgradeEffect();
	else
		PlayEnhanceEffect();
}

void CharacterUpgradeSection::PlayUpgradeEffect()
{
	if(!CharacterSceneRoot::Instance)
		return OnStopUpgradeEffect();
	const auto onWhiteOut = [this] { _modelView.If([](CharacterBackground &stage) { stage.UpdateCharacterModel(); }); };
	CharacterSceneRoot::Instance->SetClassTransferringCallback({this, onWhiteOut}, {this, [this] { OnStopUpgradeEffect(); }});
	TavroSceneManager::Instance().LoadScene(Tavro::SceneType::ClassTransferring, Scene::Additive);
}

void CharacterUpgradeSection::PlayEnhanceEffect()
{
	const ClassType classType = UserManager::Instance()->CurrentClass();
	const Ref<TimelinePlayer> director = _modelView ? _modelView->PlayAdvancement(classType) : nullptr;
	if(!director)
		return OnStopUpgradeEffect();
	PlayAdvancementVoice();
	_stopListener = director->Stopped.Add({this, [=, this] {
		                                       director->Stopped.Remove(_stopListener);
		                                       _modelView->StopAdvancement(classType);
		                                       OnStopUpgradeEffect();
	                                       }});
}

void CharacterUpgradeSection::PlayAdvancementVoice()
{
	const ClassType classType = UserManager::Instance()->CurrentClass();
	SoundManager::Instance().PlayVoice(classType, classType == CT_Mage ? 16 : 15, 0, true);
}

void CharacterUpgradeSection::OnStopUpgradeEffect()
{
	LobbyCharacterController::EnableTouch = true;
	if(const auto *grade = GetCharacterGrade(UserManager::Instance()->CurrentClass(), uint32_t(_character->Grade()) + 1))
		UpdateClassInfo(*grade);
	Animate("Upgrade");
	InvokeAfter(&CharacterUpgradeSection::WaitForTouch, 2.5f);
}

void CharacterUpgradeSection::WaitForTouch()
{
	SetActive(TouchScreenButton, true);
}

// ---- Expert talents

void CharacterUpgradeSection::ShowLeanedExpertSkills()
{
	const std::vector<ExpertTalent> talents = GetExpertTalents(*_character, _learnStatCards);
	SetActive(NoTalents, talents.empty());
	for(size_t i = 0; i < ExpertIcons.size(); ++i) {
		SetActive(ExpertIcons[i], i < talents.size());
		if(i < talents.size())
			Fill(ExpertIcons[i], talents[i].Uid, talents[i].Level);
	}
}

void CharacterUpgradeSection::PrepareCard()
{
	const int picked = int(_learnStatCards.size()), left = int(_character->ExpertTalentPoint()) - picked;
	const ClassType classType = UserManager::Instance()->CurrentClass();
	const uint32_t spent = uint32_t(_character->ExpertTalents().size() + picked);
	const ExpertTalentInfoSpec *offer = left > 0 ? GetExpertTalentOffer(classType, spent) : nullptr;
	if(left > 0 && !offer)
		TavroLog::LogError("Fail to load talentInfo expert_talent.{0}.{1}", StatHelper::ClassToSymbol(classType), spent % 10 + 1);

	SetLang(Points, "lang.character.desc.talent.point.left", left);
	SetActive(DualButtonSection, picked > 0);
	SetActive(SelectSkillGuideObject, offer);
	SetActive(SelectCompleteMessage, !offer);
	SetActive(GuideObject, left <= 0 && picked > 0);
	_cards.Deal(StatCard, Nodes, offer ? offer->SkillUids().size() : 0,
	            [&](Tavro::StatCard &card, int index) { card.Invalidate(offer->SkillUids()[index]); },
	            {this, [=, this](int index) { SaveLearnStat(offer->SkillUids()[index]); }});
	CardAnimator.If([](Animator &animator) { animator.SetTrigger("Fill"); });
}

void CharacterUpgradeSection::SaveLearnStat(uint64_t skillUid)
{
	_learnStatCards.push_back(skillUid);
	ShowLeanedExpertSkills();
	for(const Ref<LearnedExpertTalent> &icon : ExpertIcons)
		if(icon && icon->SelectSkill(skillUid))
			break;
	InvokeAfter(&CharacterUpgradeSection::PrepareCard, CardOffer::PickTime);
}

void CharacterUpgradeSection::OnLearnButton()
{
	if(_learnStatCards.empty())
		return;
	Protocol::ReqCharacterExpertTalent request;
	request.SetCharacterId(_character->Dbid());
	for(const uint64_t uid : _learnStatCards)
		request.AddTalentUids(uid);
	_errand.Send(request, [this](const auto &) {
		Invalidate(_modelView);
		Toast("lang.character.desc.talent.point");
	});
}

void CharacterUpgradeSection::OnReset()
{
	PopUp<TalentResetPopup>(Callback<>(this, [this] { Invalidate(_modelView); }));
}

} // namespace Tavro
