/*
 * Collects buffs from successive calls and shows each once, in order of arrival, until the icons
 * run out.
 */
#include "RiftBuffView.h"

#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(RiftBuffView, TavroView, RiftBuffs, OnClickContinuous)

void RiftBuffView::Invalidate()
{
	_currentBuffList.clear();
	for(const auto &icon : RiftBuffs)
		SetActive(icon, false);
}

void RiftBuffView::SetBuffList(const std::vector<uint64_t> &buffs)
{
	for(const uint64_t uid : buffs) {
		const size_t place = _currentBuffList.size();
		// With two icons, the buffs 5, 5, 6, 7 show 5 and 6.
		if(place == RiftBuffs.size() || std::ranges::find(_currentBuffList, uid) != _currentBuffList.end())
			continue;
		// The view appears only once there is a buff to show.
		Show();
		_currentBuffList.push_back(uid);
		SetActive(RiftBuffs[place], true);
		RiftBuffs[place].If([=](UnitContinuous &icon) { icon.ShowRiftBuff(uid); });
	}
}

void RiftBuffView::OnClickContinuous(int index)
{
	// A negative index becomes a huge number through the cast and is turned away as well.
	if(size_t(index) < _currentBuffList.size() && _currentBuffList[size_t(index)])
		PopUp<SkillTooltip>(_currentBuffList[size_t(index)], 0u);
}

} // namespace Tavro
