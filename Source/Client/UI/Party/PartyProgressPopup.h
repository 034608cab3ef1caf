#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

/// Counts an activity of a party or of one member; a touch opens the details.
class PartyProcessElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint32_t count, Callback<> callback);
	void OnClick() { _callback(); }

	/// Shows the first counter for challenges and the second for hunts, as far as the server has sent them, and hides the
	/// others. `whose`: a character's id, or "party". False when the server has sent nothing for it.
	static bool ShowCounts(const std::vector<Ref<PartyProcessElem>> &counters, std::string_view whose,
	                       const Callback<> &callback);

	Ref<TavroImage> Icon;
	Ref<TavroText> Count;

private:
	Callback<> _callback;
};

/// Shows an activity's count as a level, with a bar towards the next one.
class PartyProgressElem : public Component {
public:
	void Describe(Description &d) override;

	/// For the whole party, and for one member. Hides while the server has sent no count.
	void Invalidate(GameData::PartyProcessType type) { Show(type, "party", true); }
	void Invalidate(GameData::PartyProcessType type, const std::string &characterId) { Show(type, characterId, false); }
	static int CountToLevelParty(GameData::PartyProcessType type, uint32_t count);
	static int CountToLevel(GameData::PartyProcessType type, uint32_t count);

	Ref<TavroImage> Icon;
	Ref<TavroText> Title, Count;
	Ref<Slider> Progress;
	Ref<Object> IndexPrivate, IndexParty;

private:
	void Show(GameData::PartyProcessType type, std::string_view whose, bool isOfParty);
};

/// How dangerous the party's dungeons are.
class DangerGradeElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();
	/// 0 until the server has sent it.
	static int Grade();

	Ref<TavroText> Title;
};

/// What the party, or one of its members, has done lately.
class PartyProgressPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void Invalidate(const std::string &characterId);

	Ref<TavroText> Desc;
	Ref<PartyProgressElem> Challenge, AutoHunting;
	Ref<DangerGradeElem> Danger;
};

} // namespace Tavro
