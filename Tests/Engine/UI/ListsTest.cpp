/*
 * Fills recycling lists with numbers and reads back which cells exist, then drags rows of a
 * reorderable list. NumberCell keeps the entry it was last given, so InView can tell the visible
 * range from the live cells. Its static switches let a cell disturb its own list while it is being
 * filled, and tests must turn them off again because they outlast the list.
 */
#include "Hand.h"

#include "Engine/UI/CellList.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/ReorderableList.h"

namespace Tavro {

class NumberCell : public Cell<int> {
public:
	void Describe(Description &d) override;
	void Initialize() override { ++Made; }
	void UpdateContent(const int &entry) override
	{
		Number = entry;
		if(Ruins)
			List->Refresh();
		if(Shrinks)
			List->Show(1);
	}

	int Number = -1;
	static inline int Made = 0;
	static inline bool Ruins = false, Shrinks = false;
};
class NumberList : public CellList<int> {
public:
	void Describe(Description &d) override;
};
DESCRIBE(NumberCell, Component)
DESCRIBE(NumberList, RecyclingList)

class Lists : public InterfaceTest {
protected:
	Lists() { NumberCell::Made = 0; }

	static std::vector<int> Numbers(int count)
	{
		std::vector<int> numbers(count);
		// Entry i holds i * 10, which keeps an index from being mistaken for its content.
		for(int i = 0; i < count; ++i)
			numbers[i] = i * 10;
		return numbers;
	}
	/// The entries of the topmost and the lowest visible cell.
	static std::pair<int, int> InView()
	{
		// Without a visible cell these values stay as they are, so a second of -1 means an empty
		// view.
		std::pair<int, int> ends{INT_MAX, -1};
		for(const auto &cell : World::FindAll<NumberCell>())
			ends = {std::min(ends.first, cell->Number), std::max(ends.second, cell->Number)};
		return ends;
	}
};

TEST_F(Lists, OnlyWhatIsInViewHasObjects)
{
	Show(
	    R"(<NumberList name="List" at="center" width="600" height="950" gap="10" columns="3"><Image is="NumberCell" height="90"/></NumberList>)");
	Ref<NumberList> list = Named("List")->Get<NumberList>();
	list->UpdateContents(Numbers(3000));
	// A row takes 90 + 10, so a height of 950 shows ten rows of three: entries 0 to 29.
	EXPECT_EQ(InView(), std::pair(0, 290)) << "filled when the call returns";

	list->JumpTo(1500, 0);
	Frames(1);
	EXPECT_EQ(InView(), std::pair(15000, 15290));
	EXPECT_EQ(list->RowOf(1500)->Get<NumberCell>()->Number, 15000);
	EXPECT_FALSE(list->RowOf(0));

	// New entries keep the scroll position; with fewer of them the list scrolls back to its end.
	list->UpdateContents(Numbers(2999));
	Frames(1);
	EXPECT_EQ(InView().first, 15000);
	list->UpdateContents(Numbers(31));
	Frames(2);
	// 31 entries make eleven rows, 1090 high, so the end lies at a scroll of 140. Row 0 ends at 90
	// and is out of view; row 1 starts with entry 3.
	EXPECT_EQ(InView(), std::pair(30, 300));
	// One past the last index gives a default value instead of failing.
	EXPECT_EQ(list->GetData(31), 0);

	list->ScrollTo(0, .4f);
	Frames(30);
	EXPECT_EQ(InView().first, 0);
	// Twelve rows of three at most, after thousands of entries: cells are reused, not made anew.
	EXPECT_LE(NumberCell::Made, 36);
	list->RecycleAll();
	EXPECT_EQ(InView().second, -1);
}

TEST_F(Lists, ARowMayFillItsOwnListAnew)
{
	Show(R"(<NumberList name="List" at="center" width="600" height="900"><Image is="NumberCell" height="90"/></NumberList>)");
	NumberCell::Ruins = true;
	// Each cell calls Refresh from within its own filling, which must neither recurse without end
	// nor fail.
	Named("List")->Get<NumberList>()->UpdateContents(Numbers(50));
	Frames(3);
	NumberCell::Ruins = false;
	EXPECT_EQ(InView(), std::pair(0, 90));
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Lists, NoRowIsFilledPastTheEndOfAListThatARowHasShortened)
{
	Show(R"(<NumberList name="List" at="center" width="600" height="900"><Image is="NumberCell" height="90"/></NumberList>)");
	NumberCell::Shrinks = true;
	Named("List")->Get<NumberList>()->UpdateContents(Numbers(5));
	// Can be reset without a frame in between, since UpdateContents fills the cells before it
	// returns.
	NumberCell::Shrinks = false;
	EXPECT_EQ(InView(), std::pair(0, 0));
}

TEST_F(Lists, RowsAreDraggedIntoAnotherOrder)
{
	Show(R"(<Column name="List" is="ReorderableList" at="center" width="600">
		<Image name="Template" height="100" active="false"/>
		<Image name="A" height="100"/> <Image name="B" height="100"/> <Image name="C" height="100"/>
	</Column>)");
	Ref<ReorderableList> list = Named("List")->Get<ReorderableList>();
	std::string dropped;
	list->Dropped.Add({list.Get(), [&](int from, int to) { dropped += std::to_string(from) + std::to_string(to) + " "; }});
	auto order = [] {
		std::string names;
		for(const auto &row : Named("List")->Children())
			names += row->Name;
		return names;
	};
	// Two rows of 100 and a little more, so A passes both B and C and goes from place 1 to place
	// 3.
	Drag(Middle("A"), {0, -210});
	Release(Middle("A"));
	EXPECT_EQ(order() + " " + dropped, "TemplateBCA 13 ") << "places count the hidden template";
	Frames(20);
	// The dropped row glides into its place, and no offset may remain once it has arrived.
	EXPECT_EQ(Named("A")->Offset, Vec2());

	list->IsDraggable = false;
	Drag(Middle("A"), {0, 200});
	Release(Middle("A"));
	EXPECT_EQ(order() + " " + dropped, "TemplateBCA 13 ");
}

} // namespace Tavro
