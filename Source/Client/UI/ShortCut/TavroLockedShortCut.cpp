#include "TavroLockedShortCut.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideConditions.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Device/Device.h"

namespace Tavro {

DESCRIBE(TavroLockedShortCut, TavroShortCut, RedDotBundle, StateAnimator, GameLockInfoShortcutTag, ExternalConditionQualified,
         Invalidate, Test)

const GameData::GameLockInfoSpec *TavroLockedShortCut::GetGameLockInfo() const
{
	return GuideManager::GetGameLockInfo(LockTag());
}

std::string TavroLockedShortCut::GameLockInfoUidStr() const
{
	const GameData::GameLockInfoSpec *lock = GetGameLockInfo();
	return lock ? GameDataManager::GetStringByUid(lock->Uid()) : "";
}

void TavroLockedShortCut::OnEnable()
{
	TavroShortCut::OnEnable();
	Invalidate();
}

void TavroLockedShortCut::Initialize()
{
	if(_initializedTag == LockTag())
		return;
	_initializedTag = LockTag();
	const Device &device = Device::Get();
	_forceEnable = GameDataManager::GetConfigNumber("config.forcegamelockinfo.disable", 0) == 1 ||
	               (device.IsPhone() && device.IsDevelopmentBuild);
	_spec = GetGameLockInfo();
	_unlockCondition = _spec ? ReadLockCondition(_spec->Condition()) : std::nullopt;
}

bool TavroLockedShortCut::IsConditionMet()
{
	const std::optional<bool> holds = _unlockCondition ? IsQualified(*_unlockCondition) : std::nullopt;
	// A condition with invalid parameters has been logged once; it is not evaluated again.
	if(!holds)
		_unlockCondition.reset();
	return holds.value_or(false);
}

void TavroLockedShortCut::Invalidate()
{
	Ref<UserManager> user = UserManager::Instance();
	if(!user)
		return;
	Initialize();
	if(!_spec || _forceEnable ||
	   (ExternalConditionQualified && user->GetGameLockInfo(GameDataManager::GetStringByUid(_spec->Uid()))))
		SetUnlocked();
	else if(ExternalConditionQualified && IsConditionMet())
		SetUnlocking();
	else
		SetLocked();
}

void TavroLockedShortCut::SetLocked()
{
	_locked = true;
	SetInteractable(false);
	SetActive(RedDotBundle, false);
	if(!IsInvoking(&TavroLockedShortCut::Invalidate))
		InvokeRepeating(&TavroLockedShortCut::Invalidate, 1, 1);
	if(!SetState(AnimLocked))
		Owner().SetActive(false);
}

void TavroLockedShortCut::SetUnlocking()
{
	const std::string key = GameLockInfoUidStr();
	// Recorded first: activating the object checks the lock again.
	UserManager::Instance()->SetGameLockInfo(key, true);
	SetUnlocked(AnimUnlocking);
	GuideManager::Instance().DispatchGuideEvent(GuideEventType::GameLockUnlocking, {key});
}

void TavroLockedShortCut::SetUnlocked(ParameterName state)
{
	_locked = false;
	SetInteractable(true);
	SetActive(RedDotBundle, true);
	CancelInvoke(&TavroLockedShortCut::Invalidate);
	Owner().SetActive(true);
	SetState(state);
}

bool TavroLockedShortCut::SetState(ParameterName state)
{
	if(!StateAnimator)
		StateAnimator = Owner().Get<Animator>();
	StateAnimator.If([=](Animator &animator) { animator.SetTrigger(state); });
	return bool(StateAnimator);
}

void TavroLockedShortCut::Trigger()
{
	if(_locked)
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.mission.desc.content.notyet");
	else
		TavroShortCut::Trigger();
}

} // namespace Tavro
