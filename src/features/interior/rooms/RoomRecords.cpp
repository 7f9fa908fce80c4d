/*
 * Registers the fields of the records that make up a room with the type builder, and implements
 * their small look-ups and conversions. The main conversion takes a sprite name apart from its
 * end, piece by piece between underscores, to find the item, the part and the variant it belongs
 * to. Unlocked variants are instead written to JSON and read back, and have no registered fields.
 */
#include "interior/rooms/RoomRecords.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

namespace {

/// Matches "p" or "part" followed by digits.
bool IsPartPiece(std::string_view piece) {
    if (!piece.starts_with('p')) return false;
    // "part" is tested first because it also starts with "p": "part2" leaves "2", while cutting
    // one letter would leave "art2" and fail.
    piece.remove_prefix(piece.starts_with("part") ? 4 : 1);
    // A bare "p" or "part" leaves nothing and is no part piece, and neither is a word such as
    // "pillow".
    return !piece.empty() && piece.find_first_not_of("0123456789") == std::string_view::npos;
}

// Without an underscore, rfind returns npos, which wraps to 0 when 1 is added, so the whole name
// is the last piece.
std::string_view LastPiece(std::string_view name) { return name.substr(name.rfind('_') + 1); }

// Cuts the last piece and the underscore before it off `name`, so "Sofa_v2" becomes "Sofa" and
// "v2" is returned. The result views the same characters as `name` did, so it lives only as long
// as that text.
std::string_view TakeLastPiece(std::string_view& name) {
    const std::string_view piece = LastPiece(name);
    // A name without an underscore is one character shorter than the piece plus its underscore.
    // The limit keeps the cut within the name, which ends up empty.
    name.remove_suffix(std::min(piece.size() + 1, name.size()));
    return piece;
}

}  // namespace

void ItemPart::Describe(TypeBuilder<ItemPart>& type) {
    type.Field("item", &ItemPart::item)
        .Field("slot", &ItemPart::slot)
        .Field("image", &ItemPart::image)
        .Field("position", &ItemPart::position)
        .Field("size", &ItemPart::size);
}

void ItemVariant::Describe(TypeBuilder<ItemVariant>& type) {
    type.Field("name", &ItemVariant::name).Field("parts", &ItemVariant::parts).Field("icon", &ItemVariant::icon);
}

void RoomItem::Describe(TypeBuilder<RoomItem>& type) {
    type.Field("name", &RoomItem::name)
        .Field("variants", &RoomItem::variants)
        .Field("appearEffect", &RoomItem::appearEffect);
}

void RoomSlot::Describe(TypeBuilder<RoomSlot>& type) {
    type.Field("part", &RoomSlot::part).Field("item", &RoomSlot::item);
}

void RoomStageSimple::Describe(TypeBuilder<RoomStageSimple>& type) {
    type.Field("name", &RoomStageSimple::name).Field("level", &RoomStageSimple::level);
}

void RoomItemGroup::ItemUpgrade::Describe(TypeBuilder<ItemUpgrade>& type) {
    type.Field("item", &ItemUpgrade::item)
        .Field("change", &ItemUpgrade::change)
        .Field("forcedVariant", &ItemUpgrade::forcedVariant);
}

void RoomItemGroup::ItemLevel::Describe(TypeBuilder<ItemLevel>& type) {
    type.Field("itemStates", &ItemLevel::itemStates)
        .Field("prerequisites", &ItemLevel::prerequisites)
        .Field("icon", &ItemLevel::icon);
}

void RoomItemGroup::LockedStepVariant::Describe(TypeBuilder<LockedStepVariant>& type) {
    type.Field("variant", &LockedStepVariant::variant)
        .Field("lockType", &LockedStepVariant::lockType)
        .Field("price", &LockedStepVariant::price);
}

void RoomItemGroup::Describe(TypeBuilder<RoomItemGroup>& type) {
    type.Field("name", &RoomItemGroup::name)
        .Field("itemList", &RoomItemGroup::itemList)
        .Field("levels", &RoomItemGroup::levels)
        .Field("lockedVariants", &RoomItemGroup::lockedVariants)
        .Field("bubbleNode", &RoomItemGroup::bubbleNode)
        .Field("cameraNode", &RoomItemGroup::cameraNode)
        .Field("mainBubbleIndex", &RoomItemGroup::mainBubbleIndex);
}

