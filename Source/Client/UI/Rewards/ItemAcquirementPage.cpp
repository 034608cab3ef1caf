/*
 * Turns gains into one of four layouts, a single slot, one line, a grid or a ten-item view, and
 * plays the entrance that belongs to it. Invalidate clears everything, builds _data from the list
 * of gains and picks the layout by its size; ShowTier reads _data again whenever the page is
 * enabled. A click on a cell of any layout ends in SelectCell. Hide starts the closing animation
 * and leaves the real hiding to a delayed call.
 */
#include "ItemAcquirementPage.h"

#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Slots/ThingInfo.h"

namespace Tavro {

DESCRIBE(ItemAcquirementPage, TavroView, Title, GuideLabel, OneLineGuideLabel, BodyTransform, GridView, OneLineView, TenItemView,
         OnlyOneSlot, AcquirementAnimator, OneSlotAnimator)

void ItemAcquirementPage::SetText(const Ref<TavroText> &label, const std::string &text)
{
	label.If([&](TavroText &label) { label.SetText(text); });
}

/// Four rows fit on the screen; a longer list shows three, and the edge of the next.
static void FitHeight(GenericItemGridView &grid)
{
	// Rounds up: 9 things in 4 columns take (9 + 3) / 4 = 3 lines.
	const int lines = (grid.Count() + grid.Columns - 1) / grid.Columns;
	const float all = grid.Measure(0).y;
	// One gap is added so that the division gives the distance from line to line. If five lines
	// measure 540 with a gap of 10, each takes 110 and the grid becomes 363 high.
	grid.Owner().Height = lines > 4 ? (all + grid.Gap) / float(lines) * 3.3f : all;
}

void ItemAcquirementPage::SetHeight(int height)
{
	BodyTransform.If([=](Object &body) { body.Height = float(height); });
}

void ItemAcquirementPage::Clear()
{
	// Every layout ends up empty and hidden, so Invalidate only has to show the one it picks. The
	// click handlers are attached here too, which is why this must run before the first filling.
	for(const Ref<TavroText> &label : {Title, GuideLabel, OneLineGuideLabel})
		SetText(label, "");
	_data.clear();
	GridView.If([this](GenericItemGridView &grid) {
		grid.OnCellClicked({this, [this](int, BaseSlot &slot) { SelectCell(slot); }});
		grid.Clear();
		grid.Owner().SetActive(false);
	});
	for(const Ref<GenericItemSlotView> &view : {OneLineView, TenItemView})
		view.If([this](GenericItemSlotView &view) {
			view.OnCellClicked({this, [this](int, BaseSlot &slot) { SelectCell(slot); }});
			view.Clear();
			view.Hide();
		});
	OnlyOneSlot.If([this](GenericItemSlot &slot) {
		slot.SetClickListener({this, [this](BaseSlot &slot) { SelectCell(slot); }});
		slot.Clear();
		slot.Hide();
	});
}

bool ItemAcquirementPage::Invalidate(const Gains &gains)
{
	// This wipes title and guides as well, so a caller's own texts must be set after Invalidate.
	Clear();
	SetText(Title, TextDataManager::GetText(gains.TitleKey));
	// The loop below swaps neighbours only: gold, blue, red becomes gold, red, blue.
	std::vector<CommonItem> things = gains.List();
	// Unlike other lists, this page shows red gems before blue ones.
	for(size_t i = 1; i < things.size(); ++i)
		if(things[i - 1].DataType == SlotDataType::BlueGem && things[i].DataType == SlotDataType::RedGem)
			std::swap(things[i - 1], things[i]);
	for(const CommonItem &thing : things) {
		// Skills, equipment and binding stones are what the player owns now; of all others only the number counts.
		std::string id;
		if(const auto skill = thing.As<DBSkill>())
			id = skill->Dbid();
		else if(const auto equip = thing.As<DBEquip>())
			id = equip->Dbid();
		else if(const auto stone = thing.As<DBBindingStone>())
			id = stone->Dbid();
		_data.push_back(std::make_shared<GenericItemData>(int(_data.size()), thing.DataType, id, thing.Uid, thing.Count));
	}
	const int count = int(_data.size());
	// Without things there is neither animation nor sound, and the layouts stay hidden.
	if(!count)
		return false;

	const int columns = GridView ? GridView->Columns : count;
	// With 5 columns, 1 thing gives state 0, 2 to 5 give 1, 10 gives 3, and 6 to 9 or more than 10
	// give 2. Without a grid, columns equals count, so everything above one thing goes into the
	// line.
	const int state = count == 1 ? 0 : count <= columns ? 1 : count == 10 ? 3 : 2;
	AcquirementAnimator.If([=](Animator &animator) {
		animator.SetInteger("State", state);
		animator.SetTrigger("action");
	});
	if(state == 0)
		ShowSingle(_data[0]);
	else if(state == 2)
		GridView.If([this](GenericItemGridView &grid) {
			grid.Owner().SetActive(true);
			grid.UpdateContents(_data);
			// The height follows from the number of cells, so the contents must be in place first.
			FitHeight(grid);
			grid.ScrollToTop();
		});
	else
		(state == 1 ? OneLineView : TenItemView).If([this](GenericItemSlotView &view) {
			view.Show();
			view.UpdateContents(_data);
		});
	SoundManager::Instance().PlaySound("Snd_UI_Item_Receive");
	return true;
}

void ItemAcquirementPage::ShowSingle(const std::shared_ptr<GenericItemData> &datum)
{
	OnlyOneSlot.If([&](GenericItemSlot &slot) {
		// It chooses its entrance when it is shown.
		slot.SetItem(datum);
		slot.Show();
	});
	// Types that are not in this table, such as currencies and stones, keep the empty guide that
	// Clear has left.
	static constexpr std::pair<SlotDataType, const char *> GUIDES[] = {{SlotDataType::Equip, "lang.equip.desc.reward.get"},
	                                                                   {SlotDataType::Skill, "lang.skill.desc.reward.get"},
	                                                                   {SlotDataType::Relic, "lang.relic.desc.reward.get"},
	                                                                   {SlotDataType::Antique, "lang.antique.desc.reward.get"},
	                                                                   {SlotDataType::Item, "lang.item.desc.reward.get"}};
	for(const auto &[type, key] : GUIDES)
		if(type == datum->DataType)
			SetText(OneLineGuideLabel, TextDataManager::GetText(std::string_view(key)));
	ShowTier();
}

void ItemAcquirementPage::ShowTier()
{
	// What is set before the animator's first frame holds from then on.
	if(_data.size() == 1)
		OneSlotAnimator.If([this](Animator &animator) {
			animator.SetInteger("Tier", int(GradeTier(_data[0]->Grade())));
			animator.SetTrigger("action");
		});
}

void ItemAcquirementPage::HideTooltip()
{
	const Ref<ModalPopup> modal = Owner().Above<ModalPopup>();
	if(!modal)
		return;
	// A slot's tooltip lies on this popup; one below it is somebody else's.
	UIManager &screens = *UIManager::Instance();
	for(const char *kind : {"ItemTooltip", "SkillTooltip", "EquipInfoPopup", "RewardDetailPopup"})
		if(const Ref<Object> tooltip = screens.FindModal(kind, modal->SceneType, modal->Layer);
		   tooltip && tooltip->Get<ModalPopup>()->ModalIndex > modal->ModalIndex)
			screens.ClosePopup(tooltip);
}

void ItemAcquirementPage::SelectCell(BaseSlot &slot)
{
	// The tooltip has to open on the page's layer, because HideTooltip searches the layer of the
	// popup around it.
	slot.Layer = _layer;
	slot.ShowTooltip();
}

void ItemAcquirementPage::Hide()
{
	AcquirementAnimator.If([](Animator &animator) {
		animator.SetBool("Close", true);
		animator.SetTrigger("action");
	});
	// BaseHide goes to the base class; calling Hide again would only restart the animation.
	InvokeAfter(&ItemAcquirementPage::BaseHide, HideTime);
}

} // namespace Tavro
