#pragma once

#include "engine/scene/SceneObject.h"
#include "entities/production/EntityProduction.h"

namespace Engine {
class BoxShape;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class ItemTableController;

/// A part of an entity's view that shows a product, and through which a panel can claim it.
class ITableItem {
public:
    virtual ~ITableItem() = default;

    /// Returns the drop or the growing job that is shown, or null.
    virtual Ref<EntityProduction> Drop() const = 0;
    virtual bool TryClaim() = 0;
    bool AllowMulticollect() const { return true; }
};

/// One place on an item table.
class TableItem final : public Component, public ITableItem {
public:
    static void Describe(TypeBuilder<TableItem>& type);

    static StaticEvent<TableItem&> OnClick;

    Ref<ItemTableController> Owner;

    bool IsClickable() const { return isClickable; }
    /// Adds or removes the place's collider.
    void SetClickable(bool clickable);
    /// Whether the place scales itself so that sprites of any size look equally large.
    bool AutoScale() const { return autoScale; }
    void SetAutoScale(bool scales);

    /// Shows the item icon of `production`, or `picture` if one is given.
    void Set(EntityProduction& production, const Ref<Sprite>& picture = {});
    /// Changes the picture and keeps the production. A null picture hides the place.
    void SetPicture(const Ref<Sprite>& picture);
    /// Forgets the production and hides the place.
    void Reset();

    Ref<EntityProduction> Drop() const override { return drop; }
    bool TryClaim() override;
    void OnTap() { OnClick.Raise(*this); }

    void OnCreate() override { SetClickable(isClickable); }
    void OnEnable() override;
    void OnDisable() override;

private:
    SpriteView& View();
    void FitToSprite();
    void PassLongPress(Ref<SceneObject>& target, bool isLongPress);

    bool isClickable = false, autoScale = true;
    Ref<SpriteView> sprite;  // Defaults to the one on this object.

    Ref<EntityProduction> drop;
    Ref<BoxShape> collider;
};

}  // namespace Tolvar::SDK
