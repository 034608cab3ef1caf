#pragma once

#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Models/UnitModelRenderer.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Shows the stage's boss before the challenge.
class AdventureChallengePopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDestroy() override;

	using TavroPopup::Invalidate;
	/// Closes when there is no such stage.
	void Invalidate(uint64_t stageUid);
	/// For developers: any model in any area, without a stage.
	void InvalidateTest(const std::string &monsterModelKey, GameData::AreaType areaType);
	void OnChallengeButton();

	Ref<BossInfoUI> BossInfo;
	Ref<MonsterModelRenderer> ModelRenderer;

private:
	void FollowParty();

	/// 0 without a stage.
	uint64_t _stageUid = 0;
};

} // namespace Tavro
