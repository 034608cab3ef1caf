/*
 * Times how long models take to load, running the second test from the last callback of the first
 * so that the two never share the timer at once.
 */
#include "AsyncLoadTest.h"

#include "Client/Managers/AddressableManager.h"
#include "Engine/Time/GameTime.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"

namespace Tavro {

DESCRIBE(AsyncLoadTest, Component)

void AsyncLoadTest::Load(int test, const char *key, int count, float height)
{
	_start = GameTime::RealNow;
	_complete = 0;
	const auto onSetModel = [=, this](const std::string &, const std::string &, Ref<Object> model) {
		if(model)
			model->SetLocalPosition({float(_complete / RowLength), height, float(_complete % RowLength)});
		// Failed loads count as well, so the time is logged even when a model is missing.
		if(++_complete < count)
			return;
		WritePlatformLog(LogChannel::Warning, TavroString::Format("*** test {0} : {1}", test, GameTime::RealNow - _start));
		if(test == 1)
			Test2();
	};
	for(int i = 0; i < count; ++i)
		AddressableManager::Instance().Instantiate(key, Owner(), true, {this, onSetModel}, true);
}

} // namespace Tavro
