#pragma once

#include "Client/Game/Effects/VfxActor.h"
#include "Utils/Singleton.h"

#include <map>

namespace Tavro {

/// The battlefield as an owner of places for effects.
class WorldVfxAnchorManager : public Singleton<WorldVfxAnchorManager>, public IVfxActor {
public:
	/// A name that is taken stays with whoever has it.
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
