/*
 * Lets dialogue options depend on the choice node that is current in their graph, and describes ad
 * and price conditions in short texts for display.
 */
#include "characters/dialogue/ChoiceConditions.h"

namespace Tolvar::SDK {

Ref<Nodes::MultipleChoice> ChoiceCondition::GetParentNode() const {
    return GetGraph() ? dynamic_cast<Nodes::MultipleChoice*>(GetGraph()->CurrentNode().Get()) : nullptr;
}

void AdRequired::Describe(TypeBuilder<AdRequired>& type) {
    type.Base<ConditionTask>().Field("Required", &AdRequired::required);
}

std::string AdRequired::Info() const {
    return fmt::format("Ad: {}", Enumeration::Of<Mode>().NameOf(static_cast<int>(required.Get())));
}

void ItemRequired::Describe(TypeBuilder<ItemRequired>& type) {
    type.Base<ConditionTask>().Field("ID", &ItemRequired::itemId).Field("Count", &ItemRequired::count);
}

std::string ItemRequired::Info() const {
    // An ID without item data is shown as the number itself, so an unknown item 7 reads "Pay: 7 x"
    // and the count.
    const Ref<ItemData> item = Item::Get(itemId.Get());
    return fmt::format("Pay: {} x {}", item ? item->Name() : std::to_string(itemId.Get()), count.Get());
}

}  // namespace Tolvar::SDK
