#include "RefineryPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Equipment/EquipAutoSelectPopup.h"
#include "Client/UI/Forge/DecomposeAnvil.h"
#include "Client/UI/Forge/EnhanceAnvil.h"
#include "Client/UI/Forge/SynthesisAnvil.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Client/UI/Widgets/Buttons/TaggedTabButton.h"
#include "Rules/Possessions.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroSecurity.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RefineryPopup, Component, EnhancementButton, SynthesisButton, DecomposeButton, AnvilAnimator, EnhanceAnvilController,
         SynthesisAnvilController, DecomposeAnvilController, GridView, NoEquipObject, AutoSelectButton, SortPopup, NoEquipMessage,
         MaxEquipCount, SortCaption, OnSort, OnSortAll, OnSortWeapon, OnSortArmor, OnSortHelmet, OnSortCloak, OnSortGauntlets,
         OnSortBoots, OnAutoSelect, OnInfoButton, BlacksmithShortcut, OnCloseButton)

namespace {

constexpr struct Tab {
	RefineryType type;
	Ref<TaggedTabButton> RefineryPopup::*button;
	Key caption, empty, help;
} TABS[] = {{RefineryType::Enhance, &RefineryPopup::EnhancementButton, "lang.equip.enhance", "lang.equip.desc.enhance.none",
             "lang.refinery.desc.enhance.info"},
            {RefineryType::Synthesis, &RefineryPopup::SynthesisButton, "lang.equip.compose", "lang.equip.desc.compose.none",
             "lang.refinery.desc.compose.info"},
            {RefineryType::Decompose, &RefineryPopup::DecomposeButton, "lang.equip.decompose", "lang.equip.desc.decompose.none",
             "lang.refinery.desc.decompose.info"}};

const Tab &TabOf(RefineryType type)
{
	const Tab *tab = std::ranges::find(TABS, type, &Tab::type);
	return tab == std::end(TABS) ? TABS[0] : *tab;
}

bool IsWorn(const EquipCellData &entry)
{
	return UserManager::Instance()->IsEquipped(entry.Dbid());
}

/// True, with a toast, for a piece of the highest grade, which can't take part in a synthesis.
bool RefuseMaxGrade(const EquipCellData &entry)
{
	const bool isMax = GetSpec(*entry.Equip)->EquipGrade() == UserManager::MaxEquipGrade();
	if(isMax)
		Toast("lang.toast.enhance.equip.grade.max");
	return isMax;
}

/// The sort key of a piece; the lowest comes first. The decomposition list is nearly the reverse of the enhancement list.
auto RankOf(const EquipCellData &entry, bool isForRaising)
{
	const DBEquip &equip = *entry.Equip;
	const int64_t sign = isForRaising ? -1 : 1;
	return std::tuple(equip.InTransaction(), sign * IsWorn(entry), IsAtMaxLevel(equip), sign * equip.Grade(),
	                  sign * equip.Level(), -sign * equip.Check(), isForRaising ? equip.Ct() : ~equip.Ct(),
	                  ~Fnv1a32::GetHash(equip.Dbid()));
}

void Sort(std::vector<std::shared_ptr<EquipCellData>> &entries, bool isForRaising)
{
	std::vector<std::pair<decltype(RankOf(*entries[0], true)), std::shared_ptr<EquipCellData>>> ranked;
	for(const auto &entry : entries)
		ranked.emplace_back(RankOf(*entry, isForRaising), entry);
	std::ranges::stable_sort(ranked, {}, [](const auto &one) { return one.first; });
	std::ranges::transform(ranked, entries.begin(), [](const auto &one) { return one.second; });
}

void ToastBelow(std::string_view key)
{
	UIManager::Instance()->ShowToastPopupWithLangKey(key, 2, EnhanceAnvil::ToastPopupPosY);
}

/// Waits for the end of the synthesis tutorial, and of a synthesis that its last step has started.
Routine AfterTutorial(Ref<Object> blocker, std::shared_ptr<Callback<>> then)
{
	while(SynthesisAnvil::IsTutorialFirstAction() || (blocker && blocker->IsActive()))
		co_await NextFixedStep();
	(*then)();
}

} // namespace

