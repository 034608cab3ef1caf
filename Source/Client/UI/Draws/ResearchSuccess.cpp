/*
 * Presents the skill books of a draw face down and lets the player turn them over singly or
 * together. Both Invalidate overloads go through Lay, which binds skills to slots and keeps the
 * slots in use in _books. Each slot holds its own IsReversed flag, and the view derives its
 * buttons from those flags. Whichever way books are opened, OnOpened follows and brings the
 * buttons up to date.
 */
#include "ResearchSuccess.h"

#include "Client/Managers/SoundManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Engine/Animation/Animator.h"
#include "Engine/UI/CanvasGroup.h"

namespace Tavro {

DESCRIBE(SkillBookGachaSlot, SkillBookSlot, SkillBookFront, SkillBookBack, SkillBookSide1, SkillBookSide2, SlotOpenAnimator,
         BackCoverAnimator, NewTagEffect, OnClickCoverButton)
DESCRIBE(ResearchSuccess, TavroView, ResearchedSkills, ResearchedSingleSkill, ResearchSuccessText, AllOpenButton, OkButton,
         OnClickAllOpenButton, OnClickOkButton, OnClickBackKey)

void SkillBookGachaSlot::Clear()
{
	SkillBookSlot::Clear();
	BackCoverAnimator.If([](Animator &animator) {
		animator.SetInteger("GradeTier", 0);
		animator.SetTrigger("action");
	});
}

void SkillBookGachaSlot::SetSkillGrade(GameData::EquipGradeType grade)
{
	GradeType = grade;
	// Tier 0 borrows the cover of tier 1, so the sprite names start at "skillBookCover_T1".
	const std::string cover = "skillBookCover_T" + std::to_string(std::max(GradeTier(grade), 1u));
	Tavro::SetSprite(SkillBookFront, cover);
	Tavro::SetSprite(SkillBookBack, cover + "_back");
	Tavro::SetSprite(SkillBookSide1, cover + "_side");
	Tavro::SetSprite(SkillBookSide2, cover + "_side2");
}

void SkillBookGachaSlot::SetNewTag(bool enable)
{
	SkillBookSlot::SetNewTag(enable);
	SetActive(NewTagEffect, enable);
}

void SkillBookGachaSlot::Turn(bool isReversed)
{
	// The flag is stored first because the lambda below reads the member, and OnEnable later
	// replays it to restore the same side.
	IsReversed = isReversed;
	SetCovered(isReversed);
	for(const Ref<Animator> &animator : {SlotOpenAnimator, BackCoverAnimator})
		animator.If([this](Animator &animator) {
			animator.SetBool("IsOpened", !IsReversed);
			animator.SetInteger("GradeTier", int(GradeTier(GradeType)));
			// The trigger comes last, so that the animators already hold the new side and grade
			// when they react to it.
			animator.SetTrigger("action");
		});
}

void SkillBookGachaSlot::OnClickCoverButton()
{
	// An open book ignores clicks, so its callback does not run twice for one opening.
	if(!IsReversed)
		return;
	// The book must be turned before the callback, because the view's CheckAllOpened reads
	// IsReversed to choose its buttons.
	ShowFront();
	OnClickCoverCallback(*this);
}

void ResearchSuccess::Invalidate(const Record<DBSkill> &skill, const std::string &message)
{
	Lay({skill}, {ResearchedSingleSkill});
	SetText(ResearchSuccessText, message);
}

void ResearchSuccess::Invalidate(const RecordList<DBSkill> &skills)
{
	Lay(skills, ResearchedSkills);
	SetText(ResearchSuccessText, "");
	SoundManager::Instance().PlaySound("Snd_UI_SkillBook_Drop");
}

void ResearchSuccess::Lay(const RecordList<DBSkill> &skills, const std::vector<Ref<SkillBookGachaSlot>> &places)
{
	_books = places;
	// Keeps only the slots that have a skill: 10 places and 3 skills leave 3 books. The other
	// slots stay hidden and do not count in IsAllOpened.
	_books.resize(std::min(_books.size(), skills.size()));
	SetActive(ResearchedSingleSkill, false);
	for(const Ref<SkillBookGachaSlot> &book : ResearchedSkills)
		SetActive(book, false);
	Show();
	for(size_t i = 0; i < _books.size(); ++i) {
		SkillBookGachaSlot &book = *_books[i];
		// Set before Show, since OnEnable turns the book to whatever side this flag names; a slot
		// left open by the last draw would otherwise appear face up.
		book.IsReversed = true;
		book.Show();
		book.SetDbSkill(skills[i], false);
		book.EnableDefaultTooltip = true;
		book.OnClickCoverCallback = {this, [this](SkillBookGachaSlot &opened) { OnOpened({opened}); }};
		// Turns the book again after SetDbSkill, because Turn passes the current GradeType on to
		// the animators.
		book.ShowBack();
	}
	CheckAllOpened();
}

bool ResearchSuccess::IsAllOpened() const
{
	// An empty draw counts as opened, so that the OK button appears and the view can be left.
	return std::ranges::none_of(_books, [](const auto &book) { return book->IsReversed; });
}

void ResearchSuccess::CheckAllOpened()
{
	const bool isAllOpened = IsAllOpened();
	SetActive(OkButton, isAllOpened);
	// It stands where "Open all" was.
	OkButton.If(CanvasGroup::AwaitSight);
	// A single book is opened by its own cover, so the button for all of them needs at least two
	// books and one still closed.
	SetActive(AllOpenButton, !isAllOpened && _books.size() > 1);
}

void ResearchSuccess::OnOpened(const std::vector<Ref<SkillBookGachaSlot>> &books)
{
	SoundManager::Instance().PlaySound("Snd_UI_SkillBook_Open");
	if(std::ranges::any_of(books, [](const auto &book) { return TavroSkillHelper::IsSuccessionAvailable(book->Dbid); }))
		Toast("lang.toast.skill.succession.info");
	CheckAllOpened();
}

void ResearchSuccess::OnClickAllOpenButton()
{
	auto closed = _books;
	// Books that are already open are left out, so their animation does not run again. ShowFront
	// does not call the click callback, so the sound and the toast come once for the whole group.
	std::erase_if(closed, [](const auto &book) { return !book->IsReversed; });
	for(const Ref<SkillBookGachaSlot> &book : closed)
		book->ShowFront();
	OnOpened(closed);
}

void ResearchSuccess::OnClickBackKey()
{
	// The first press opens the remaining books, and a later one closes the view. The OK button
	// must have been seen by then, so that quick presses do not skip the result; without a button
	// there is nothing to wait for.
	if(!IsAllOpened())
		OnClickAllOpenButton();
	else if(!OkButton || OkButton->Require<CanvasGroup>().IsSeen())
		OnClickOkButton();
}

} // namespace Tavro
