#include "TooltipSmall.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(TooltipSmall, Component, Message, Duration, Hide, Toggle, OnClose)
DESCRIBE(TextTooltip, TooltipSmall)
DESCRIBE(TooltipGem, TooltipSmall, RedGem, BlueGem, OnTouch)

void TooltipSmall::OnCreate()
{
	if(!_isShown)
		Owner().SetActive(false);
}

void TooltipSmall::OnFixedStep()
{
	if(_isShown && AutoHide() && (_elapse += GameTime::RealFixedStep()) >= Duration)
		Hide();
}

void TooltipSmall::Invalidate(const std::string &message)
{
	Message.If([&](TavroText &label) { label.SetText(message); });
}

void TooltipSmall::Show(TavroType::FunctionNoParam onHide)
{
	_onHide = std::move(onHide);
	_elapse = 0;
	_isShown = true;
	Owner().SetActive(true);
}

void TooltipSmall::Hide()
{
	_isShown = false;
	Owner().SetActive(false);
	_onHide();
}

void TextTooltip::Clear()
{
	TooltipSmall::Invalidate(TextDataManager::GetText("lang.common.desc.none"));
}

void TextTooltip::Invalidate(const std::string &text)
{
	TooltipSmall::Invalidate(text);
	Show();
}

void TextTooltip::SetRelatedPosition(Ref<Object> related, AnchorPresets anchor, PivotPresets pivot, float posX, float posY,
                                     bool asChild)
{
	RectTransformExtensions::SetRelatedPosition(Owner(), related, anchor, pivot, posX, posY, asChild);
}

void TooltipGem::Show(TavroType::FunctionNoParam onHide)
{
	const auto write = [](const Ref<TavroText> &label, int64_t gems) {
		label.If([=](TavroText &text) { text.SetText(TavroString::ConvertBigNumber(std::max<int64_t>(gems, 0))); });
	};
	write(RedGem, UserManager::Instance()->CurrentRedGem());
	write(BlueGem, UserManager::Instance()->CurrentBlueGem());
	TooltipSmall::Show(std::move(onHide));
}

} // namespace Tavro
