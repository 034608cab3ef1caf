#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Packages/ConditionalPurchasePopup.h"

// Which of the shop's conditional packages are on offer.

namespace Tavro {

void UserManager::InflateConditionalPackageInfo()
{
	_conditionalPackages.Clear();
	for(const auto *package : GameDataManager::GetDataList<GameData::ShopPackageInfoSpec>())
		if(package->IsActive() && package->OpenType() == GameData::PackageOpenType_Condition && !package->OpenCondition().empty())
			_conditionalPackages.Add(package->Uid(), {*package, static_cast<int32_t>(_conditionalPackages.Count())});
}

void UserManager::UpdateConditionalPackageItems(std::string_view location)
{
	for(auto &[uid, package] : _conditionalPackages)
		package.UpdateCondition(location);
}

ConditionalPackageInfo *UserManager::GetLatestFreshPackageInfo(std::string_view location)
{
	ConditionalPackageInfo *latest = nullptr;
	for(auto &[uid, package] : _conditionalPackages)
		if(package.IsLocation(location) && package.ConditionMeet && package.IsFresh())
			latest = &package;
	if(!latest)
		return nullptr;
	// When a later offer of a group has expired, so have the earlier ones.
	const bool isLate = std::any_of(_conditionalPackages.begin(), _conditionalPackages.end(), [&](const auto &entry) {
		const ConditionalPackageInfo &other = entry.second;
		return other.Index > latest->Index && other.IsGroup(latest->Group) && other.IsLocation(location) && other.ConditionMeet;
	});
	if(isLate)
		latest->SetPopupShown();
	return isLate ? nullptr : latest;
}

void UserManager::ShowLatestConditionalPopup(std::string_view location)
{
	ConditionalPackageInfo *package = GetLatestFreshPackageInfo(location);
	const SceneType scene = TavroSceneManager::Instance().CurrentSceneType;
	if(!package || (location.empty() && (scene != SceneType::Lobby || UIManager::Instance()->ModalOpened())) ||
	   (location == "adventure" && scene != SceneType::Combat))
		return;
	UIManager::Instance()->OpenPopup<ConditionalPurchasePopup>().If(
	    [package](ConditionalPurchasePopup &popup) { popup.Invalidate(package->Uid); });
	package->SetPopupShown();
}

void UserManager::ConditionalPackageShowed(std::string_view location)
{
	for(auto &[uid, package] : _conditionalPackages)
		if(package.IsLocation(location))
			package.SetPopupShown();
}

std::vector<ConditionalPackageInfo *> UserManager::GetOpenedConditionalPackages()
{
	// The last of each of the first two kinds.
	std::vector<ConditionalPackageInfo *> opened;
	for(auto &[uid, package] : _conditionalPackages) {
		if(!package.IsOpened() || !package.CountAvailable())
			continue;
		const auto same = std::find_if(opened.begin(), opened.end(),
		                               [type = package.OpenType()](const auto *other) { return other->OpenType() == type; });
		if(same != opened.end())
			*same = &package;
		else if(opened.size() < 2)
			opened.push_back(&package);
	}
	return opened;
}

} // namespace Tavro
