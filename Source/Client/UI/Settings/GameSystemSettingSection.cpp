#include "GameSystemSettingSection.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(GameSystemSettingSection, Component, ResolutionHigh, ResolutionMid, ResolutionLow, FrameHigh, FrameLow, BgVolume,
         EffectVolume, VoiceVolume, PushAll, PushNotice, PushNight, PushConnect, PushExplore, PushDungeon, PushMail,
         PushNightCaption, SaveButton, OnSave, OnPushAll, OnPushNotice, OnPushNight, OnPushAny, OnToggleAny, SlideAny)

static bool IsShown(const Ref<Toggle> &toggle)
{
	return toggle && toggle->Owner().IsActiveSelf();
}

/// A consent is confirmed with its date.
static void Acknowledge(const std::string &what, bool on)
{
	Toast("lang.option.desc.push." + what + (on ? ".accept" : ".reject"), TavroTime::SimpleDate());
}

void GameSystemSettingSection::Invalidate()
{
	ShowDeviceSetting();
	const UserSetting *own = SettingManager::Instance().UserData();
	SetOn(PushConnect, !own || own->GameSetting.PushConnect);
	SetOn(PushExplore, !own || own->GameSetting.PushExplore);
	const auto &user = UserManager::Instance()->User;
	SetOn(PushDungeon, user && user->PushDungeon());
	SetOn(PushMail, user && user->PushMail());

	_consent.reset();
	SetActive(PushNotice, false);
	SetActive(PushNight, false);
	UpdatePushAll();
	SetInteractable(SaveButton, false);
	if(Device::Get().IsPhone())
		QornSDKManager::GetPushSetting({this, [this](const Qorn::RemotePush *consent) {
			                                if(consent)
				                                ShowConsent(*consent);
		                                }});
}

void GameSystemSettingSection::ShowConsent(const Qorn::RemotePush &consent)
{
	_consent = consent;
	SetActive(PushNotice, true);
	SetOn(PushNotice, consent.isAgreeNotice);
	// Korea requires a separate consent for notifications at night.
	SetActive(PushNight, QornSDKManager::GetCountryCode() == "KR" && SettingManager::Instance().CurrentLanguage() == "ko");
	SetOn(PushNight, consent.isAgreeNight);
	UpdateNight();
	UpdatePushAll();
}

std::vector<Ref<Toggle>> GameSystemSettingSection::PushToggles() const
{
	std::vector toggles = {PushNotice, PushConnect, PushDungeon, PushMail, PushExplore};
	std::erase_if(toggles, std::not_fn(IsShown));
	return toggles;
}

void GameSystemSettingSection::UpdatePushAll()
{
	SetOn(PushAll, std::ranges::any_of(PushToggles(), IsOn));
}

void GameSystemSettingSection::UpdateNight()
{
	const std::string caption = Lang("lang.option.push.night");
	SetText(PushNightCaption, IsOn(PushNotice) ? caption : "<color=#888888>" + caption + "</color>");
	SetInteractable(PushNight, IsOn(PushNotice));
	if(!IsOn(PushNotice))
		SetOn(PushNight, false);
}

void GameSystemSettingSection::OnPushAll(bool on)
{
	for(const Ref<Toggle> &toggle : PushToggles())
		SetOn(toggle, on);
	Acknowledge("all", on);
	UpdateNight();
	OnToggleAny(on);
}

void GameSystemSettingSection::OnPushNotice(bool on)
{
	Acknowledge("notice", on);
	UpdateNight();
	OnPushAny(on);
}

void GameSystemSettingSection::OnPushNight(bool on)
{
	Acknowledge("night", on);
	OnPushAny(on);
}

void GameSystemSettingSection::OnPushAny(bool on)
{
	UpdatePushAll();
	OnToggleAny(on);
}

void GameSystemSettingSection::OnToggleAny(bool)
{
	SetInteractable(SaveButton, true);
}

void GameSystemSettingSection::OnSave()
{
	// The server and the platform are told even when a file can't be written.
	bool isWritten = SaveDeviceSetting();
	if(UserSetting *own = SettingManager::Instance().UserData()) {
		const SystemSetting former = std::exchange(own->GameSetting, {IsOn(PushConnect), IsOn(PushExplore)});
		isWritten &= own->Flush();
		// The device still has the reminders of the former choice. One that stays on keeps its time.
		if(former.PushConnect != own->GameSetting.PushConnect)
			UserManager::Reset24Push();
		if(former.PushExplore != own->GameSetting.PushExplore)
			UserManager::Instance()->ResetExplorationPush();
	}
	const auto &user = UserManager::Instance()->User;
	if(user && user->PushDungeon() == IsOn(PushDungeon) && user->PushMail() == IsOn(PushMail))
		return SaveConsent(isWritten);
	Protocol::ReqUserSaveGameSetting request;
	request.SetPushDungeon(IsOn(PushDungeon));
	request.SetPushMail(IsOn(PushMail));
	_saving.Send(request, [=, this](const Protocol::ResUserSaveGameSetting &) { SaveConsent(isWritten); });
}

void GameSystemSettingSection::SaveConsent(bool isWritten)
{
	// Without the platform's answer the consent was not shown, so there is no change to save.
	if(!_consent)
		return OnSaved(isWritten);
	QornSDKManager::SetPushSetting(IsOn(PushNotice), IsShown(PushNight) ? IsOn(PushNight) : _consent->isAgreeNight,
	                               {this, [=, this](bool success) { OnSaved(success && isWritten); }});
}

void GameSystemSettingSection::OnSaved(bool success)
{
	SetInteractable(SaveButton, !success);
	if(success)
		Toast("lang.toast.option.setting.save");
	else
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.option.desc.setting.save.fail");
}

} // namespace Tavro
