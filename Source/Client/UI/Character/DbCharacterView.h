#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Character/UidCharacterView.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

/// The card of a character of the player's account or party, with nickname, league and experience. It keeps only the
/// character's id, and looks the record up for each redraw.
class DbCharacterView : public UidCharacterView {
public:
	void Describe(Description &d) override;

	using UidCharacterView::BindUnit;
	/// False for an empty id.
	bool BindUnit(const std::string &dbId);
	void Invalidate() override;
	bool IsValid() const override { return UidCharacterView::IsValid() && Unit(); }
	int32_t Grade() const override;
	int32_t UnitLevel() const override;
	/// Null when the character has left the party.
	Record<DBCharacter> Unit() const;
	std::string NickName() const;
	std::string LeagueId() const;

	void SetNickName(const std::string &text);
	void SetLeagueView(const std::string &leagueId);
	void SetExp();
	/// Opens the character's public profile.
	void OnClickPortrait();

	std::string Dbid;
	bool ShowCharacterInfo = true;

	Ref<TavroText> NickNameText, LeagueView, ExpText, CombatPointText;
	Ref<Slider> ExpBar;
};

} // namespace Tavro
