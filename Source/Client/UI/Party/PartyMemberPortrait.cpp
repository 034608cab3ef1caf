/*
 * Draws a character's face, class emblem and level, and a player's online state. Both portrait
 * overloads go through ShowFace, which hides the portrait if the character is not in the tables;
 * PartyMemberSmall passes its input on to such a portrait. The stored character id decides whether
 * a touch asks for the profile.
 */
#include "PartyMemberPortrait.h"

#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Characters.h"

namespace Tavro {

DESCRIBE(PartyMemberPortrait, Component, Portrait, ClassMark, Level, OnClick)
DESCRIBE(PartyMemberSmall, Component, Portrait)
DESCRIBE(OnlineIndicator, Component, Background, Caption)

void PartyMemberPortrait::Invalidate(const DBCharacter *character)
{
	if(!character)
		return Hide();
	if(!ShowFace(character->Uid(), character->Grade()))
		return;
	_characterId = character->Dbid();
	Tavro::SetEnabled(Level, true);
	SetText(Level, std::to_string(character->Level()));
}

void PartyMemberPortrait::Invalidate(uint64_t characterUid, int grade)
{
	// Without an id OnClick does nothing, which also drops the id of a character shown here
	// before.
	_characterId.clear();
	if(ShowFace(characterUid, grade))
		Tavro::SetEnabled(Level, false);
}

bool PartyMemberPortrait::ShowFace(uint64_t characterUid, int grade)
{
	const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(characterUid);
	if(!info) {
		TavroLog::LogError("Fail to get CharacterInfoSpec {0}", characterUid);
		Hide();
		return false;
	}
	Portrait.If([=](TavroImage &image) { image.SetPortrait(info->Portrait()); });
	ClassMark.If([=](TavroImage &image) { image.SetSprite(GetClassEmblem(characterUid, grade)); });
	return true;
}

void PartyMemberPortrait::OnClick()
{
	// No errand: `UserManager` opens the profile itself.
	if(!_characterId.empty())
		UserManager::Instance()->RequestCharacterInfo(_characterId);
}

void PartyMemberSmall::Invalidate(const DBCharacter *character)
{
	Fill(Portrait, character);
}

void PartyMemberSmall::Invalidate(uint64_t characterUid, int grade)
{
	Fill(Portrait, characterUid, grade);
}

void OnlineIndicator::Invalidate(const DBCharacter &character)
{
	_isActive = character.Active();
	_activeTimestamp = character.ActiveTimestamp();
	// At once too: a row that is used again must not tell of its former player.
	LazyInvalidate();
	// The delayed run has no character to read, which is why the state and time are kept in
	// fields.
	InvokeAfter(&OnlineIndicator::LazyInvalidate, .2f);
}

void OnlineIndicator::LazyInvalidate()
{
	const auto presence = GetPresence(_isActive, _activeTimestamp);
	// Being online wins. Otherwise the character's active flag picks between the offline colour,
	// when set, and the inactive one.
	Show(presence.IsOnline ? _activeColor : _isActive ? _offlineColor : _inactiveColor, presence.Text);
}

void OnlineIndicator::Show(Color color, const std::string &text)
{
	SetColor(Background, color);
	SetText(Caption, text);
}

} // namespace Tavro
