#pragma once

#include "Client/UI/Forge/Anvil.h"

namespace Tavro {

class ItemMaterial;

/// The decomposition workbench: sums up what the selected pieces return and cost, and decomposes them.
class DecomposeAnvil : public Anvil {
public:
	void Describe(Description &d) override;

	void Invalidate(Ref<Animator> animator, Callback<> callback);
	void ClearWorkbench() override;
	/// False for a piece that is already selected, or that has no decomposition data.
	bool SelectTarget(const Record<DBEquip> &target);
	void DeselectTarget(const Record<DBEquip> &target);
	/// Asks for a confirmation when a piece is epic or better.
	void DoDecomposeRequest(bool use);

	Ref<Object> MaterialSection;
	/// The returned item, and mithril.
	Ref<ItemMaterial> Material, Material2;

private:
	/// `times`: 1 adds a piece to the sums, -1 takes it away.
	bool Count(const DBEquip &equip, int times);
	void ShowSums();
	void ReqFuse();

	std::map<std::string, Record<DBEquip>> _selectEquips;
	uint64_t _materialUid = 0;
	int64_t _materialCount = 0, _mythrilCount = 0;
	/// One entry per currency, in the order of its first occurrence.
	std::vector<std::pair<const GameData::Currency *, int64_t>> _price;
	Callback<> _completeCallback;
};

} // namespace Tavro