void RefineryPopup::OnStart()
{
	SoundManager::Instance().PlaySound("Snd_UI_Enter_Refinery");
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::EquipRefinery);
}

void RefineryPopup::OnEnable()
{
	_around.HidePortrait().HideNavigation().ShowCurrency(GnbCurrencyType::Refinery);
}

void RefineryPopup::Invalidate(RefineryType type, const std::string &equipId, Callback<bool> callback)
{
	_callback = std::move(callback);
	_invalidate = false;
	for(const Tab &tab : TABS)
		Fill(this->*tab.button, Lang(tab.caption), nullptr, Callback<bool>(this, [this, &tab](bool set) {
			     if(set && tab.type != _currentTab) {
				     SetActive(SortPopup, false);
				     Animate("Reset");
				     Prepare(tab.type);
			     }
		     }));
	using OnDone = Callback<const Record<DBEquip> &>;
	Fill(EnhanceAnvilController, AnvilAnimator, OnDone(this, [this](const auto &result) { OnEnhanceComplete(result); }));
	Fill(SynthesisAnvilController, AnvilAnimator, OnDone(this, [this](const auto &result) { OnSynthesisComplete(result); }));
	Fill(DecomposeAnvilController, AnvilAnimator, Callback<>(this, [this] { OnDecomposeComplete(); }));
	SetActive(SortPopup, false);
	if(type == RefineryType::Enhance && equipId.empty()) {
		// Nothing was asked for, so the tab of the last visit may take its place.
		EnhancementButton.If([](TaggedTabButton &button) { button.SetIsOnWithoutNotify(true); });
		if(UserManager::Instance()->MaxEquipReached())
			UIManager::Instance()->ShowDialogPopupWithLangKey("lang.skill.equip.max", "lang.equip.desc.max", {}, true);
	}
	Prepare(TabOf(type).type, equipId);
}

void RefineryPopup::Animate(const char *trigger)
{
	AnvilAnimator.If([=](Animator &animator) { animator.SetTrigger(trigger); });
}

// ---- The list

void RefineryPopup::Prepare(RefineryType tab, const std::string &equipId, bool skipEffect)
{
	_currentTab = tab;
	_target1 = _target2 = nullptr;
	(this->*TabOf(tab).button).If([](TaggedTabButton &button) { button.SetIsOn(true); });
	const Ref<Anvil> anvils[] = {EnhanceAnvilController, SynthesisAnvilController, DecomposeAnvilController};
	for(size_t i = 0; i < std::size(TABS); ++i) {
		SetActive(anvils[i], TABS[i].type == tab);
		if(TABS[i].type == tab)
			anvils[i]->ClearWorkbench();
	}
	SetActive(AutoSelectButton, tab == RefineryType::Decompose);
	SetText(SortCaption,
	        _sortOption ? TextDataManager::GetEquipTypeText(uint32_t(_sortOption)) : Lang("lang.refinery.filter.all"));
	UpdateEquipCount();

	GridView->UpdateContents(MakeEntries());
	GridView->ScrollToTop();
	SetActive(NoEquipObject, !GridView->DataCount());
	SetLang(NoEquipMessage, TabOf(tab).empty);
	OnPick(equipId, skipEffect);
	if(_target1)
		GridView->JumpTo(_target1->Index);

	// A skipped tutorial leaves its pieces in the list, which the player does not own.
	const auto dropTutorialPieces = [this] {
		if(std::ranges::any_of(GridView->Entries(), &EquipCellData::IsTutorialEquip))
			Prepare(_currentTab);
	};
	if(tab == RefineryType::Synthesis && SynthesisAnvil::IsTutorialFirstAction())
		StartRoutine(AfterTutorial(SynthesisAnvilController->Blocker, std::make_shared<Callback<>>(this, dropTutorialPieces)));
}

