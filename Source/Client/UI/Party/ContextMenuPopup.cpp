#include "ContextMenuPopup.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(ContextMenuPopup, TavroPopup, Frame, InfoButton, NoteButton, LeaderButton, ManagerButton, RedrawManagerButton,
         ExileButton, OnButtonInfo, OnButtonNote, OnButtonLeader, OnButtonManager, OnButtonRedrawManager, OnExile)

void ContextMenuPopup::Invalidate(Vec3 pickPosition, const DBParty &party, Record<MemberInfo> member, bool leader,
                                  Callback<> callback, Callback<> closeCallback)
{
	_memberInfo = std::move(member);
	_callback = std::move(callback);
	_closeCallback = std::move(closeCallback);
	const std::string &id = Character().Dbid();
	const bool isManager = UserManager::CheckPartyManager(id, &party);
	const bool mayCommand = leader && !UserManager::CheckPartyLeader(id, &party), mayPromote = mayCommand && Character().Active();
	SetTitleText(Character().Nickname());
	SetActive(InfoButton, true);
	SetActive(NoteButton, !UserManager::Instance()->IsMe(id));
	SetActive(LeaderButton, mayPromote);
	SetActive(ManagerButton, mayPromote && !isManager);
	SetActive(RedrawManagerButton, mayPromote && isManager);
	SetActive(ExileButton, mayCommand);
	MoveTo({pickPosition.x, pickPosition.y});
}

void ContextMenuPopup::MoveTo(Vec2 point)
{
	if(!Frame)
		return;
	Layout::Now(*Frame);
	const Rect area = Frame->Area;
	const Vec2 room{std::max(0.f, Layout::Screen.w - area.w) / 2, std::max(0.f, Layout::Screen.h - area.h) / 2};
	const Vec2 wanted = point - area.Center();
	Frame->Offset = {std::clamp(wanted.x, -room.x, room.x), std::clamp(wanted.y, -room.y, room.y)};
}

const DBCharacter &ContextMenuPopup::Character() const
{
	return _memberInfo ? _memberInfo->Character() : DBCharacter::default_instance();
}

void ContextMenuPopup::OnButtonInfo()
{
	// No errand: the menu closes at once, and `UserManager` opens the profile.
	UserManager::Instance()->RequestCharacterInfo(Character().Dbid());
	Close();
}

void ContextMenuPopup::OnButtonNote()
{
	Close();
	UIManager::Instance()->ShowNoteWritePopup(Character().Dbid());
}

template <class Request> void ContextMenuPopup::Ask(Key question, const Request &request, Key success)
{
	const std::string name = Letters::Plain(Character().Nickname()), told = Lang(success, name);
	// The menu goes with its card when somebody joins or leaves meanwhile; a yes counts all the same.
	const auto send = [=, this] {
		_errand.Send(request, [=, menu = Keep(this)](const auto &) {
			UIManager::Instance()->ShowToastPopup(told);
			menu->_callback();
			if(menu->IsPresent())
				menu->Close();
		});
	};
	Confirm("", Lang(question, name), {Keep(this), send});
}

void ContextMenuPopup::OnButtonLeader()
{
	auto request = OwnRequest<ReqPartyDelegateCaptain>();
	request.SetCaptainCharacterId(Character().Dbid());
	Ask("lang.party.desc.leader.change.notice", request, "lang.toast.party.leader.change");
}

void ContextMenuPopup::OnButtonManager()
{
	auto request = OwnRequest<ReqPartyAppointManager>();
	request.SetManagerCharacterId(Character().Dbid());
	Ask("lang.party.desc.subleader.change.notice", request, "lang.toast.party.subleader");
}

void ContextMenuPopup::OnButtonRedrawManager()
{
	auto request = OwnRequest<ReqPartyDismissManager>();
	request.SetManagerCharacterId(Character().Dbid());
	Ask("lang.party.desc.subleader.steal.notice", request, "lang.toast.party.subleader.kickout");
}

void ContextMenuPopup::OnExile()
{
	auto request = OwnRequest<ReqPartyExile>();
	request.SetExileCharacterId(Character().Dbid());
	Ask("lang.party.desc.kickout.notice", request, "lang.party.log.party_exile");
}

} // namespace Tavro
