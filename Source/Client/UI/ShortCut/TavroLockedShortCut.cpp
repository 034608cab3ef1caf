#include "TavroLockedShortCut.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/GuideConditions.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Device/Device.h"

namespace Tavro {

DESCRIBE(TavroLockedShortCut, TavroShortCut, RedDotBundle, GameLockInfoShortcutTag, ExternalConditionQualified, Invalidate)

const GameData::GameLockInfoSpec *TavroLockedShortCut::GetGameLockInfo() const
{
	return GuideManager::GetGameLockInfo(GameLockInfoShortcutTag.empty() ? ShortcutTag : GameLockInfoShortcutTag);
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

bool TavroLockedShortCut::IsForcedOpen()
{
	const Device &device = Device::Get();
	return GameDataManager::GetConfigNumber("config.forcegamelockinfo.disable", 0) == 1 ||
	       (device.IsPhone() && device.IsDevelopmentBuild);
}

void TavroLockedShortCut::Invalidate()
{
	Ref<UserManager> user = UserManager::Instance();
	if(!user)
		return;
	const GameData::GameLockInfoSpec *lock = GetGameLockInfo();
	const std::string key = GameLockInfoUidStr();
	const auto condition = lock ? ReadLockCondition(lock->Condition()) : std::nullopt;
	if(!lock || IsForcedOpen() || (ExternalConditionQualified && user->GetGameLockInfo(key)))
		Show(false, "Unlocked");
	else if(ExternalConditionQualified && condition && IsQualified(*condition).value_or(false)) {
		user->SetGameLockInfo(key, true);
		Show(false, "Unlocking");
		GuideManager::Instance().DispatchGuideEvent(GuideEventType::GameLockUnlocking, {key});
	}
	else
		Show(true, "Locked");
}

void TavroLockedShortCut::Show(bool locked, const char *state)
{
	_locked = locked;
	SetInteractable(!locked);
	RedDotBundle.If([=](Object &dots) { dots.SetActive(!locked); });
	if(!locked)
		CancelInvoke(&TavroLockedShortCut::Invalidate);
	else if(!IsInvoking(&TavroLockedShortCut::Invalidate))
		InvokeRepeating(&TavroLockedShortCut::Invalidate, 1, 1);
	Ref<Animator> animator = Owner().Get<Animator>();
	if(!locked || !animator)
		Owner().SetActive(!locked);
	animator.If([=](Animator &present) { present.SetTrigger(state); });
}

void TavroLockedShortCut::Trigger()
{
	if(_locked)
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.mission.desc.content.notyet");
	else
		TavroShortCut::Trigger();
}

} // namespace Tavro
