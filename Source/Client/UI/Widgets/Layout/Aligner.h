#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// Copies a sample into a grid of so many columns and rows, at fixed steps.
class Aligner : public TavroView {
public:
	void Describe(Description &d) override;

	void Init(int maxCol, int maxRow);
	virtual void Init();
	/// Any number of calls in one frame refresh it once, in the next.
	void Invalidate() override;
	virtual void InvalidateNow() { IsDirty = false; }
	virtual void ScaleAll(float scale);
	virtual void AlignAll();

	int MaxCount() const { return MaxCol * MaxRow; }
	Ref<Object> GetAlignee(int index) const { return index >= 0 && index < int(_alignees.size()) ? _alignees[index] : nullptr; }
	template <class T> Ref<T> GetAlignee(int index) const
	{
		Ref<Object> item = GetAlignee(index);
		return item ? item->Get<T>() : nullptr;
	}
	/// Of all items made, also those of an earlier `Init`; items without such a component are left out.
	template <class T> std::vector<Ref<T>> GetAlignees() const
	{
		std::vector<Ref<T>> all;
		for(int i = 0; i < int(_alignees.size()); ++i)
			if(Ref<T> one = GetAlignee<T>(i))
				all.push_back(one);
		return all;
	}

	float MarginX = 30, MarginY = 30;
	int MaxCol = 10, MaxRow = 1;
	/// The parent of the items. By default the aligner itself.
	Ref<Object> Anchor;
	Ref<Object> SampleGo;
	bool IsDirty = false;

protected:
	virtual Ref<Object> GetInstantiatedAlignee();
	virtual void InitAlignee(int, Object &item) { item.SetActive(true); }
	virtual void OnInitComplete();
	virtual void Align(int index, int row, int col, float posY, float posX);

private:
	std::vector<Ref<Object>> _alignees;
	int _totalCount = 0;
};

} // namespace Tavro