bool RefineryPopup::IsListed(const DBEquip &equip) const
{
	const EquipSpec *spec = GetSpec(equip);
	if(!spec && _currentTab != RefineryType::Enhance)
		TavroLog::LogError("Fail to retrieve EquipSpec for uid {0}", equip.Uid());
	if(!spec || (_sortOption && spec->Type() != _sortOption))
		return false;
	if(_currentTab == RefineryType::Enhance)
		return true;
	if(spec->EquipSoulType() == EquipSoulType_Soul)
		return false;
	const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip.Grade()));
	if(!grade) {
		TavroLog::LogError("Fail to retrieve grade spec for grade {0}", equip.Grade());
		return false;
	}
	return _currentTab == RefineryType::Decompose || (grade->EquipGrade() <= EGT_Legendary && equip.Level() >= grade->MaxLevel());
}

std::vector<RefineryPopup::Entry> RefineryPopup::MakeEntries()
{
	const EquipCellData::OnPick onPick{this, [this](const std::string &id, bool) { OnPick(id, false); }};
	std::vector<Entry> entries;
	if(_currentTab == RefineryType::Synthesis && SynthesisAnvil::IsTutorialFirstAction()) {
		for(const uint64_t uid : GuideManager::GetEquipSynthesisTutorialEquipUids())
			if(uid)
				entries.push_back(
				    std::make_shared<EquipCellData>(uid, "tutorialSynthesisEquip" + std::to_string(entries.size()), onPick));
	}
	else
		for(const Record<DBEquip> &equip : UserManager::Instance()->Equips)
			if(IsListed(*equip))
				entries.push_back(std::make_shared<EquipCellData>(equip, onPick));
	if(_currentTab != RefineryType::Synthesis)
		Sort(entries, _currentTab == RefineryType::Enhance);
	// The smith's lesson needs a piece that can be raised.
	const auto isRaisable = [](const Entry &entry) { return entry->Equip && !IsAtMaxLevel(*entry->Equip); };
	const auto firstRaisable = int(std::ranges::find_if(entries, isRaisable) - entries.begin());
	for(int index = 0; const Entry &entry : entries) {
		entry->Index = index++;
		if(_currentTab == RefineryType::Enhance) {
			entry->ShortCutKey = "refinery_enhance_slot";
			entry->ShortCutStart = firstRaisable;
		}
		else if(entry->IsTutorialEquip())
			entry->ShortCutKey = "refinery_synthesis_slot";
		entry->SetDisabled(_currentTab == RefineryType::Enhance ? IsAtMaxLevel(*entry->Equip)
		                                                        : _currentTab == RefineryType::Decompose && IsWorn(*entry));
	}
	return entries;
}

void RefineryPopup::UpdateEquipCount()
{
	const int count = int(UserManager::Instance()->Equips.size());
	const int limit = GameDataManager::GetConfigNumber("config.skillequip.limit.max", 1000);
	SetText(MaxEquipCount, TavroString::Format(count < limit ? "{0}/{1}" : "<color=#E03F44>{0}</color>/{1}", count, limit));
}

void RefineryPopup::OnSort()
{
	SetActive(SortPopup, SortPopup && !SortPopup->IsActiveSelf());
}

void RefineryPopup::Filter(bool set, int equipType)
{
	if(set && std::exchange(_sortOption, equipType) != equipType)
		Prepare(_currentTab);
}

// ---- Choosing

