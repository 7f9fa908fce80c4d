#include "items/inventory/ItemConditions.h"

#include <fmt/format.h>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/text/Utf8.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void ConditionItemCount::Describe(TypeBuilder<ConditionItemCount>& type) { type.Base<ConditionProgressable>(); }

std::vector<std::string> ConditionItemCount::GetLocalizationParams() const {
    return {Utf8::ToLower(Language::Get(item.data->Name())), fmt::format("{}", item.count)};
}

void ConditionItemCount::OnInit() {
    OnDeInit();
    SetTargetValue(static_cast<float>(item.count));
    SetCurrentValue(static_cast<float>(counted));
    if (counted >= item.count) return SetTrue(true);
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&ConditionItemCount::CheckItems>(this);
}

void ConditionItemCount::OnDeInit() {
    if (PlayerItems::Current()) PlayerItems::Current()->ItemsUpdatedEvent.Remove<&ConditionItemCount::CheckItems>(this);
}

void ConditionItemCount::CheckItems(int id, double change) {
    if (id != item.ID() || Contribution(change) <= 0) return;
    counted += Contribution(change);
    SetCurrentValue(static_cast<float>(counted));
    if (counted >= item.count) SetTrue(true);
}

void ConditionCollectItem::Describe(TypeBuilder<ConditionCollectItem>& type) {
    type.Name("TolvarSDK.Items.ConditionCollectItem")
        .Base<ConditionItemCount>()
        .Field("collectingItem", &ConditionCollectItem::item);
}

Shared<JsonObject> ConditionCollectItem::Serialize() const {
    return MakeShared<JsonObject>(JsonObject{{"cc", counted}});
}
void ConditionCollectItem::Deserialize(const Shared<JsonObject>& saved) { counted = JSONHelper::Get(saved, "cc", 0.0); }

void ConditionSpendItem::Describe(TypeBuilder<ConditionSpendItem>& type) {
    type.Name("TolvarSDK.Items.ConditionSpendItem")
        .Base<ConditionItemCount>()
        .Field("spendingItem", &ConditionSpendItem::item);
}

Shared<JsonObject> ConditionSpendItem::Serialize() const {
    return MakeShared<JsonObject>(JsonObject{{"lostCount", counted}});
}

void ConditionSpendItem::Deserialize(const Shared<JsonObject>& saved) {
    counted = JSONHelper::Get<int>(saved, "lostCount");
}

}  // namespace Tolvar::SDK
