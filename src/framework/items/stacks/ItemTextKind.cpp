/*
 * Converts item-and-count structs to and from one string. Each half goes through the kind of its
 * own field, so the struct must register the item first and the count second.
 */
#include "items/stacks/ItemTextKind.h"

#include "engine/text/NumberText.h"

namespace Tolvar::SDK {

std::span<const Field> ItemTextKind::Parts() const { return type().Fields(); }

void ItemTextKind::Read(void* field, const Value& value, FieldContext& context) const {
    const Field &item = Parts()[0], &count = Parts()[1];
    if (!value.IsNone() && value.GetKind() != Value::Kind::Text) {
        return context.Expect("an item and its count, as in \"items#coin 100\"");
    }
    const std::string_view text = value.Text();
    const size_t space = text.find(' ');
    item.Kind().Read(item.In(field), value.IsNone() ? value : Value(text.substr(0, space)), context);
    // Only the first space splits: "items#coin 50 + L * 10" gives the count "50 + L * 10". Without
    // a space, find returns npos, which is not below the size, so the count is "1".
    const std::string_view countText = space < text.size() ? text.substr(space + 1) : "1";
    const std::optional<double> number = ParseDouble(countText);
    // Text that isn't a plain number, such as a formula, is left to the count's own kind.
    count.Kind().Read(count.In(field), number ? Value(*number) : Value(countText), context);
}

Value ItemTextKind::Write(const void* field, FieldContext& context) const {
    const Field &item = Parts()[0], &count = Parts()[1];
    const Value name = item.Kind().Write(item.In(field), context);
    if (name.IsNone()) return name;
    return name.To<std::string>() + ' ' + count.Kind().Write(count.In(field), context).To<std::string>();
}

void ItemTextKind::Copy(void* to, const void* from, Copier& copier) const { Field::CopyAll(Parts(), to, from, copier); }

}  // namespace Tolvar::SDK
