#pragma once

#include "Client/UI/Forge/Anvil.h"

namespace Tavro {

class EquipCellData;
class EquipSlot;

/// The synthesis workbench: two pieces of one type and grade become one of the next grade.
class SynthesisAnvil : public Anvil {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	/// The callback receives the resulting piece.
	void Invalidate(Ref<Animator> animator, Callback<const Record<DBEquip> &> callback);
	void ClearWorkbench() override;
	/// Selects the piece to upgrade. Null clears the workbench.
	void SelectTarget1(const Record<DBEquip> &equip);
	/// Selects the piece to consume. Null removes it.
	void SelectTarget2(const Record<DBEquip> &equip);
	// The same for the two pieces of the tutorial, which the player does not own.
	void SelectTutorialTarget1(const EquipCellData &equip);
	void SelectTutorialTarget2(const EquipCellData &equip);
	/// True during the guided first synthesis, which is free.
	static bool IsTutorialFirstAction();
	/// 0 when there is none.
	static uint64_t GetNextGradeEquip(const GameData::EquipSpec *spec);

	void OnOk(bool use);
	/// Shows the resulting piece on the workbench, until it is confirmed or another target is selected.
	void ShowResult(const Record<DBEquip> &equip);
	void OnResultOk() { ClearWorkbench(); }

	Ref<EquipSlot> TargetItem1, TargetItem2, ResultItem, NewEquip;
	Ref<Object> PlusIcon, Unknown, ResultOk;

private:
	struct Piece {
		std::string Id;
		uint64_t Uid = 0;
		uint32_t Grade = 0, Level = 0;
		/// Null for a piece of the tutorial.
		Record<DBEquip> Equip;

		void ShowIn(const Ref<EquipSlot> &slot) const;
	};

	void SetTarget(Piece target);
	void SetMaterial(Piece material);
	void Predict();
	/// Puts the button back after a synthesis that did not take place.
	void Unblock();
	/// Takes the ids as of the press: the selection or the tutorial may end during the animation.
	Routine PopupOk(std::string targetId, std::string materialId, bool isTutorial);
	void DoSynth(const std::string &targetId, const std::string &materialId, bool isTutorial);

	Piece _target, _material;
	Record<DBEquip> _result;
	Callback<const Record<DBEquip> &> _completeCallback;
	RoutineHandle _joining;
};

} // namespace Tavro
