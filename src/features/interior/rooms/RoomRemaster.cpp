/*
 * Turns saved progress in replaced rooms into items for the player. While a profile is converted,
 * the section of each listed room is priced and then removed from the save; when loading has
 * finished, the sum is granted and shown in a dialog. The two steps share only the sum in the
 * compensator, so conversion has to come before payout. Both clear that sum, which keeps one load
 * from paying for another.
 */
#include "interior/rooms/RoomRemaster.h"

#include <algorithm>
#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "gui/windows/GUIController.h"
#include "interior/rooms/InteriorController.h"

namespace Tolvar::SDK {

namespace {

// The result points into room.stages, so it is valid only while that vector stays unchanged. Names
// must match exactly, and the first of several equal entries wins.
const RoomProgressCompensator::StageInfo* FindLegacyStage(const RoomProgressCompensator::RoomInfo& room,
                                                          std::string_view item, std::string_view variant) {
    for (const auto& stage : room.stages) {
        if (stage.name == item && stage.variant == variant) return &stage;
    }
    return nullptr;
}

}  // namespace

void RoomProgressCompensator::StageInfo::Describe(TypeBuilder<StageInfo>& type) {
    type.Field("name", &StageInfo::name)
        .Field("variant", &StageInfo::variant)
        .Field("isLocked", &StageInfo::isLocked)
        .Field("price", &StageInfo::price);
}

void RoomProgressCompensator::RoomInfo::Describe(TypeBuilder<RoomInfo>& type) {
    type.Field("name", &RoomInfo::name)
        .Field("steps", &RoomInfo::steps)
        .Field("reward", &RoomInfo::reward)
        .Field("stages", &RoomInfo::stages);
}

void RoomProgressCompensator::Describe(TypeBuilder<RoomProgressCompensator>& type) {
    type.Base<Component>()
        .Field("legacyRooms", &RoomProgressCompensator::legacyRooms)
        .Field("videoPrice", &RoomProgressCompensator::videoPrice);
}

bool RoomProgressCompensator::TryAdd(std::string_view roomName, const Shared<JsonObject>& saved) {
    const RoomInfo* room = FindRoomRecord(legacyRooms, roomName);
    if (room == nullptr) return false;
    // The reward counts only if the saved step equals the room's step count: with 12 steps, a
    // saved 12 adds it and a saved 11 doesn't.
    if (JSONHelper::Get<int>(saved, "lastRewardingStep") == room->steps) AddPrice(room->reward);
    // A listed room without data still counts as replaced, so its section is removed too.
    if (!saved) return true;
    if (const JsonObject* state = saved->Get("state").Map()) {
        for (const auto& [item, look] : *state) AddLook(*room, item.View(), !look.Text().empty());
    }
    if (const JsonArray* unlocks = saved->Get("unlock").List()) {
        for (const Value& entry : *unlocks) {
            if (entry.Map() == nullptr) continue;
            VariantUnlock unlock;
            unlock.Deserialize(Shared<JsonObject>(entry.Map()));
            const StageInfo* stage = FindLegacyStage(*room, unlock.item, unlock.variant);
            // Only locked variants are paid here. The price of an unlocked one comes in through
            // AddLook and could otherwise be counted twice.
            if (stage != nullptr && stage->isLocked) AddPrice(stage->price);
        }
    }
    return true;
}

// Any look counts as the item's regular choice, which is its first stage that isn't locked.
void RoomProgressCompensator::AddLook(const RoomInfo& room, std::string_view item, bool hasLook) {
    if (const StageInfo* base = FindLegacyStage(room, item, "")) AddPrice(base->price);
    // If the regular choice is the base step itself, its price is already in the sum, and the test
    // for an empty variant below keeps it from being added again. With a locked base of 2 and an
    // unlocked variant of 3, an item with a look adds 2 + 3 = 5, and one without a look adds 2.
    const auto regular = std::ranges::find_if(
        room.stages, [&](const StageInfo& stage) { return stage.name == item && !stage.isLocked; });
    if (hasLook && regular != room.stages.end() && !regular->variant.empty()) AddPrice(regular->price);
}

void RoomProgressCompensator::AddPrice(const ItemList& price) {
    AddItemsToListWithoutDuplicates(price.empty() ? videoPrice : price, compensation);
}

ItemList RoomProgressCompensator::GetCompensation() const {
    // Rounding the finished sum rather than each price keeps the excess small: 0.5 + 0.5 stays 1,
    // where rounding first would give 2.
    return Item::Process(compensation, [](Item& item) { item.SetCount(std::ceil(item.Count())); });
}

void VCRoomRemaster::Describe(TypeBuilder<VCRoomRemaster>& type) {
    type.Base<Component>()
        .Field("TargetVersion", &VCRoomRemaster::targetVersion)
        .Field("titleTag", &VCRoomRemaster::titleTag)
        .Field("textTag", &VCRoomRemaster::textTag)
        .Field("itemsTag", &VCRoomRemaster::itemsTag)
        .Field("buttonTag", &VCRoomRemaster::buttonTag)
        .Field("compensator", &VCRoomRemaster::compensator);
}

void VCRoomRemaster::OnEnable() {
    if (!compensator) compensator = GetObject().Find<RoomProgressCompensator>();
    // Player::OnVersionChanged is raised only on the first load of a run, but every load of an old profile is
    // converted.
    subscriptions.Add<&VCRoomRemaster::PayBack>(Player::OnLoadFinished, this);
    subscriptions.Add<&VCRoomRemaster::SerializationConverter>(Player::SerializationConverter, this);
}

void VCRoomRemaster::SerializationConverter(const Player::SavedSections& saved) {
    if (&saved.component != InteriorController::Current().Get() || !IsTargetVersion()) return;
    const Shared<JsonObject> section = saved.global ? saved.global : saved.scene;
    if (!section) return;
    try {
        CompensateProgress(*section);
    } catch (const std::exception& error) {
        Log::Error("[VCRoomRemaster] {}", error.what());
    }
}

void VCRoomRemaster::CompensateProgress(JsonObject& section) {
    compensator->Clear();
    std::vector<ShortText> replaced;
    for (const auto& [name, value] : section) {
        if (compensator->TryAdd(name.View(), Shared<JsonObject>(value.Map()))) replaced.push_back(name);
    }
    // Removal waits until the loop is over, since erasing from the section while walking it could
    // upset the iteration.
    for (const ShortText& name : replaced) section.Remove(name);
}

void VCRoomRemaster::PayBack(Player& player) {
    if (!player.IsCurrent()) return;
    // Loading can finish again later in the run, so the sum is taken and cleared before anything
    // is granted.
    const ItemList items = compensator->GetCompensation();
    compensator->Clear();
    if (items.empty()) return;

    // The items are granted before the dialog opens. Only their effects are held back, until the
    // button's action runs.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(items, nullptr, ProcessMethod::NoCheck, DisplayType::Drop);
    const Shared<PlayerItems::EffectStack> effects = PlayerItems::EffectDelayEnd();

    const auto list = MakeShared<GUIController::ItemList>();
    list->Items = items;
    list->Title = Language::Get(itemsTag);
    const auto button = MakeShared<GUIController::ButtonBlue>();
    button->Text = Language::Get(buttonTag);
    button->Action =
        Action<>(PlayerItems::Current().Get(), [effects] { PlayerItems::EffectDelayExecute(effects, -1); });
    button->CallOnClose = true;
    GUIController::ShowDialog(Language::Get(titleTag),
                              {GUIController::AddTextLabel(Language::Get(textTag)), list, button});
}

}  // namespace Tolvar::SDK
