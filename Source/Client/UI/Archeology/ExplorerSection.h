#pragma once

#include "Client/UI/Archeology/ExploreElem.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

/// The tab of the lab that starts explorations and collects their rewards. Every answer of the server rebuilds the rows.
class ExplorerSection : public Component {
public:
	void Describe(Description &d) override;

	/// Requests the list from the server.
	void Invalidate();
	void OnResponse();
	void OnExploreButton(const std::string &exploreId, ExploreEvent type);
	void OnReceiveAll();
	void OnExploreAll();
	void OnReceiveAllDisabled();
	void OnExploreAllDisabled();
	static bool IsTutorialFirstAction();

	Ref<TavroText> LevelText, ExploreText, ExploreExp;
	Ref<Slider> ExpSlider;
	Ref<ExploreElem> Prefab;
	Ref<Object> Context, NoExploreMessage;
	Ref<TavroButton> ReceiveAll, ExploreAll;

private:
	/// The polling interval in milliseconds, while the server still reports an expired exploration as running.
	static constexpr uint64_t PatienceTime = 5000;

	void ShowLevel(const DBArcheology &lab);
	RecordList<DBExploration> Those(bool (ExploreElem::*can)() const) const;
	template <class Request> void Ask(Request request);
	void Start(const std::vector<std::string> &ids, bool firstAction);
	void Receive(const std::vector<std::string> &ids, const std::string &title);
	void DoExploreAll();

	Rows<ExploreElem> _list;
	Errand _errand;
	uint64_t _askedAt = 0;
};

} // namespace Tavro
