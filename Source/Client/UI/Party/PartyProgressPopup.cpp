/*
 * Shows how much a party or one member has done, as plain counters, as levels with a bar, and in a
 * popup that combines these with the danger grade. The counts come from
 * UserManager::GetPartyProcess, looked up by a character id or by "party", and GetProcessLevel
 * turns them into levels. Counts are read at the moment of filling, so a later change shows after
 * the next Invalidate.
 */
#include "PartyProgressPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Rules/Parties.h"
#include "Utils/Find.h"

namespace Tavro {

using GameData::PProcessT_AutoHunting, GameData::PProcessT_Challenge;

DESCRIBE(PartyProcessElem, Component, Icon, Count, OnClick)
DESCRIBE(PartyProgressElem, Component, Icon, Title, Count, Progress, IndexPrivate, IndexParty)
DESCRIBE(DangerGradeElem, Component, Title)
DESCRIBE(PartyProgressPopup, TavroPopup, Desc, Challenge, AutoHunting, Danger)

void PartyProcessElem::Invalidate(uint32_t count, Callback<> callback)
{
	_callback = std::move(callback);
	SetText(Count, TavroString::NumberFormat(count));
}

bool PartyProcessElem::ShowCounts(const std::vector<Ref<PartyProcessElem>> &counters, std::string_view whose,
                                  const Callback<> &callback)
{
	constexpr std::array kinds = {PProcessT_Challenge, PProcessT_AutoHunting};
	const auto *counts = UserManager::Instance()->GetPartyProcess(whose);
	for(size_t i = 0; i < counters.size(); ++i) {
		// A pointer tells a count of 0, which is shown, from a missing count, which hides the
		// counter. A third counter would have no kind and is hidden too.
		const uint32_t *count = counts && i < kinds.size() ? FindIn(*counts, kinds[i]) : nullptr;
		SetActive(counters[i], count);
		if(count)
			Fill(counters[i], *count, callback);
	}
	return counts;
}

int PartyProgressElem::CountToLevelParty(GameData::PartyProcessType type, uint32_t count)
{
	// The flag selects the party's scale; CountToLevel passes false for a single member's.
	return GetProcessLevel(type, count, true).Level;
}

int PartyProgressElem::CountToLevel(GameData::PartyProcessType type, uint32_t count)
{
	return GetProcessLevel(type, count, false).Level;
}

void PartyProgressElem::Show(GameData::PartyProcessType type, std::string_view whose, bool isOfParty)
{
	const auto *counts = UserManager::Instance()->GetPartyProcess(whose);
	Owner().SetActive(counts);
	if(!counts)
		return;
	// Unlike in ShowCounts, a kind missing from existing counts is shown as 0. The element hides
	// just when there are no counts at all.
	const uint32_t *told = FindIn(*counts, type), count = told ? *told : 0;
	const ProcessLevel reached = GetProcessLevel(type, count, isOfParty);
	const std::string kind = type == PProcessT_Challenge ? "challenge" : "auto_hunting";
	// For one member's challenges the key becomes "lang.party.challenge.progress.level.solo".
	SetLang(Title, Key("lang.party." + kind + ".progress.level" + (isOfParty ? "" : ".solo")), reached.Level);
	SetLang(Count, Key("lang.party.desc." + kind + ".progress"), count);
	Progress.If([=](Slider &bar) { bar.SetValue(reached.Share); });
	SetActive(IndexParty, isOfParty);
	SetActive(IndexPrivate, !isOfParty);
}

int DangerGradeElem::Grade()
{
	const auto &instance = UserManager::Instance()->PartyInstance;
	// A negative grade counts as 0, so -1 and a missing instance look the same.
	return instance ? std::max(instance->DangerGrade(), 0) : 0;
}

void DangerGradeElem::Invalidate()
{
	SetLang(Title, "lang.instance.danger.point", Grade());
}

void PartyProgressPopup::Invalidate()
{
	SetTitleLangKey("lang.party.progress");
	SetLang(Desc, "lang.party.progress.date");
	Fill(Challenge, PProcessT_Challenge);
	Fill(AutoHunting, PProcessT_AutoHunting);
	// The grade belongs to the party as a whole, so the overload for one member hides it.
	SetActive(Danger, true);
	Fill(Danger);
}

void PartyProgressPopup::Invalidate(const std::string &characterId)
{
	SetTitleLangKey("lang.party.progress.solo");
	SetLang(Desc, "lang.party.progress.date");
	Fill(Challenge, PProcessT_Challenge, characterId);
	Fill(AutoHunting, PProcessT_AutoHunting, characterId);
	SetActive(Danger, false);
}

} // namespace Tavro
