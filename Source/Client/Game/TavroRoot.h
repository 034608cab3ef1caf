#pragma once

#include "Engine/Objects/MonoSingleton.h"
#include "Utils/ITavroInit.h"

namespace Tavro {

/// Drives the services that need the frame loop but are no part of any scene. The first scene brings it to life; it
/// stays until the program ends, also through a restart of the client.
class TavroRoot : public MonoSingleton<TavroRoot> {
public:
	void Describe(Description &d) override;
	void Init() override;
	void OnStart() override;
	void OnFrame(float) override;
	void OnDestroy() override;

private:
	std::vector<ITavroInit *> _initList;
};

} // namespace Tavro
