/*
 * Shows one product as a sprite and lets it be claimed through the owner's job queue. Both Set and
 * Reset go through SetPicture, which switches the object on or off and lets FitToSprite adapt the
 * scale and the click box. The production is held apart from the picture, so either can change
 * while the other stays.
 */
#include "entities/production/TableItem.h"

#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "engine/physics/Shape.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/ItemTableController.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<TableItem&> TableItem::OnClick;

void TableItem::Describe(TypeBuilder<TableItem>& type) {
    type.Name("TableItem")
        .Base<Component>()
        .Field("isClickable", &TableItem::isClickable)
        .Field("autoScale", &TableItem::autoScale)
        .Field("sprite", &TableItem::sprite)
        .Operation("OnTap", &TableItem::OnTap);
}

void TableItem::OnEnable() { GameCamera::ClickTransfer.Add<&TableItem::PassLongPress>(this); }
void TableItem::OnDisable() { GameCamera::ClickTransfer.Remove<&TableItem::PassLongPress>(this); }

// A long press on an item moves the building.
void TableItem::PassLongPress(Ref<SceneObject>& target, bool isLongPress) {
    if (isLongPress && Owner && target == &GetObject()) target = &Owner->GetObject();
}

SpriteView& TableItem::View() {
    if (!sprite) sprite = &GetObject().FindOrAdd<SpriteView>();
    return *sprite;
}

void TableItem::SetClickable(bool clickable) {
    isClickable = clickable;
    // With clicks off, Find also picks up a box that was on the object from the start, so that one
    // is removed as well.
    collider = clickable ? Ref(&GetObject().FindOrAdd<BoxShape>()) : Find<BoxShape>();
    if (clickable) {
        collider->SetTrigger(true);
        FitToSprite();
    } else if (collider) {
        collider->DestroyNow();
    }
}

void TableItem::SetAutoScale(bool scales) {
    autoScale = scales;
    FitToSprite();
}

void TableItem::FitToSprite() {
    constexpr float TargetSize = 128, TargetScale = 0.4f;
    const Ref<Sprite> picture = View().GetSprite();
    if (!autoScale || !picture) return;
    // The longer side decides. A 256 x 128 sprite gets 128 / 256 * 0.4 = 0.2.
    const float scale = TargetSize / std::max(picture->Size().x, picture->Size().y) * TargetScale;
    GetObject().SetLocalScale({scale, scale, scale});
    if (!isClickable || !collider) return;
    // Dividing by the scale cancels it out: at 0.2 the box is 2.5 wide locally, which is again 0.5
    // in the parent's space.
    collider->SetSize(Vec3{0.5f, 0.5f, 1} / scale);
    collider->SetCenter({0, 0, -0.5f / scale});
}

void TableItem::Set(EntityProduction& production, const Ref<Sprite>& picture) {
    const Ref<ItemData>& item = production.AsItem();
    SetPicture(picture || !item ? picture : item->Icon());
    drop = &production;
}

void TableItem::SetPicture(const Ref<Sprite>& picture) {
    GetObject().SetActive(static_cast<bool>(picture));
    // Hiding leaves the old sprite in the view, so showing the same one again needs no new fit.
    if (!picture || picture == View().GetSprite()) return;
    View().SetSprite(picture);
    FitToSprite();
}

void TableItem::Reset() {
    drop = nullptr;
    SetPicture(nullptr);
}

bool TableItem::TryClaim() {
    const Ref<EntityDrop> claimed = dynamic_cast<EntityDrop*>(drop.Get());
    const Ref<ComponentJobQueueData> jobs = Owner ? Owner->Data() : nullptr;
    // A job that is still growing is no EntityDrop, so the cast gives null and the claim fails.
    if (!claimed || !jobs || jobs->Entity()->Player() != Player::Current()) return false;

    // The place is freed first, so that the layout during the claim removes this unit and not another.
    drop = nullptr;
    if (jobs->ClaimDrop(*claimed, {.one = Owner->SplitDrop})) return true;
    drop = claimed;
    return false;
}

}  // namespace Tolvar::SDK
