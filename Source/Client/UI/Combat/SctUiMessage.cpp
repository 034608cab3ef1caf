#include "SctUiMessage.h"

#include "Client/UI/Combat/CharacterHpView.h"
#include "Client/UI/Screens/Fill.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

DESCRIBE(SctUiInfo, Component, MessageTypes, OfHeroes)
DESCRIBE(SctUiMessage, Component, SctUiInfos, DefaultMessage, LifeTime)

bool SctUiInfo::Has(SctMessageType type) const
{
	return std::ranges::find(MessageTypes, NamesOf<SctMessageType>().NameOf(int(type))) != MessageTypes.end() &&
	       (!OfHeroes || Owner().Above<CharacterHpView>());
}

void SctUiMessage::Clear()
{
	CancelInvoke();
	for(const Ref<SctUiInfo> &info : SctUiInfos)
		SetActive(info, false);
	SetActive(DefaultMessage, false);
}

Ref<ISctText> SctUiMessage::GetSctUi(SctMessageType type)
{
	Ref<Object> look = DefaultMessage;
	const auto own = std::ranges::find_if(SctUiInfos, [=](const auto &info) { return info && info->Has(type); });
	if(own != SctUiInfos.end())
		look = (*own)->Owner();
	if(!look)
		return nullptr;
	look->SetActive(true);
	return look->Get<ISctText>();
}

void SctUiMessage::SetMessage(const SctMessageInfo &info, Callback<SctUiMessage &> onComplete)
{
	Clear();
	_type = info.SctMessageType;
	GetSctUi(info.SctMessageType).If([&](ISctText &text) { text.SetMessage(info); });
	_onCompleteCallback = std::move(onComplete);
	InvokeAfter(&SctUiMessage::Complete, SctMessageTick * std::max(0.f, std::ceil(LifeTime / SctMessageTick) - 1));
}

void SctUiMessage::Complete()
{
	std::exchange(_onCompleteCallback, {})(*this);
}

} // namespace Tavro
