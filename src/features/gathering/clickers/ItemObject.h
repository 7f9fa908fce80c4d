#pragma once

#include "gathering/clickers/ClickerObject.h"

namespace Tolvar::SDK {

class Player;

/// An item that lies on the map until the player taps it. The profile keeps it.
class ItemObject final : public ClickerObjectBase, public IClickable {
public:
    static void Describe(TypeBuilder<ItemObject>& type);
    /// Start-up hook. Registers the save section, which each scene has for itself.
    static void InitSave();
    static void Reset() { items.clear(); }

    /// Puts a copy of `item` on the map. Uses the template "ItemObject" of the pool "clickers" if there is one.
    static ItemObject& Create(const SDK::Item& item, Vec3 position);
    /// Removes the object at once, without giving its item.
    static void Destroy(ItemObject& object);
    /// Returns the objects that haven't been picked up.
    static const std::vector<Ref<ItemObject>>& Items() { return items; }

    bool IsSaved = true;

    /// Returns null once the item has been picked up.
    const Shared<SDK::Item>& Item() const { return item; }
    void SetItem(Shared<SDK::Item> newItem);
    /// Replaces the item's icon until the next load.
    void SetPicture(const Ref<Sprite>& picture);

    /// Picks the item up, unless the storage is full.
    void OnTap() override;
    void OnEnable() override { Init(); }
    void OnDestroy() override { Unlist(); }

private:
    static constexpr const char *SaveKey = "iobjs", *OldSaveKey = "iobj";

    static Value OnSerialize();
    static void OnDeserialize(Player& player, const Value& saved);
    static void Restore(const JsonArray* entries);
    void SetUp() override;
    void Unlist();

    static inline std::vector<Ref<ItemObject>> items;

    Ref<SpriteView> sprite;
    Shared<SDK::Item> item;
};

}  // namespace Tolvar::SDK
