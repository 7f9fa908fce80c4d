#include "items/inventory/ItemNodes.h"

#include <cmath>

#include "core/data/NumberShortener.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Utf8.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

namespace {

bool GiveOrTake(const ItemData& item, double count, const Ref<SceneObject>& agent, DisplayType display) {
    PlayerItems& inventory = *PlayerItems::Current();
    return count >= 0 ? inventory.AddItem(item.ID(), count, agent.Get(), ProcessMethod::Reject, display)
                      : inventory.RemoveItem(item.ID(), -count, agent.Get(), display);
}

std::string ChangeTitle(const std::string& item, double count) {
    const std::string title = (count >= 0 ? "Add " : "Remove ") + item;
    return std::abs(count) > 1 ? title + " x " + ToStringShortened(std::abs(count)) : title;
}

std::string FixedItemName(const GraphParameter<Ref<ItemData>>& item) { return item.Get() ? item.Get()->Name() : "-1"; }

}  // namespace

void AddItemNode::Describe(TypeBuilder<AddItemNode>& type) {
    type.Base<GraphNode>()
        .Field("ItemID", &AddItemNode::item)
        .Field("Count", &AddItemNode::count)
        .Field("DisplayType", &AddItemNode::display)
        .Property("Result", &AddItemNode::result);
}

std::string AddItemNode::Title() const {
    return ChangeTitle(item.IsBound() ? "[CONNECTED]" : FixedItemName(item), count);
}

void AddItemNode::Enter() {
    result = item.Get() && GiveOrTake(*item.Get(), count, Agent(), display);
    Continue();
}

void AddItem::Describe(TypeBuilder<AddItem>& type) {
    type.Base<ActionTask>()
        .Field("Item", &AddItem::item)
        .Field("Count", &AddItem::count)
        .Field("DisplayType", &AddItem::display);
}

std::string AddItem::Info() const {
    return ChangeTitle(item.IsBound() ? item.Source() : FixedItemName(item), count.IsBound() ? 1 : count.Get());
}

void AddItem::OnExecute() { EndAction(item.Get() && GiveOrTake(*item.Get(), count.Get(), Agent(), display)); }

void RemoveItems::Describe(TypeBuilder<RemoveItems>& type) {
    type.Base<ActionTask>()
        .Field("Items", &RemoveItems::items)
        .Field("Display", &RemoveItems::display)
        .Field("PaymentTag", &RemoveItems::paymentTag)
        .Field("IsSuccess", &RemoveItems::isSuccess);
}

std::string RemoveItems::Info() const {
    if (items.IsBound()) return "Remove " + items.Source();
    std::string names;
    for (const ItemLight& item : items.Get().value_or(std::vector<ItemLight>())) {
        names += (names.empty() ? "" : ", ") + item.AsItem()->ToString();
    }
    return "Remove " + names;
}

void RemoveItems::OnExecute() {
    const std::optional<std::vector<ItemLight>> listed = items.Get();
    if (!listed) {
        Log::Warning("List of items was null");
        return EndAction(true);
    }
    const ItemList list = ItemLight::AsItems(*listed);
    const std::string tag = paymentTag.Get();
    if (Utf8::Trim(tag).empty())
        return Complete(PlayerItems::Current()->RemoveItems(list, Agent().Get(), display.Get()));
    Payment::Pay(list, Bind<&RemoveItems::Complete>(this, true), Bind<&RemoveItems::Complete>(this, false), tag,
                 {.object = Agent().Get(), .showBuyDialog = false, .displayType = display.Get()});
}

void RemoveItems::Complete(bool success) {
    if (!IsRunning()) return;
    isSuccess.Set(success);
    EndAction(success);
}

}  // namespace Tolvar::SDK