void RefineryPopup::OnPick(const std::string &equipId, bool skipEffect)
{
	if(equipId.empty())
		return;
	SetActive(SortPopup, false);
	const auto found = std::ranges::find(GridView->Entries(), equipId, &EquipCellData::Dbid);
	if(found == GridView->Entries().end())
		return TavroLog::LogError(_currentTab == RefineryType::Synthesis ? "Invalid equip {0}" : "There is no equip {0}",
		                          equipId);
	const Entry entry = *found;
	if(entry->IsTutorialEquip())
		SynthesisTutorialEquipSelected(entry);
	else if(entry->Equip->InTransaction())
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.forge.unable", 2,
		                                                 _currentTab == RefineryType::Enhance ? EnhanceAnvil::ToastPopupPosY : 0);
	else if(_currentTab == RefineryType::Enhance)
		EnhanceEquipSelected(entry, skipEffect);
	else if(_currentTab == RefineryType::Synthesis)
		SynthesisEquipSelected(entry);
	else
		DecomposeEquipSelected(entry);
}

void RefineryPopup::EnhanceEquipSelected(const Entry &entry, bool skipEffect)
{
	const Entry former = std::exchange(_target1, nullptr);
	if(former) {
		former->SetSelected(false);
		EnhanceAnvilController->SelectTarget(nullptr);
	}
	if(entry != former) {
		if(IsAtMaxLevel(*entry->Equip))
			return ToastBelow(!former && UserManager::Instance()->IsMaxGrade(entry->Dbid())
			                      ? "lang.toast.enhance.equip.level.grade.max"
			                      : "lang.toast.enhance.equip.level.max");
		_target1 = entry;
		entry->SetSelected(true);
		EnhanceAnvilController->SelectTarget(entry->Equip);
	}
	if(!skipEffect)
		Animate("SelectEnhanceTarget");
}

void RefineryPopup::SynthesisEquipSelected(const Entry &entry)
{
	if(entry == _target2)
		return DropMaterial();
	if(_target1 && entry != _target1)
		return SynthesisMaterialSelected(entry);
	if(!_target1 && RefuseMaxGrade(*entry))
		return;
	DropMaterial();
	_target1 = _target1 ? nullptr : entry;
	entry->SetSelected(bool(_target1));
	SynthesisAnvilController->SelectTarget1(_target1 ? entry->Equip : nullptr);
	EmphasizeAvailableEquips();
}

void RefineryPopup::SynthesisMaterialSelected(const Entry &entry)
{
	if(IsWorn(*entry))
		return Toast("lang.toast.compose.material.fail");
	DropMaterial();
	if(RefuseMaxGrade(*entry))
		return;
	if(GetSpec(*entry->Equip)->Type() != GetSpec(*_target1->Equip)->Type())
		return Toast("lang.toast.compose.material.fail");
	if(entry->Grade() != _target1->Grade())
		return;
	_target2 = entry;
	entry->SetChecked(true);
	SynthesisAnvilController->SelectTarget2(entry->Equip);
}

void RefineryPopup::DropMaterial()
{
	if(!_target2)
		return;
	std::exchange(_target2, nullptr)->SetChecked(false);
	SynthesisAnvilController->SelectTarget2(nullptr);
}

void RefineryPopup::EmphasizeAvailableEquips()
{
	const auto fits = [this](const EquipCellData &entry) {
		return !IsWorn(entry) && entry.Grade() == _target1->Grade() &&
		       GetSpec(*entry.Equip)->Type() == GetSpec(*_target1->Equip)->Type();
	};
	for(const Entry &entry : GridView->Entries())
		entry->SetDisabled(_target1 && !fits(*entry));
}

void RefineryPopup::SynthesisTutorialEquipSelected(const Entry &entry)
{
	// The pieces of the tutorial are always at their maximum level.
	TavroLog::LogError("SynthesisTutorialEquipSelected : {0} / True", entry->Dbid());
	if(!_target1) {
		_target1 = entry;
		entry->SetSelected(true);
		SynthesisAnvilController->SelectTutorialTarget1(*entry);
	}
	else if(entry != _target1) {
		_target2 = entry;
		entry->SetChecked(true);
		SynthesisAnvilController->SelectTutorialTarget2(*entry);
	}
}

