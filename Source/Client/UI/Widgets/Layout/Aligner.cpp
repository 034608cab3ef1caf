/*
 * Clones a sample object into a grid, row by row, and places the copies at fixed steps. Init makes
 * the copies, aligns them and then hides the sample; a later call that asks for no more cells than
 * before only hides the sample again. Aligning and scaling look each copy up by its index and pass
 * over those that are missing.
 */
#include "Aligner.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(Aligner, TavroView, MarginX, MarginY, MaxCol, MaxRow, Anchor, SampleGo)

void Aligner::Init(int maxCol, int maxRow)
{
	MaxCol = maxCol;
	MaxRow = maxRow;
	Init();
}

void Aligner::Init()
{
	if(_totalCount >= MaxCount())
		return OnInitComplete();
	_totalCount = MaxCount();
	for(int i = 0; i < MaxCount(); ++i)
		if(Ref<Object> item = GetInstantiatedAlignee()) {
			item->Scale = {1, 1};
			item->Turn = 0;
			_alignees.push_back(item);
			InitAlignee(i, *item);
		}
	AlignAll();
	OnInitComplete();
}

Ref<Object> Aligner::GetInstantiatedAlignee()
{
	return SampleGo ? Ref<Object>(SampleGo->Clone(Anchor ? Anchor.Get() : &Owner())) : nullptr;
}

void Aligner::OnInitComplete()
{
	SetActive(SampleGo, false);
}

void Aligner::Invalidate()
{
	// Only the first call schedules a refresh. An override of InvalidateNow has to clear IsDirty,
	// or later calls schedule nothing.
	if(!std::exchange(IsDirty, true))
		InvokeAfter(&Aligner::InvalidateNow, 0);
}

void Aligner::AlignAll()
{
	// Indices run along the rows: with 10 columns and steps of 30, item 12 is in row 1, column 2,
	// at x 60 and y 30.
	float posY = 0;
	for(int row = 0; row < MaxRow; ++row, posY += MarginY) {
		float posX = 0;
		for(int col = 0; col < MaxCol; ++col, posX += MarginX)
			Align(row * MaxCol + col, row, col, posY, posX);
	}
}

void Aligner::Align(int index, int, int, float posY, float posX)
{
	GetAlignee(index).If([&](Object &item) { item.SetLocalPosition({posX, posY}); });
}

void Aligner::ScaleAll(float scale)
{
	for(int i = 0; i < MaxCount(); ++i)
		GetAlignee(i).If([&](Object &item) { item.SetLocalScale({scale, scale, scale}); });
}

} // namespace Tavro