void RoomStage::Describe(TypeBuilder<RoomStage>& type) {
    type.Field("name", &RoomStage::name)
        .Field("level", &RoomStage::level)
        .Field("nameTag", &RoomStage::nameTag)
        .Field("useSounds", &RoomStage::useSounds)
        .Field("soundOnStageCompleteTag", &RoomStage::soundOnStageCompleteTag)
        .Field("useDelayOnStageComplete", &RoomStage::useDelayOnStageComplete)
        .Field("delayOnComplete", &RoomStage::delayOnComplete)
        .Field("skippableStage", &RoomStage::skippableStage)
        .Field("completedStagePrerequisite", &RoomStage::completedStagePrerequisite)
        .Field("price", &RoomStage::price)
        .Field("stepReward", &RoomStage::stepReward);
}

void RoomReward::Describe(TypeBuilder<RoomReward>& type) {
    type.Field("stepCount", &RoomReward::stepCount).Field("items", &RoomReward::items);
}

// The match is exact, including case.
bool RoomItem::GotVariant(std::string_view variant) const { return FindRoomRecord(variants, variant) != nullptr; }

std::string RoomSlot::ParceSlot(std::string_view spriteName) {
    std::string_view rest = spriteName;
    std::string suffix, variant = "error";
    // The part piece has to go first, because only then is the variant the last piece. "Sofa
    // Big_v2_p1" gives the suffix "_p1" and leaves "Sofa Big_v2".
    if (IsPartPiece(LastPiece(rest))) suffix = "_" + CleanName(TakeLastPiece(rest));
    // A small "v" at the start is all that marks a variant. Unlike the item, the variant isn't
    // cleaned and keeps its case.
    if (LastPiece(rest).starts_with('v')) {
        variant = TakeLastPiece(rest);
    } else {
        Log::Error("Wrong name structure! {}", spriteName);
    }
    // The slot is filled even after the error: "Sofa_p1" gives the item "sofa" and the part
    // "sofa_p1", and returns "error".
    item = CleanName(rest);
    part = item + suffix;
    return variant;
}

std::string RoomSlot::CleanName(std::string_view name) {
    std::string clean = Utf8::ToLower(name);
    // Each blank is replaced singly, so two in a row become two underscores.
    std::ranges::replace(clean, ' ', '_');
    return clean;
}

std::string RoomStageSimple::DisplayName() const { return fmt::format("{} to level {}", name, level); }

bool RoomItemGroup::ControlsItemVariants(std::string_view item) const {
    for (const ItemLevel& level : levels) {
        for (const ItemUpgrade& upgrade : level.itemStates) {
            // Only Upgraded leaves the choice to the player; a level that sets the item to
            // ForcedVariant doesn't count. The search uses the levels and ignores `itemList`.
            if (upgrade.change == ItemState::Upgraded && upgrade.item == item) return true;
        }
    }
    return false;
}

// The pointer leads into `lockedVariants`, so it is valid only until that list changes.
const RoomItemGroup::LockedStepVariant* RoomItemGroup::ItemVariantUnlock(std::string_view variant) const {
    const auto found = std::ranges::find(lockedVariants, variant, &LockedStepVariant::variant);
    return found != lockedVariants.end() ? &*found : nullptr;
}

Ref<Sprite> RoomItemGroup::mainIcon() const {
    // Must come before the clamp, whose upper bound would otherwise be 0 and lie below its lower
    // bound of 1.
    if (levels.empty()) return nullptr;
    // `mainBubbleIndex` counts levels from 1. With three levels, the default 0 gives the icon of
    // level 1, and 5 gives that of level 3.
    return levels[std::clamp(mainBubbleIndex, 1, static_cast<int>(levels.size())) - 1].icon;
}

Shared<JsonObject> VariantUnlock::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    saved->Set("item", item);
    // The key is "var", not the member's name, and has to match the one read in Deserialize.
    saved->Set("var", variant);
    return saved;
}

void VariantUnlock::Deserialize(const Shared<JsonObject>& saved) {
    item = JSONHelper::Get<std::string>(saved, "item");
    variant = JSONHelper::Get<std::string>(saved, "var");
}

}  // namespace Tolvar::SDK
