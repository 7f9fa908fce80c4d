/*
 * Moves the fields of an object or struct between memory and a ValueMap, following tables of Field
 * entries. ReadAll and WriteAll open a Step for an entry and pass the field's address to its kind,
 * which may open further steps. The steps form a linked list through the context's last pointer,
 * so they must end in reverse order of creation.
 */
#include "engine/types/Field.h"

#include <algorithm>

#include "engine/assets/Asset.h"
#include "engine/log/Log.h"
#include "engine/values/ValueMap.h"

namespace Engine {

Object* FieldContext::Find(std::string_view, const Type&) { return nullptr; }

std::string FieldContext::NameOf(const Object& object) {
    const auto* asset = dynamic_cast<const Asset*>(&object);
    return asset != nullptr ? asset->AssetId() : std::string();
}

void FieldContext::Report(const std::string& path, std::string_view expected) {
    Log::Warning("{}: expected {}", path, expected);
}

// Walks from the innermost step outwards and prepends each part. Steps "items", 2 and "size" give
// ".size", "[2].size" and then "items[2].size".
std::string FieldContext::Path() const {
    std::string path;
    for (const Step* step = last; step != nullptr; step = step->before) {
        if (step->field.empty()) {
            path.insert(0, fmt::format("[{}]", step->place));
        } else {
            path.insert(0, fmt::format("{}{}", step->before != nullptr ? "." : "", step->field));
        }
    }
    return path;
}

std::optional<Field> Field::Find(std::span<const Field> fields, std::string_view path) {
    const size_t point = path.find('.');
    const auto field = std::ranges::find(fields, path.substr(0, point), &Field::name);
    if (field == fields.end()) return std::nullopt;
    if (point == std::string_view::npos) return *field;
    std::optional<Field> part = Find(field->kind->Parts(), path.substr(point + 1));
    // The nested offset is relative to the inner struct: "a" at 12 within a colour at 16 ends up
    // at 28.
    if (part) part->offset += field->offset;
    return part;
}

// Goes through the stored entries, so a field without an entry keeps its value.
void Field::ReadAll(std::span<const Field> fields, void* start, const ValueMap& stored, FieldContext& context) {
    for (const auto& [name, value] : stored) {
        const FieldContext::Step step(context, name);
        if (const auto field = std::ranges::find(fields, name.View(), &Field::name); field != fields.end()) {
            field->kind->Read(field->In(start), value, context);
        } else if (name != "type" && name != "key") {
            context.Expect("a known field");
        }
    }
}

Shared<ValueMap> Field::WriteAll(std::span<const Field> fields, const void* start, FieldContext& context) {
    auto stored = MakeShared<ValueMap>();
    for (const Field& field : fields) {
        const FieldContext::Step step(context, field.name);
        stored->Set(field.name, field.kind->Write(field.In(start), context));
    }
    return stored;
}

}  // namespace Engine