void RefineryPopup::DecomposeEquipSelected(const Entry &entry)
{
	if(IsWorn(*entry))
		return Toast("lang.toast.decompose.fail");
	const bool wasChosen = entry->IsSelected();
	if(wasChosen)
		DecomposeAnvilController->DeselectTarget(entry->Equip);
	entry->SetSelected(!wasChosen && DecomposeAnvilController->SelectTarget(entry->Equip));
	entry->SetChecked(entry->IsSelected());
}

void RefineryPopup::OnAutoSelect()
{
	PopUp<EquipAutoSelectPopup>(Callback<uint32_t, bool>(
	    this, [this](uint32_t grade, bool excludeEnhance) { OnAutoSelectResult(grade, excludeEnhance); }));
}

void RefineryPopup::OnAutoSelectResult(uint32_t grade, bool excludeEnhance)
{
	Prepare(RefineryType::Decompose);
	for(const Entry &entry : GridView->Entries())
		if(!entry->Equip->InTransaction() && !IsWorn(*entry) && uint32_t(GetSpec(*entry->Equip)->EquipGrade()) <= grade + 1 &&
		   (!excludeEnhance || entry->Level() <= 1))
			DecomposeEquipSelected(entry);
}

// ---- Results

void RefineryPopup::OnEnhanceComplete(const Record<DBEquip> &result)
{
	_invalidate = true;
	// The answer replaces the record; that must not mark the piece as new.
	if(result)
		result->SetCheck(true);
	const bool isFinished = result && IsAtMaxLevel(*result);
	if(isFinished)
		PopUp<ItemAcquirementPopup>(Gains(*result)).If([&](ItemAcquirementPopup &popup) {
			popup.SetTitleText(Lang("lang.common.max.enhance"));
			popup.SetOneLineGuideText(Lang("lang.toast.level.max"));
			if(result->Grade() > EGT_EpicPlus)
				popup.SetGuideText(Lang("lang.equip.desc.soul.level.max"));
		});
	Prepare(RefineryType::Enhance, result && !isFinished ? result->Dbid() : "", true);
}

void RefineryPopup::OnSynthesisComplete(const Record<DBEquip> &result)
{
	_invalidate = true;
	if(result)
		PopUp<ItemAcquirementPopup>(Gains(*result)).If([](ItemAcquirementPopup &popup) {
			popup.SetTitleText(Lang("lang.skill.compose.success"));
		});
	Prepare(RefineryType::Synthesis);
}

void RefineryPopup::OnDecomposeComplete()
{
	_invalidate = true;
	Prepare(RefineryType::Decompose);
}

// ---- Buttons

void RefineryPopup::OnInfoButton()
{
	ShowHelp(TabOf(_currentTab).help);
}

void RefineryPopup::BlacksmithShortcut()
{
	UIManager &ui = *UIManager::Instance();
	if(!UserManager::Instance()->MaxEquipReached()) {
		ui.ClosePopup(*this);
		PopUp<BlackSmithPopup, UILayer::LowerLayer>();
		return;
	}
	const MessagePopupCallback makeRoom{this, [this](MessagePopupResult answer) {
		                                    if(answer == MessagePopupResult::Yes)
			                                    Prepare(RefineryType::Decompose);
	                                    }};
	ui.ShowMessageBoxWithLangKey("lang.skill.equip.max", "lang.equip.blacksmith.desc.max", makeRoom).If([](MessagePopup &box) {
		box.SetDualButtonLabelKey(0, "lang.common.cancel");
		box.SetDualButtonLabelKey(1, "lang.common.movement");
	});
}

void RefineryPopup::OnCloseButton()
{
	WritePlatformLog(LogChannel::Info, "Close RefineryPopup...");
	std::exchange(_callback, {})(_invalidate);
	UIManager::Instance()->ClosePopup(*this);
}

} // namespace Tavro
