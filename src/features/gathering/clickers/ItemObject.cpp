#include "gathering/clickers/ItemObject.h"

#include "core/data/JSONHelper.h"
#include "engine/drawing/SpriteView.h"
#include "engine/pools/Pool.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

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
    ItemObject& lying = object.FindOrAdd<ItemObject>();
    lying.IsSaved = true;
    lying.SetItem(item.Clone());
    items.emplace_back(&lying);
    return lying;
}

void ItemObject::Destroy(ItemObject& object) {
    object.Unlist();
    object.Despawn();
}

void ItemObject::Unlist() {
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
    if (!item || !PlayerItems::Current()->AddItem(*Shared(item), &GetObject())) return;
    Unlist();
    StopAll();
    OnCollected();
}

// Saving --------------------------------------------------------------------------------------------------------------

void ItemObject::InitSave() {
    PlayerData::SerializationSubscribe(
        "iobj", {nullptr, [](Player& player) { return OnSerialize(player); }},
        {nullptr, [](Player& player, const Value& saved) { OnDeserialize(player, saved); }});
}

Value ItemObject::OnSerialize(Player& player) {
    if (items.empty()) {
        // Otherwise the last known list would be written again during a visit.
        PlayerData::Set("iobj", {}, &player);
        return {};
    }
    const auto entries = MakeShared<JsonArray>();
    for (const Ref<ItemObject>& lying : items) {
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

void ItemObject::OnDeserialize(Player& player, const Value& saved) {
    while (!items.empty()) Destroy(*items.back());
    if (saved.List() == nullptr || !player.IsCurrent()) return;
    for (const Value& each : *saved.List()) {
        const Shared<JsonObject> entry(each.Map());
        const SDK::Item item(JSONHelper::GetForced<JsonObject>(entry, "i"));
        const auto place = JSONHelper::GetForced<JsonObject>(entry, "p");
        const auto read = [&](const char* axis) { return JSONHelper::Get<float>(place, axis); };
        if (item.Data()) Create(item, {read("x"), read("y"), read("z")});
    }
}

}  // namespace Tolvar::SDK
