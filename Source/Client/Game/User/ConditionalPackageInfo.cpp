#include "ConditionalPackageInfo.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Rules/Shops.h"
#include "Rules/Stages.h"

#include <nlohmann/json.hpp>

namespace Tavro {

PackageData PackageData::Open(uint64_t uid)
{
	return {uid, TavroTime::UtcNowULong(), false};
}

std::optional<PackageData> PackageData::FromJson(std::string_view json)
{
	try {
		const auto data = nlohmann::json::parse(json);
		return PackageData{data.value("Uid", uint64_t()), data.value("CreateTime", uint64_t()), data.value("PopupShown", false)};
	}
	catch(const std::exception &error) {
		TavroLog::LogError("Fail to parse {0}\n{1}", json, error.what());
		return std::nullopt;
	}
}

std::string PackageData::ToJson() const
{
	return nlohmann::ordered_json{{"Uid", Uid}, {"CreateTime", CreateTime}, {"PopupShown", PopupShown}}.dump();
}

ConditionalPackageInfo::ConditionalPackageInfo(const GameData::ShopPackageInfoSpec &spec, int32_t index)
    : Uid(spec.Uid()), Index(index), Group(spec.ConditionGroup()), _condition(ParseCondition(spec.OpenCondition())),
      _itemKey("CONDITION_PACKAGE_" + std::to_string(Uid)), _spec(&spec)
{
	_data = LoadData();
	UpdateTimes();
}

bool ConditionalPackageInfo::CheckCondition(const std::optional<OpenCondition> &condition)
{
	if(!condition)
		return false;
	const UserManager &user = *UserManager::Instance();
	const int64_t number = condition->Value, chapter = user.AdventureChapterIndex(user.AdventureChapterUid);
	switch(condition->Type) {
	case OpenConditionType::Level:
		return user.CurrentCharacter() && user.CurrentCharacterLevel() >= number;
	case OpenConditionType::Chapter:
		return user.AdventureChapterUid && chapter > number;
	case OpenConditionType::Stage:
		return user.AdventureChapterUid && chapter >= number && user.AdventureStageUid &&
		       user.AdventureStageIndex(user.AdventureStageUid) > int64_t{condition->Value2};
	case OpenConditionType::Achievement: {
		const auto achievement = user.GetAchievement(condition->Uid);
		const auto *spec = achievement ? achievement->Spec : nullptr;
		return spec && number >= 0 && number < spec->AchieveCounts().size() &&
		       achievement->Achievement->Count() >= spec->AchieveCounts()[static_cast<int>(number)];
	}
	case OpenConditionType::League: {
		if(!user.CurrentLeague || user.CurrentLeague->Dbid().empty())
			return false;
		// The league's first day is day 1; before its start the age is negative.
		constexpr int64_t day = 86'400'000;
		const auto age = static_cast<int64_t>(TavroTime::UtcNowULong() - user.CurrentLeague->StartTimestamp());
		return (age + day) / day >= number;
	}
	case OpenConditionType::None:
		break;
	}
	return false;
}

void ConditionalPackageInfo::UpdateCondition(std::string_view location)
{
	if(!IsLocation(location))
		return;
	ConditionMeet = CheckCondition(_condition);
	if(!ConditionMeet)
		return;
	LoadOrOpen();
	UpdateTimes();
}

void ConditionalPackageInfo::UpdateTimes()
{
	OpenTime = _data ? _data->CreateTime : 0;
	CloseTime = _data ? OpenTime + _spec->OpenDurationMinute() * 60'000ull : 0;
}

bool ConditionalPackageInfo::IsOpened() const
{
	return _data && CloseTime && ConditionMeet && TavroTime::UtcNowULong() < CloseTime;
}

bool ConditionalPackageInfo::IsFresh() const
{
	return _data && CloseTime && TavroTime::UtcNowULong() <= CloseTime && CountAvailable() && !_data->PopupShown;
}

bool ConditionalPackageInfo::CountAvailable() const
{
	const auto &purchases = UserManager::Instance()->PackageInfo;
	if(!purchases)
		return true;
	const auto &counts = purchases->PackagePurchaseCounts();
	const auto count = std::find_if(counts.begin(), counts.end(), [this](const auto &one) { return one.Uid() == Uid; });
	return count == counts.end() || count->Cnt() < _spec->LimitCount();
}

void ConditionalPackageInfo::SetPopupShown()
{
	if(!_data)
		LoadOrOpen();
	_data->PopupShown = true;
	SaveData();
}

std::optional<OpenConditionType> ConditionalPackageInfo::OpenType() const
{
	return _condition ? std::optional(_condition->Type) : std::nullopt;
}

void ConditionalPackageInfo::LoadOrOpen()
{
	if(auto stored = LoadData())
		_data = stored;
	else {
		_data = PackageData::Open(Uid);
		SaveData();
	}
}

std::optional<PackageData> ConditionalPackageInfo::LoadData() const
{
	const auto item = UserManager::Instance()->GetSettingItem(_itemKey);
	return item ? PackageData::FromJson(item->StrValue()) : std::nullopt;
}

void ConditionalPackageInfo::SaveData() const
{
	UserManager::Instance()->SetSettingItem(_itemKey, 0, _data->ToJson());
}

} // namespace Tavro
