#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Another player's character.
class UserInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(Record<Protocol::UserCharacterInfo> info) { Info = std::move(info); }

	Record<Protocol::UserCharacterInfo> Info;
};

} // namespace Tavro
