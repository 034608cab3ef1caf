/*
 * Describes where effects attach and finds those places. An anchor text is read into an owner, a
 * place and optional offsets, while anchors in the world register under their custom name when
 * created and leave when destroyed. Lookups then go through the manager by that name.
 */
#include "VfxActor.h"

#include "Client/Game/Effects/WorldVfxAnchorManager.h"
#include "Utils/TavroLog.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(VfxActor, Component)
DESCRIBE(VfxAnchor, Component, Type, CustomName, Anchor)
DESCRIBE(WorldVfxAnchor, VfxAnchor)

bool VfxAnchorInfo::IsNull() const
{
	// The dot product is the squared length, so offsets shorter than about 0.00001 count as none.
	// A rotation alone does not make the value non-null.
	return TargetType == VfxTargetType::None && AnchorType == VfxAnchorType::None && AnchorName.empty() &&
	       AnchorOffset.Dot(AnchorOffset) < 1e-10f;
}

void ReadValue(VfxAnchorInfo &value, const std::string &text)
{
	const std::vector<std::string> words = SplitWords(text);
	// The owner, then the place, then three numbers of offset, then three of rotation. "Target Hit
	// 0 1 0" sets an offset of 1 in y and leaves the rotation as it was.
	if(words.size() != 1 && words.size() != 2 && words.size() != 5 && words.size() != 8)
		Unreadable(text, "an owner and a place, such as \"Target Hit\"");
	ReadValue(value.TargetType, words[0]);
	if(words.size() < 2)
		return;
	// A word that is no known anchor type is taken as the name of a custom anchor.
	if(const auto type = NamesOf<VfxAnchorType>().Parse(words[1], true))
		value.AnchorType = VfxAnchorType(*type);
	else
		value.AnchorName = words[1];
	Vec3 &offset = value.AnchorOffset, &rotation = value.AnchorRotation;
	float *const numbers[] = {&offset.x, &offset.y, &offset.z, &rotation.x, &rotation.y, &rotation.z};
	for(size_t i = 2; i < words.size(); ++i)
		ReadValue(*numbers[i - 2], words[i]);
}

std::string VfxAnchor::GetDefaultAnchorName(VfxAnchorType type)
{
	std::string name = "_vfx_anchor_" + NamesOf<VfxAnchorType>().NameOf(int(type));
	std::ranges::transform(name, name.begin(), [](char c) { return ToLower(c); });
	return name;
}

void WorldVfxAnchor::OnCreate()
{
	WorldVfxAnchorManager::Instance().Add(CustomName, *this);
}

void WorldVfxAnchor::OnDestroy()
{
	WorldVfxAnchorManager::Instance().Remove(CustomName);
}

void WorldVfxAnchorManager::Add(const std::string &key, WorldVfxAnchor &anchor)
{
	if(key.empty())
		return;
	// The first anchor keeps the key; a second with the same name is only logged.
	Ref<WorldVfxAnchor> &known = _worldVfxAnchors[key];
	if(known)
		return TavroLog::LogError("key is duplicated. / {0} / {1} / {2}", key, known->Owner().Name, anchor.Owner().Name);
	known = anchor;
}

Ref<Object> WorldVfxAnchorManager::GetAnchorTransform(VfxAnchorType, const std::string &anchorName)
{
	// `find` adds no entry for an unknown name, as the index operator would. The type plays no
	// part here.
	const auto found = _worldVfxAnchors.find(anchorName);
	return found != _worldVfxAnchors.end() && found->second ? found->second->AnchorTransform() : nullptr;
}

Vec3 WorldVfxAnchorManager::GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName)
{
	const Ref<Object> anchor = GetAnchorTransform(vfxAnchorType, anchorName);
	// A missing anchor yields the origin, so a caller that must tell the two apart needs
	// GetAnchorTransform.
	return anchor ? anchor->Position() : Vec3();
}

} // namespace Tavro
