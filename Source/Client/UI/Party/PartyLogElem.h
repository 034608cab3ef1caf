#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"
#include "GameLogic/GameDataBridge.h"

namespace Tavro {

struct PartyLogMessage;

/// One line of a party's history, with its age.
class PartyLogElem : public Component, public IGameDataBridge {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// False when there is nothing to show: the message is too old, or has no text.
	bool Invalidate(PartyLogMessage message);
	static std::string GetTimestampString(uint64_t timestamp);
	std::string GetString(std::string_view key) const override;

	Ref<TavroText> LogMessage, TimeText;

protected:
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const override;
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const override;

private:
	uint64_t _timeStamp = 0;
	float _elapse = 0;
};

} // namespace Tavro
