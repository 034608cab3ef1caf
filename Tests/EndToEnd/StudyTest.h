#pragma once

#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// A player who owns many skills.
struct StudyTest : VisitTest {
	void Arrive(const Veteran::Preparation &prepare = {})
	{
		Player.Arrive([&](StandIn::Hero &hero) {
			Study(Player, hero);
			if(prepare)
				prepare(hero);
		});
	}
	/// A skill as the server stores it. The first four are equipped.
	const DBSkill &Skill(int index) { return Player.Hero().State.Skills()[index]; }
	static CombatSetting &Shown() { return *CombatSettingManager::Instance().GetMyCombatSetting(); }
	Vec2 PlaceOf(const std::string &name, int place = 0)
	{
		Player.WaitUntil(name, [&] { return Player.CanTap(name, place); });
		Player.Run(.4f);
		return Player.Find(name, place)->ScreenArea().Center();
	}
	void Touch(Vec2 point, TouchPhase phase, float seconds)
	{
		Input::Get().Put({0, point, phase});
		Player.Run(seconds);
	}
	/// Holds a button, then slides the finger off it.
	void SlideOff(const std::string &name, float seconds)
	{
		const Vec2 point = PlaceOf(name), away = point + Vec2{-400, 0};
		Touch(point, TouchPhase::Began, seconds);
		Touch(away, TouchPhase::Moved, .1f);
		Touch(away, TouchPhase::Ended, .5f);
	}
	uint32_t LevelOnTheBench() { return Player.Find("SelectedSkill")->Get<UI::SkillSlot>()->Level; }
	/// Gives the hero a copy of a skill, and returns its id.
	std::string Give(StandIn::Hero &hero, const std::string &key, uint32_t level = 1)
	{
		Player.Server.Game.Gifts.AddSkill(hero, UidOf("skill_item.warrior." + key));
		DBSkill &skill = *hero.State.MutableSkills()->rbegin();
		skill.SetLevel(level);
		return skill.Dbid();
	}
	static void KeepOnlyThoseInUse(StandIn::Hero &hero)
	{
		hero.State.MutableSkills()->DeleteSubrange(4, hero.State.Skills().size() - 4);
	}
	static const DBSkill *Own(const std::string &id) { return CombatSettingManager::Instance().GetSkill(id).get(); }
};

} // namespace Tavro
