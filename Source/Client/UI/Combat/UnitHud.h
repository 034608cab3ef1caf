#pragma once

#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/UI/Combat/SctUiMessage.h"
#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

/// The origin of one unit's floating combat texts.
class UnitHud : public Component {
public:
	void Describe(Description &d) override;

	void Init() { Dispose(); }
	/// Ends all of them at once.
	virtual void Dispose();
	void AddSct(const SctMessageInfo &messageInfo);
	void AddSct(const SctMessageInfo &messageInfo, Ref<Object> object);
	void RemoveSct(SctUiMessage &message);
	size_t MessageCount() const { return _movingMessage.size(); }

	/// Where every new text starts.
	Vec3 _offset;

private:
	/// Ends it before its time.
	static void End(const Ref<SctUiMessage> &message);

	/// The oldest first.
	std::vector<Ref<SctUiMessage>> _movingMessage;
};

/// One that stays over the unit's model, wherever the unit's bar is.
class UnitHudFollow : public UnitHud, public IUnitReferenceComponent {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void OnDestroy() override { Clear(); }

	const ObjectId &UnitId() const override { return _unitId; }
	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	void Clear();
	bool IsValid() const;
	Ref<Object> TargetTransform();
	void Follow(Ref<Object> targetTransform);
	void SetOffset(Vec3 offset) { FollowOffset = offset; }

	bool FollowingModel = true;
	Vec3 FollowOffset;

private:
	ObjectId _unitId;
	Ref<Object> _targetTransform;
	Ref<StageCamera> _mainCamera;
};

/// The place over a unit's model where its bar belongs; until the model is there, the place where it will stand. `known`
/// remembers the former.
Ref<Object> FindBarAnchor(const ObjectId &unitId, Ref<Object> &known);
/// Places a UI object over a 3D point as the camera sees it, plus an offset.
void PlaceOver(Object &part, const StageCamera &camera, Vec3 point, Vec3 offset);

} // namespace Tavro
