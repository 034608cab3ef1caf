#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "HttpConnection/NetworkManager.h"

// What the game server remembers for the client: small values, milestones and the progress of the tutorial.

using namespace Tavro::Protocol;

namespace Tavro {

using google::protobuf::RepeatedPtrField;

namespace {

void Fill(OrderedMap<std::string, Record<SettingItem>> &items, const RepeatedPtrField<SettingItem> &list)
{
	items.Clear();
	for(const SettingItem &item : list)
		items[item.Key()] = std::make_shared<SettingItem>(item);
}

SettingItem MakeItem(std::string_view key, int64_t value, std::string_view strValue)
{
	SettingItem item;
	item.SetKey(key);
	item.SetValue(value);
	item.SetStrValue(strValue);
	return item;
}

} // namespace

Record<SettingItem> UserManager::GetSettingItem(std::string_view key) const
{
	const auto *item = key.empty() ? nullptr : _settingItems.Find(key);
	return item ? *item : nullptr;
}

void UserManager::SetSettingItem(std::string_view key, int64_t value, std::string_view strValue)
{
	if(key.empty())
		return;
	const auto item = std::make_shared<SettingItem>(MakeItem(key, value, strValue));
	_settingItems[key] = item;
	SaveSettingItem(*item);
}

void UserManager::SaveSettingItem(const SettingItem &item)
{
	ReqCharacterSaveSettingItem request;
	request.SetCharacterId(CharacterId);
	*request.MutableSettingItem() = item;
	NetworkManager::Instance().SendRequest(request);
}

void UserManager::UpdateSettingItems(const RepeatedPtrField<SettingItem> &settingItems)
{
	Fill(_settingItems, settingItems);
}

bool UserManager::GetGameLockInfo(std::string_view uidStr) const
{
	const auto item = GetSettingItem(uidStr);
	return item && item->Value() > 0;
}

void UserManager::UpdateUserSettingItems(const RepeatedPtrField<SettingItem> &settingItems)
{
	Fill(_userSettingItems, settingItems);
}

std::string UserManager::GetUserInfo(std::string_view key) const
{
	const auto *item = _userSettingItems.Find(key);
	return item ? (*item)->StrValue() : "";
}

int64_t UserManager::GetUserInfoLong(std::string_view key) const
{
	const auto *item = _userSettingItems.Find(key);
	return item ? (*item)->Value() : 0;
}

void UserManager::SetUserInfo(std::string_view key, std::string_view value)
{
	SaveUserItem(MakeItem(key, 0, value));
}

void UserManager::SetUserInfo(std::string_view key, int64_t value)
{
	SaveUserItem(MakeItem(key, value, ""));
}

void UserManager::SaveUserItem(const SettingItem &item)
{
	ReqUserSaveSettingItem request;
	*request.MutableUserSettingItem() = item;
	NetworkManager::Instance().SendRequest(request,
	                                       {this, [this](const ResUserSaveSettingItem &answer) { OnSaveUserSetting(answer); }});
}

void UserManager::OnSaveUserSetting(const ResUserSaveSettingItem &answer)
{
	UpdateUserSettingItems(answer.UserSettingItems());
}

std::string_view UserManager::AnalyticToken(AnalyticEvent type)
{
	static constexpr std::string_view names[] = {
	    "Resource DL",    "Login Complete",    "1st Character",    "Dungeon Complete",
	    "Ch1 Complete",   "Tutorial Complete", "Mithril Complete", "Ch2 Complete",
	    "Party Complete", "Party Join",        "Ch3 Complete",     "Ch4 Complete",
	    "Ch4 Mithril",    "2nd Character",     "first_purchase",   "first_Mithril_purchase",
	    "Smith_Mithril",  "Smith_Soul",        "Purchase"};
	const auto number = static_cast<size_t>(type);
	return number < std::size(names) ? names[number] : "";
}

std::string UserManager::AnalyticKey(std::string_view token)
{
	return "Analytic_" + std::string(token);
}

bool UserManager::CheckAnalyticHappened(AnalyticEvent type) const
{
	return _userSettingItems.Contains(AnalyticKey(AnalyticToken(type)));
}

void UserManager::SendAnalyticEvent(AnalyticEvent type, bool unique)
{
	if(unique && CheckAnalyticHappened(type))
		return;
	QornSDKManager::SendEvent(AnalyticToken(type));
	if(unique)
		SetUserInfo(AnalyticKey(AnalyticToken(type)), 1);
}

void UserManager::SetTutorialProcess(const std::vector<TutorialProcess> &tutorialProcesses)
{
	ReqCharacterSetTutorialProcess request;
	request.SetCharacterId(CharacterId);
	request.MutableTutorialProcesses()->Assign(tutorialProcesses.begin(), tutorialProcesses.end());
	NetworkManager::Instance().SendRequest(request);
}

void UserManager::SaveTutorialProcess(uint64_t tutorialUid, OnAnswer<ResCharacterSaveTutorialProcess> callback)
{
	ReqCharacterSaveTutorialProcess request;
	request.SetCharacterId(CharacterId);
	request.SetTutorialUid(tutorialUid);
	NetworkManager::Instance().SendRequest(request, std::move(callback));
}

} // namespace Tavro
