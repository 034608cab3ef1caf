#pragma once

#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Client/UI/World/MapNode.h"
#include "Utils/TavroTime.h"

namespace Tavro {

/// A dungeon that the server opens for everybody, for a while at a time.
class DailyDungeon : public MapNode {
public:
	void Describe(Description &d) override;

	void Trigger() override { OnClick(); }
	virtual void OnClick() = 0;
	virtual void OnDisabledClick() = 0;

	Ref<TavroText> Title;
	/// Lies below the banner of one that can be entered.
	Ref<Object> BannerInactive;
	Ref<RemainTime> ExpireTime;

protected:
	void ShowState(InstanceDungeonStage state, const std::string &title, uint64_t endTimestamp = 0);
	/// Whether the map still shows yesterday's, which was cleared.
	bool HasSuccessor(const auto &info) const
	{
		return info && _state == InstanceDungeonStage::Clear && TavroTime::UtcNowULong() >= info->EndTimestamp();
	}

	InstanceDungeonStage _state = InstanceDungeonStage::Unveiled;
};

/// The bastion, under the banner of the day's element.
class InstanceBastionDungeon : public DailyDungeon {
public:
	void Describe(Description &d) override;

	using OnEnter = TavroType::FunctionParam<const Record<DBInstanceBastion> &>;
	void Invalidate(const Record<DBInstanceBastion> &info, OnEnter callback);
	void OnClick() override;
	void OnDisabledClick() override;

	Ref<Object> Banner01, Banner02, Banner03, Banner04, Banner05, Banner06, Banner07, Banner08, Banner09;

private:
	void ShowBanner(GameData::BastionType type);

	Record<DBInstanceBastion> _dbInstance;
	OnEnter _callback;
	bool _closedToday = false;
};

/// The labyrinth, and how deep the player is in it.
class InstanceLabyrinthDungeon : public DailyDungeon {
public:
	void Describe(Description &d) override;

	using OnEnter = TavroType::FunctionParam<const Record<DBInstanceLabyrinth> &>;
	void Invalidate(const Record<DBInstanceLabyrinth> &info, OnEnter callback);
	void OnClick() override;
	void OnDisabledClick() override;

	Ref<Object> Banner01;

private:
	Record<DBInstanceLabyrinth> _dbInstance;
	OnEnter _callback;
};

} // namespace Tavro
