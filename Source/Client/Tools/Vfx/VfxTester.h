#pragma once

#include "Client/Tools/Vfx/VfxTestPerformer.h"

namespace Tavro {

class TavroImage;

/// A caster, some targets, and a button for each timeline that the scene lists. It needs neither data nor a server.
class VfxTester : public Component, public VfxRepetition {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Init(); }

	static Ref<Object> GetModelGo(Ref<UnitModelView> view);
	Ref<Object> GetTimelineAsset(int index) const;
	void OnClickSkillButton(int index);
	void OnClickResetButton();
	void OnCompletePerform(VfxTestPerformer &performer);
	void RepeatPerform();

	Ref<UnitModelView> Caster;
	std::vector<Ref<UnitModelView>> Targets;
	std::vector<Ref<Object>> TimelineAssets;
	std::vector<Ref<TavroImage>> SkillImages;

private:
	void Init();

	std::shared_ptr<VfxTestPerformer> _performer = std::make_shared<VfxTestPerformer>();
	int _previousClicked = -1;
};

} // namespace Tavro
