#include "NoteTargetPopup.h"

#include "Client/UI/Social/SocialHelper.h"

namespace Tavro {

DESCRIBE(NoteTargetPopup, TavroPopup, Content, NoTargetAlert, TitlePrefab, Prefab, FriendTitlePrefab, FriendPrefab)

void NoteTargetPopup::Invalidate(Callback<> callback)
{
	const UserManager &user = *UserManager::Instance();
	SetCloseCallback(std::move(callback));
	if(user.MemberInfos.empty()) {
		Toast("lang.toast.mail.send.fail.none");
		return Close();
	}
	for(const auto &prefab : {TitlePrefab, Prefab, FriendTitlePrefab, FriendPrefab})
		_members.Clear(prefab);
	for(const auto &member : user.MemberInfos)
		if(const bool isFirst = _members.empty(); !user.IsMe(member->Character().Dbid()))
			Fill(_members.Add(isFirst ? TitlePrefab : Prefab, Content), user.Party, member, nullptr, isFirst);
	// A pending friend request is not enough for writing a note.
	const size_t companions = _members.size();
	for(const auto &info : user.FriendList())
		if(const bool isFirst = _members.size() == companions; !user.IsMe(info->Character().Dbid()))
			Fill(_members.Add(isFirst ? FriendTitlePrefab : FriendPrefab, Content), info.get(), nullptr, isFirst);
	SetActive(NoTargetAlert, _members.empty());
}

} // namespace Tavro
