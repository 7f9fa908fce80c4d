/*
 * Changes the look of the targets, or which targets there are, and completes each stage within its
 * own `Begin`, so the next stage doesn't wait for a bubble or an effect to end. The bubble stages
 * share the bubble nodes: one fills or clears a group there under a fixed key, the other puts the
 * nodes or their groups into the interface targets, where later stages find them. A missing target
 * doesn't hold a stage up; it completes all the same.
 */
#include "tutorial/stages/PresentationStages.h"

#include "engine/canvas/Label.h"
#include "engine/device/Device.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "presentation/effects/EffectsImplementation.h"
#include "progression/stages/StageTargets.h"
#include "tutorial/stages/TargetObjects.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void TutorialActionShowBubble::Describe(TypeBuilder<TutorialActionShowBubble>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/Bubble")
        .Field("FirstTargetOnly", &TutorialActionShowBubble::FirstTargetOnly)
        .Field("Time", &TutorialActionShowBubble::Time)
        .Field("Icon", &TutorialActionShowBubble::Icon)
        .Field("CustomBubble", &TutorialActionShowBubble::CustomBubble);
}

void TutorialActionShowBubble::Begin() {
    for (const Ref<SceneObject>& object : TargetObjects(*this)) {
        ApplyBubble(*object);
        // Stops after the first object even if that one has no bubble node; the next target isn't
        // tried instead.
        if (FirstTargetOnly) break;
    }
    Complete();
}

void TutorialActionShowBubble::ApplyBubble(SceneObject& object) const {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(object);
    if (!node) return;
    if (!CustomBubble && !Icon) {
        node->GroupRemove(GroupKey);
        return node->UpdateHidden();
    }
    node->SetHidden(false);
    BubbleGroup& group = node->GroupAdd(GroupKey);
    // `Icon` alone makes an icon bubble. With both fields set, the prefab is added and takes the
    // icon if it is a BubbleIcon; a prefab of another type is shown without it.
    if (!CustomBubble) {
        ExBubbleIcon::Icon(group, Icon);
    } else if (auto* added = dynamic_cast<BubbleIcon*>(group.AddPrefab(CustomBubble).Get()); added != nullptr && Icon) {
        added->Set(Icon);
    }
    // A negative time counts as 0, so the bubble stays.
    if (Time > 0) group.RemoveGroup(Time);
}

void TutorialActionSelectBubbleNode::Describe(TypeBuilder<TutorialActionSelectBubbleNode>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/SelectBubbleNode")
        .Field("AutoClearTargets", &TutorialActionSelectBubbleNode::AutoClearTargets)
        .Field("TargetBubble", &TutorialActionSelectBubbleNode::TargetBubble);
}

void TutorialActionSelectBubbleNode::Begin() {
    // The interface targets are emptied before the loop fills them, but the entity targets after
    // it, because the loop reads them. If no entity has a node, both lists end up empty.
    if (AutoClearTargets) UITargets().clear();
    for (const Ref<EntityBase>& entity : GetTargets()) {
        const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*entity);
        if (!node) continue;
        const Ref<BubbleGroup> group = TargetBubble.empty() ? nullptr : node->GroupFind(TargetBubble);
        UITargets().emplace_back(group ? &group->GetObject() : &node->GetObject());
    }
    if (AutoClearTargets) Targets().clear();
    TargetLists().UpdateRestrictions();
    Complete();
}

void TutorialActionPlayEffect::Describe(TypeBuilder<TutorialActionPlayEffect>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/PlayEffect")
        .Field("EffectName", &TutorialActionPlayEffect::EffectName)
        .Field("atTarget", &TutorialActionPlayEffect::atTarget)
        .Field("position", &TutorialActionPlayEffect::position)
        .Field("ChangeScale", &TutorialActionPlayEffect::ChangeScale)
        .Field("Scale", &TutorialActionPlayEffect::Scale);
}

std::string TutorialActionPlayEffect::Autoname() const {
    return "PlayEffect: " + EffectName + (atTarget ? " at target" : " at position");
}

// An entity goes before an interface target; with neither, no effect is played.
void TutorialActionPlayEffect::Begin() {
    if (!atTarget) {
        PlayEffect(position);
    } else if (const Ref<EntityBase> entity = GetTarget()) {
        const auto place = entity->GetData<ComponentMapObjectData>();
        // Raises the effect by half the height on the map: a `MapSize().y` of 2 adds 1 times `Up`.
        // For an entity without map data, the effect plays at the view's own position.
        PlayEffect(entity->ViewObjectWorldPosition() + Up * (place ? place->MapSize().y / 2 : 0));
    } else if (const auto objects = LiveUITargets(*this); !objects.empty()) {
        PlayEffect(objects.front()->Position());
    }
    Complete();
}

void TutorialActionPlayEffect::PlayEffect(Vec3 point) const {
    const Ref<SceneObject> effect = EffectsImplementation::SpawnEffect(point, EffectName);
    if (effect && ChangeScale) effect->SetLocalScale(Scale);
}

void TutorialActionSwapMaterials::Describe(TypeBuilder<TutorialActionSwapMaterials>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/Swap Material")
        .Field("Material", &TutorialActionSwapMaterials::Material);
}

void TutorialActionSwapMaterials::Begin() {
    for (const Ref<SceneObject>& object : TargetObjects(*this)) {
        // The former materials aren't kept, so putting them back takes another stage that has
        // them.
        for (const Ref<SpriteView>& sprite : object->FindAllBelow<SpriteView>(Search::All))
            sprite->SetMaterial(Material);
    }
    Complete();
}

void TutorialActionModifyText::Describe(TypeBuilder<TutorialActionModifyText>& type) {
    type.Base<TutorialAction>().Constant("Name", "UI/ModifyText").Field("Text", &TutorialActionModifyText::Text);
}

// With the tag "hint" assigned this gives ": hint", and without an assigned text an empty string.
std::string TutorialActionModifyText::Autoname() const { return Text.IsAssigned() ? ": " + Text.Tag() : ""; }

void TutorialActionModifyText::Begin() {
    for (const Ref<SceneObject>& object : LiveUITargets(*this)) {
        if (const Ref<Label> label = object->Find<Label>()) {
            label->SetText(Text.Text());
            break;
        }
    }
    Complete();
}

void TutorialActionVibrate::Describe(TypeBuilder<TutorialActionVibrate>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/Vibration");
}

void TutorialActionVibrate::Begin() {
    Device::Current().Vibrate();
    Complete();
}

}  // namespace Tolvar::SDK
