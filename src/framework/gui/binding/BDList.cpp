/*
 * Copies the elements of a boxed array or observable list, so later additions and removals don't
 * affect the result. An empty source gives an empty vector, not nullopt.
 */
#include "gui/binding/BDList.h"

namespace Tolvar::SDK {

std::optional<std::vector<Value>> ElementsOf(const Value& boxed) {
    if (const ValueList* array = boxed.List()) return std::vector<Value>(array->begin(), array->end());
    const auto* list = dynamic_cast<const IObservableList*>(boxed.Target());
    if (list == nullptr) return std::nullopt;
    std::vector<Value> elements;
    for (int i = 0; i < list->Count(); ++i) elements.push_back(list->BoxedAt(i));
    return elements;
}

}  // namespace Tolvar::SDK
