/*
 * Manages items lying on the map, from creation through pickup to saving. The static list items
 * holds the objects that still wait to be picked up, and both saving and loading work from it.
 * Create adds an object to the list, while Unlist removes it and clears its item, which also marks
 * it as collected. Loading destroys what is listed and then builds the saved entries anew through
 * Create.
 */
#include "gathering/clickers/ItemObject.h"

#include "core/data/JSONHelper.h"
#include "engine/drawing/SpriteView.h"
#include "engine/pools/Pool.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

void ItemObject::Describe(TypeBuilder<ItemObject>& type) {
    type.Name("ItemObject").Base<ClickerObjectBase>().Field("Sprite", &ItemObject::sprite);
}

void ItemObject::SetUp() {
    ClickerObjectBase::SetUp();
    if (!sprite) sprite = &SetUpIcon();
}

ItemObject& ItemObject::Create(const SDK::Item& item, Vec3 position) {
    const Ref<Pool> pool = Pool::Find(PoolName);
    const Ref<SceneObject> pooled = pool ? pool->Take("ItemObject") : nullptr;
    SceneObject& object = pooled ? *pooled : SceneObject::Create(item.Name());
    object.SetPosition(position);
    // A pooled object may already carry the component from an earlier use, so it is looked up
    // before one is added.
    ItemObject& lying = object.FindOrAdd<ItemObject>();
    // Set again because a reused component keeps the value of its last use.
    lying.IsSaved = true;
    // The clone keeps the object on the map independent of later changes to the caller's item.
    lying.SetItem(item.Clone());
    items.emplace_back(&lying);
    return lying;
}

void ItemObject::Destroy(ItemObject& object) {
    object.Unlist();
    object.Despawn();
}

void ItemObject::Unlist() {
    // Also sweeps out references to objects that are already gone. Calling it twice is harmless,
    // which matters as both a pickup and OnDestroy come here.
    std::erase_if(items, [this](const Ref<ItemObject>& each) { return !each || each == this; });
    item = nullptr;
}

void ItemObject::SetItem(Shared<SDK::Item> newItem) {
    item = std::move(newItem);
    SetPicture(item ? item->Icon() : nullptr);
}

void ItemObject::SetPicture(const Ref<Sprite>& picture) {
    if (sprite) sprite->SetSprite(picture);
}

void ItemObject::OnTap() {
    // Unlist has cleared the item of a collected object, so further taps during its closing
    // animation give nothing.
    if (!item) return;
    PlayerItems& inventory = *PlayerItems::Current();
    // The temporary Shared keeps the item alive for the whole call, even if something in it clears
    // the member. On a refusal the object stays listed and can be tapped again after the storage
    // is upgraded.
    if (!inventory.AddItem(*Shared(item), &GetObject())) return inventory.StorageRequestUpgrade(item->ID());
    // Done before OnCollected, so a save made from then on no longer contains an item that the
    // inventory already has.
    Unlist();
    StopAll();
    OnCollected();
}

// Saving --------------------------------------------------------------------------------------------------------------

void ItemObject::InitSave() {
    PlayerData::SerializationSubscribe(
        SaveKey, {nullptr, [](Player&) { return OnSerialize(); }},
        {nullptr, [](Player& player, const Value& saved) { OnDeserialize(player, saved); }}, PlayerData::Pass::Scene);
}

Value ItemObject::OnSerialize() {
    if (items.empty()) return {};
    const auto entries = MakeShared<JsonArray>();
    for (const Ref<ItemObject>& lying : items) {
        // Skipped objects leave no trace, so the result can be an empty list although items isn't
        // empty.
        if (!lying->item || !lying->IsSaved) continue;
        const auto place = MakeShared<JsonObject>(), entry = MakeShared<JsonObject>();
        place->Set("x", lying->GetObject().Position().x);
        place->Set("z", lying->GetObject().Position().z);
        entry->Set("i", lying->item->Serialize());
        entry->Set("p", place);
        entries->push_back(entry);
    }
    return entries;
}

// The loop below ends because Destroy unlists the object it is given, which shortens the list each
// time. It runs before the check of the player, so the map is emptied in either case.
void ItemObject::OnDeserialize(Player& player, const Value& saved) {
    while (!items.empty()) Destroy(*items.back());
    if (!player.IsCurrent()) return;
    if (!saved.IsNone() && saved.List() == nullptr) JSONHelper::ReportDamage("The items on the map are no list");
    // A missing or damaged section yields a null list, which Restore accepts and treats as no
    // items.
    Restore(saved.List());
    // Older versions had one list for all scenes. Most of its items were put down in the town.
    if (!PlayerSceneManager::IsMainScene()) return;
    Restore(PlayerData::Get<Shared<JsonArray>>(OldSaveKey, false, &player).Get());
    // Cleared once its items are on the map, or the next load of the main scene would put them
    // down again beside the ones from the scene's own section.
    PlayerData::ClearData(OldSaveKey, &player);
}

void ItemObject::Restore(const JsonArray* entries) {
    if (entries == nullptr) return;
    for (const Value& each : *entries) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(each);
        const SDK::Item item(JSONHelper::GetRecord(entry, "i"));
        const auto place = JSONHelper::GetRecord(entry, "p");
        const auto read = [&](const char* axis) { return JSONHelper::Get<float>(place, axis); };
        // An entry whose item has no data, such as one that the game no longer knows, is dropped
        // without stopping the rest.
        if (item.Data()) Create(item, {read("x"), read("y"), read("z")});
    }
}

}  // namespace Tolvar::SDK
