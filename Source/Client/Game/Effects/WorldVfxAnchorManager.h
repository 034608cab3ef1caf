#pragma once

#include "Client/Game/Effects/VfxActor.h"
#include "Utils/Singleton.h"

#include <map>

namespace Tavro {

/// The registry of the battlefield's effect anchors.
class WorldVfxAnchorManager : public Singleton<WorldVfxAnchorManager>, public IVfxActor {
public:
	/// The first anchor of a name wins.
	void Add(const std::string &key, WorldVfxAnchor &anchor);
	void Remove(const std::string &key) { _worldVfxAnchors.erase(key); }

	Ref<Object> GetRootTransform() override { return {}; }
	Ref<Object> GetAnchorTransform(VfxAnchorType, const std::string &anchorName) override;
	Vec3 GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName) override;
	float GetScale() override { return 1; }

private:
	std::map<std::string, Ref<WorldVfxAnchor>> _worldVfxAnchors;
};

} // namespace Tavro
