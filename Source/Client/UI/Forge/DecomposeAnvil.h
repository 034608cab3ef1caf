#pragma once

#include "Client/UI/Forge/Anvil.h"

namespace Tavro {

class ItemMaterial;

/// Takes any number of pieces apart, and adds up beforehand what that brings and costs.
class DecomposeAnvil : public Anvil {
public:
	void Describe(Description &d) override;

	void Invalidate(Ref<Animator> animator, Callback<> callback);
	void ClearWorkbench() override;
	/// False for one that lies there already, or of which the data doesn't say what it gives.
	bool SelectTarget(const Record<DBEquip> &target);
	void DeselectTarget(const Record<DBEquip> &target);
	/// Asks first when something epic is among them.
	void DoDecomposeRequest(bool use);

	Ref<Object> MaterialSection;
	/// The item, and mithril.
	Ref<ItemMaterial> Material, Material2;

private:
	/// `times`: 1 adds a piece to the sums, -1 takes it away.
	bool Count(const DBEquip &equip, int times);
	void ShowSums();
	void ReqFuse();

	std::map<std::string, Record<DBEquip>> _selectEquips;
	uint64_t _materialUid = 0;
	int64_t _materialCount = 0, _mythrilCount = 0;
	/// Each currency once, in the order in which they came.
	std::vector<std::pair<const GameData::Currency *, int64_t>> _price;
	Callback<> _completeCallback;
};

} // namespace Tavro
