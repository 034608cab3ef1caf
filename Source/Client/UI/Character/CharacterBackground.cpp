#include "CharacterBackground.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Assets/Assets.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Characters.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(CharacterBackgroundAsset, Component, WarriorOffset, RogueOffset, MageOffset, DruidOffset, WarriorScale, RogueScale,
         MageScale, DruidScale)
DESCRIBE(CharacterBackground, Component, WarriorOffset, RogueOffset, MageOffset, DruidOffset, AnchorWarrior, AnchorRogue,
         AnchorMage, AnchorDruid, WarriorAdvancement, RogueAdvancement, MageAdvancement, DruidAdvancement,
         AdvancementTimelineAssetGo, VolumeNormal, VolumeBlur, LayerName)

void CharacterBackground::ApplyOffsets()
{
	const auto offsets = ResourceManager::Instance()->Instantiate<CharacterBackgroundAsset>("Settings/character_offset_setting");
	if(!offsets)
		return;
	const auto place = [](const Ref<Object> &node, Vec3 offset, float scale) {
		node.If([=](Object &present) {
			present.SetLocalPosition(offset);
			present.SetLocalScale({scale, scale, scale});
		});
	};
	place(WarriorOffset, offsets->WarriorOffset, offsets->WarriorScale);
	place(RogueOffset, offsets->RogueOffset, offsets->RogueScale);
	place(MageOffset, offsets->MageOffset, offsets->MageScale);
	place(DruidOffset, offsets->DruidOffset, offsets->DruidScale);
	offsets->Owner().DestroyNow();
}

int CharacterBackground::UpdateCharacterModel()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	return character ? UpdateCharacterModel(character->Uid(), character->Grade()) : -1;
}

int CharacterBackground::UpdateCharacterModel(uint64_t uid, int grade, OnModel callback)
{
	_callback = std::move(callback);
	const auto *character = GameDataManager::GetData<GameData::CharacterInfoSpec>(uid);
	if(!character)
		return -1;
	if(const std::string key = TavroString::Format("{0}.{1}", character->GradePrefix(), grade);
	   !GameDataManager::GetData<GameData::CharacterGradeInfoSpec>(key)) {
		TavroLog::LogError("Cannot get CharacterGradeInfoSpec {0}", key);
		return -1;
	}
	const auto *model = GetCharacterModel(uid, grade);
	if(!model)
		return -1;
	SetModel(character->ClassType(), model->ModelName());
	return grade;
}

void CharacterBackground::SetModel(GameData::ClassType classType, const std::string &assetName)
{
	ClearAllChildren();
	const std::array anchors = {Ref<Object>(), AnchorWarrior, AnchorRogue, AnchorMage, AnchorDruid};
	const Ref<Object> anchor = classType >= 0 && size_t(classType) < anchors.size() ? anchors[size_t(classType)] : nullptr;
	if(!anchor)
		return;
	const int request = ++_request;
	const auto onModel = [this, request, classType](Ref<Object> model) {
		if(!model)
			return;
		if(request != _request) {
			Assets::Get().ReleaseInstance(*model);
			return;
		}
		_model = model;
		model->Require<LobbyCharacterController>().ClassType = classType;
		if(const int layer = Object::FindLayer(LayerName); layer >= 0)
			for(const Ref<Object> &part : model->AllBelow<Object>(true))
				part->Layer = layer;
		_callback(*model);
	};
	Assets::Get().Instantiate("lobby." + assetName, anchor.Get(), {this, onModel});
}

void CharacterBackground::ClearAllChildren()
{
	++_request;
	_model = nullptr;
	for(const Ref<Object> &anchor : {AnchorWarrior, AnchorRogue, AnchorMage, AnchorDruid})
		anchor.If([](Object &present) { present.DestroyChildrenNow(); });
}

void CharacterBackground::SetBlur(bool set)
{
	SetActive(VolumeNormal, !set);
	SetActive(VolumeBlur, set);
}

Ref<Animator> CharacterBackground::ModelAnimator() const
{
	return _model ? _model->Get<Animator>() : nullptr;
}

void CharacterBackground::PlayAction(int actionType)
{
	ModelAnimator().If([=](Animator &animator) {
		animator.SetInteger("ActionType", actionType);
		animator.SetTrigger("action");
	});
}

void CharacterBackground::PlayVictory()
{
	// Called on every fixed step: a running salute must not start again.
	if(const Ref<Animator> animator = ModelAnimator(); animator && animator->State() != "Salute")
		PlayAction(102);
}

void CharacterBackground::PlayPvpTouch()
{
	PlayAction(81);
}

Ref<TimelinePlayer> CharacterBackground::GetAdvancementDirector(GameData::ClassType classType) const
{
	switch(classType) {
	case GameData::CT_Warrior:
		return WarriorAdvancement;
	case GameData::CT_Rogue:
		return RogueAdvancement;
	case GameData::CT_Mage:
		return MageAdvancement;
	case GameData::CT_Druid:
		return DruidAdvancement;
	default:
		return {};
	}
}

Ref<TimelinePlayer> CharacterBackground::PlayAdvancement(GameData::ClassType classType)
{
	const Ref<TimelinePlayer> director = GetAdvancementDirector(classType);
	SetActive(director, true);
	SetActive(AdvancementTimelineAssetGo, true);
	return director;
}

void CharacterBackground::StopAdvancement(GameData::ClassType classType)
{
	SetActive(GetAdvancementDirector(classType), false);
	SetActive(AdvancementTimelineAssetGo, false);
}

} // namespace Tavro
