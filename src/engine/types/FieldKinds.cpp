/*
 * Implements the field kinds, each of which reads a field from a Value, writes it to one and
 * copies it between two addresses. Single values go through FromValue and ToValue, whole numbers
 * and enumeration members through raw bytes, and composite kinds call the kind of each part or
 * item. Reading reports a bad value to the context rather than throwing, and composite kinds open
 * a Step around nested reads so that the report names the exact place. References and counted
 * objects depend on outside help: the context translates between references and names, and the
 * copier handles links between copied objects.
 */
#include "engine/types/FieldKinds.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "engine/types/Copier.h"
#include "engine/types/Fields.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {

// Single values -------------------------------------------------------------------------------------------------------

const char* FromValue(bool& field, const Value& value) {
    // The FromValue functions return null on success, or else a description of what was expected,
    // which PlainKind::Read passes to the context. They test before assigning, so that a bad value
    // leaves the field alone.
    if (value.GetKind() != Value::Kind::Bool) return "true or false";
    field = value.To<bool>();
    return nullptr;
}

const char* FromValue(double& field, const Value& value) {
    if (!value.IsNumber()) return "a number";
    field = value.To<double>();
    return nullptr;
}

const char* FromValue(float& field, const Value& value) {
    // Starting from the current value means that a failed conversion writes the same number back.
    double number = field;
    const char* expected = FromValue(number, value);
    field = static_cast<float>(number);
    return expected;
}

const char* FromValue(char16_t& field, const Value& value) {
    const std::u16string units =
        Utf8::ToUtf16(value.GetKind() == Value::Kind::Character ? value.To<std::string>() : value.Text());
    // Counts UTF-16 units, so an empty text is refused, and so is a character beyond U+FFFF, which
    // takes two units.
    if (units.size() != 1) return "a single character";
    field = units.front();
    return nullptr;
}

const char* FromValue(std::string& field, const Value& value) {
    if (value.GetKind() != Value::Kind::Text) return "a text";
    field = value.Text();
    return nullptr;
}

const char* FromValue(DateTime& field, const Value& value) {
    // A time value is converted directly; anything else is parsed from its text.
    const auto time = value.GetKind() == Value::Kind::Time ? value.TryTo<DateTime>() : DateTime::Parse(value.Text());
    if (!time) return "a date, as in 2024-12-31 18:00:00";
    field = *time;
    return nullptr;
}

const char* FromValue(const Type*& field, const Value& value) {
    const Type* type = Type::Find(value.Text());
    // No value is valid and stores null, while a name that matches no class is an error.
    if (type == nullptr && !value.IsNone()) return "the name of a class";
    field = type;
    return nullptr;
}

// Uses the shortest decimal that round-trips: 0.1, not 0.100000001490116.
Value ToValue(float field) {
    // to_chars adds no terminator, so the view ends at the returned pointer. The digits are parsed
    // again as a double; if that gives nothing, the float is widened as it is.
    char text[32];
    const auto number = ParseDouble({text, std::to_chars(text, std::end(text), field).ptr});
    return number ? Value(*number) : Value(field);
}

Value ToValue(DateTime field) { return field.ToText("yyyy-MM-dd HH:mm:ss"); }

// Null becomes an empty Value, which FromValue turns back into null.
Value ToValue(const Type* field) { return field != nullptr ? Value(field->Name()) : Value(); }

template class PlainKind<bool>;
template class PlainKind<float>;
template class PlainKind<double>;
template class PlainKind<char16_t>;
template class PlainKind<std::string>;
template class PlainKind<DateTime>;
template class PlainKind<const Type*>;

// Whole numbers and members of enumerations ---------------------------------------------------------------------------

namespace {

// All supported machines are little-endian.
void Put(void* field, size_t size, int64_t number) { std::memcpy(field, &number, size); }

// Extends a number of 1 to 8 bytes to 64 bits. With one byte, 56 bits are unused: shifting 0xFF up
// by 56 puts its top bit at the sign position, and shifting back down repeats it, giving -1.
// Unsigned, the same byte gives 255.
int64_t Get(const void* field, size_t size, bool isSigned) {
    uint64_t bits = 0;
    std::memcpy(&bits, field, size);
    const size_t unused = 64 - 8 * size;
    return isSigned ? static_cast<int64_t>(bits << unused) >> unused : static_cast<int64_t>(bits);
}

}  // namespace

// An unsigned 64-bit number travels as an int64_t with the same bits, so 18446744073709551615 is
// held as -1 here. Its large values look negative, which is why this type skips the range test
// that the others go through.
void IntegerKind::Read(void* field, const Value& value, FieldContext& context) const {
    const bool isLargest = size == 8 && !isSigned;  // stored as text where JSON has no such number
    std::optional<int64_t> number = value.Whole();
    if (!number && isLargest) number = ParseInteger<uint64_t>(value.Text());
    if (!number) {
        context.Expect("a whole number");
    } else if (!isLargest && !Enumeration::FitsInto(*number, size, isSigned)) {
        context.Expect("a number of its size");
    } else {
        Put(field, size, *number);
    }
}

Value IntegerKind::Write(const void* field, FieldContext&) const {
    const int64_t number = Get(field, size, isSigned);
    // An unsigned number is negative here only if it has 8 bytes and its top bit is set. It is
    // then written as decimal text, for example "9223372036854775808", which Read parses as
    // uint64_t.
    return isSigned || number >= 0 ? Value(number) : Value(NumberText(static_cast<uint64_t>(number)).ToString());
}

void IntegerKind::Copy(void* to, const void* from, Copier&) const { std::memcpy(to, from, size); }

// Text may be anything that Enumeration::Parse accepts, including several names separated by
// commas. The test is whether the underlying type can hold the number, not whether a member has
// it, so combined flags are valid.
void MemberKind::Read(void* field, const Value& value, FieldContext& context) const {
    const bool isText = value.GetKind() == Value::Kind::Text;
    const std::optional<int64_t> number = isText ? of().Parse(value.Text()) : value.Whole();
    if (!number || !of().CanHold(*number)) return context.Expect(fmt::format("a {}", of().Name()));
    Put(field, size, *number);
}

Value MemberKind::Write(const void* field, FieldContext&) const {
    const int64_t number = Get(field, size, of().IsSigned());
    const std::string_view name = of().NameOf(number);
    // A value without a name of its own, such as 5 from the flags 1 and 4, is stored as a number,
    // which Read accepts too.
    return name.empty() ? Value(number) : Value(name);
}

void MemberKind::Copy(void* to, const void* from, Copier&) const { std::memcpy(to, from, size); }

// Rows of numbers -----------------------------------------------------------------------------------------------------

namespace {

// The place counts numbers, not bytes: "b" at place 2 of a colour has offset 8. The tables below
// must therefore list the numbers in the order in which the structs hold them, without gaps.
template<class Number>
constexpr Field NumberAt(std::string_view name, std::ptrdiff_t place) {
    return Field(name, FieldTraits<Number>::Kind, place * std::ptrdiff_t{sizeof(Number)});
}

constexpr Field PointParts[] = {NumberAt<float>("x", 0), NumberAt<float>("y", 1), NumberAt<float>("z", 2),
                                NumberAt<float>("w", 3)};
constexpr Field ColorParts[] = {NumberAt<float>("r", 0), NumberAt<float>("g", 1), NumberAt<float>("b", 2),
                                NumberAt<float>("a", 3)};
constexpr Field RectangleParts[] = {NumberAt<float>("x", 0), NumberAt<float>("y", 1), NumberAt<float>("width", 2),
                                    NumberAt<float>("height", 3)};
constexpr Field BoundsParts[] = {NumberAt<float>("x", 0),      NumberAt<float>("y", 1),
                                 NumberAt<float>("z", 2),      NumberAt<float>("width", 3),
                                 NumberAt<float>("height", 4), NumberAt<float>("depth", 5)};
constexpr Field CellParts[] = {NumberAt<int>("x", 0), NumberAt<int>("y", 1)};

// Lets Vec2, Vec3 and Quaternion share one table by taking its first two, three or all four parts.
constexpr std::span Points(PointParts);

// Accepts '#' with six or eight hex digits. "#ff8000" gives the bits 0xff8000, which become
// 0xff8000ff with full opacity added; the upper 24 bits are then the colour and the last 8 the
// opacity. In "#ff800080" the opacity is 128 / 255, about 0.5. The length test also refuses a lone
// '#', for which from_chars stops at the end as well.
std::optional<Color> ColorOf(std::string_view text) {
    uint32_t bits = 0;
    const char* end = text.data() + text.size();
    const bool isHex = text.starts_with('#') && std::from_chars(text.data() + 1, end, bits, 16).ptr == end;
    if (!isHex || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    if (text.size() == 7) bits = bits << 8 | 0xFF;
    return Color::FromHex(bits >> 8, static_cast<float>(bits & 0xFF) / 255);
}

}  // namespace

// constinit guarantees that these kinds are set up before any code runs, so static objects in
// other source files can refer to them regardless of initialisation order.
constinit const NumbersKind FieldTraits<Vec2>::Kind{Points.first(2)};
constinit const NumbersKind FieldTraits<Vec3>::Kind{Points.first(3)};
constinit const NumbersKind FieldTraits<Quaternion>::Kind{Points};
constinit const NumbersKind FieldTraits<Rectangle>::Kind{RectangleParts};
constinit const NumbersKind FieldTraits<Bounds>::Kind{BoundsParts};
constinit const NumbersKind FieldTraits<Cell>::Kind{CellParts};
constinit const NumbersKind FieldTraits<Color>::Kind{ColorParts, true};

void NumbersKind::Read(void* field, const Value& value, FieldContext& context) const {
    if (isColor && value.GetKind() == Value::Kind::Text) {
        const std::optional<Color> color = ColorOf(value.Text());
        // Both branches must have type void, hence the cast around the assignment.
        color ? void(*static_cast<Color*>(field) = *color) : context.Expect("a colour, as in #ff8000");
        return;
    }
    const ValueList* list = value.List();
    // The length is checked before any number is read, so a list of the wrong length changes
    // nothing. After that each number stands alone: a bad one is reported with its index and the
    // others are still assigned.
    if (list == nullptr || list->size() != parts.size()) {
        return context.Expect(fmt::format("a list of {} numbers", parts.size()));
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        const FieldContext::Step step(context, i);
        parts[i].Kind().Read(parts[i].In(field), (*list)[i], context);
    }
}

// A colour is written as a list of four numbers too, even if it was read from a text.
Value NumbersKind::Write(const void* field, FieldContext& context) const {
    auto list = MakeShared<ValueList>();
    for (const Field& part : parts) list->push_back(part.Kind().Write(part.In(field), context));
    return list;
}

void NumbersKind::Copy(void* to, const void* from, Copier& copier) const { Field::CopyAll(parts, to, from, copier); }

// Structs and loose values --------------------------------------------------------------------------------------------

std::span<const Field> StructKind::Parts() const { return type().Fields(); }

// Fills the existing struct in place, so fields that the map doesn't mention keep their values.
void StructKind::Read(void* field, const Value& value, FieldContext& context) const {
    const ValueMap* stored = value.Map();
    if (stored == nullptr) return context.Expect("fields in braces");
    Field::ReadAll(Parts(), field, *stored, context);
}

Value StructKind::Write(const void* field, FieldContext& context) const {
    return Field::WriteAll(Parts(), field, context);
}

void StructKind::Copy(void* to, const void* from, Copier& copier) const { Field::CopyAll(Parts(), to, from, copier); }

// Lists and maps are copied, so that the source data can't be modified through the field.
void AnyKind::Read(void* field, const Value& value, FieldContext&) const {
    *static_cast<Value*>(field) = Copier().Copy(value);
}

Value AnyKind::Write(const void* field, FieldContext&) const {
    // Copied for the same reason as in Read: the written data must not share lists or maps with
    // the field.
    return Copier().Copy(*static_cast<const Value*>(field));
}

void AnyKind::Copy(void* to, const void* from, Copier& copier) const {
    *static_cast<Value*>(to) = copier.Copy(*static_cast<const Value*>(from));
}

// References ----------------------------------------------------------------------------------------------------------

namespace {

// A reference to an object may resolve to its first matching component, and one to a component to its object.
bool PutFitting(Tracked* object, ReferenceKind::Put put, void* field) {
    // The put function doubles as the class test. The object itself is tried first, and its
    // components or owner only if it doesn't fit.
    if (put(field, object)) return true;
    if (const auto* sceneObject = dynamic_cast<SceneObject*>(object)) {
        // If several components fit, the first in the object's order is taken.
        for (Component* component : sceneObject->Components()) {
            if (put(field, component)) return true;
        }
    } else if (const auto* component = dynamic_cast<Component*>(object)) {
        return put(field, &component->GetObject());
    }
    return false;
}

}  // namespace

// A text is resolved by the context, while any other value supplies its target directly. An object
// that is missing and one that doesn't fit are reported alike, with the wanted class.
void ReferenceKind::Read(void* field, const Value& value, FieldContext& context) const {
    if (value.IsNone()) {
        put(field, nullptr);
        return;
    }
    const Type& wanted = Type::OfClass(*wantedClass);
    Tracked* found = value.GetKind() == Value::Kind::Text ? context.Find(value.Text(), wanted) : value.Target();
    if (found == nullptr || !PutFitting(found, put, field)) context.Expect(fmt::format("a {}", wanted.ShortName()));
}

// The reference is stored as an empty Value if it is null, if its target isn't an Object, or if
// the context has no name for it. Read turns that into null.
Value ReferenceKind::Write(const void* field, FieldContext& context) const {
    const auto* object = dynamic_cast<const Object*>(get(field));
    const std::string name = object != nullptr ? context.NameOf(*object) : std::string();
    return name.empty() ? Value() : Value(name);
}

// The field first refers to the same object as the source. If there is one, the copier receives
// its id together with the field's address and put function.
void ReferenceKind::Copy(void* to, const void* from, Copier& copier) const {
    Ref<Tracked> original;  // all Refs have the same layout, and only the id is used
    std::memcpy(&original, from, sizeof(original));
    std::memcpy(to, from, sizeof(original));
    if (original.Id() != 0) copier.Redirect(original.Id(), to, put, mayBeCounted);
}

// Counted objects -----------------------------------------------------------------------------------------------------

void SharedKind::Read(void* field, const Value& value, FieldContext& context) const {
    // A value that already holds a counted object is assigned as it is, so the field shares that
    // object rather than getting a new one.
    if (value.IsNone() || value.GetKind() == Value::Kind::Shared) {
        put(field, static_cast<Counted*>(value.Target()));
        return;
    }
    const ValueMap* stored = value.Map();
    if (stored == nullptr) return context.Expect("fields in braces");
    const Value& typeName = stored->Get("type");
    // Without a "type" entry the declared class is created, which matches Write, as it adds the
    // name only for other classes.
    const Type* type = typeName.IsNone() ? &declared() : Type::Find(typeName.Text());
    const Shared<Counted> made = type != nullptr ? type->MakeCounted() : nullptr;
    // Covers an unknown class name, a class that can't be created and one that doesn't fit the
    // field. The step makes the report point at "type". The new object is in the field before its
    // own fields are read, so an error in one of those doesn't undo the assignment.
    if (!made || !put(field, made.Get())) {
        const FieldContext::Step step(context, "type");
        return context.Expect(fmt::format("a kind of {}", declared().ShortName()));
    }
    ReadFields(*made, *stored, context);
}

Value SharedKind::Write(const void* field, FieldContext& context) const {
    const Counted* object = get(field);
    if (object == nullptr) return {};
    // beingWritten holds the objects on the way from the outermost one to this one. If A holds B
    // and B holds A, the inner A is reported and stored as an empty Value, which ends the
    // recursion. An object that merely occurs twice side by side is written twice, as it is
    // removed from the list once its fields are done.
    if (std::ranges::find(context.beingWritten, object) != context.beingWritten.end()) {
        context.Expect("data that don't hold themselves");
        return {};
    }
    context.beingWritten.push_back(object);
    declared();  // see Copy
    const Type& type = Type::Of(*object);
    Shared<ValueMap> stored = WriteFields(*object, context);
    context.beingWritten.pop_back();
    if (&type == &declared()) return stored;
    // The name comes first, followed by the fields, whose values can be moved because the unnamed
    // map is discarded.
    auto named = MakeShared<ValueMap>(std::initializer_list<ValueMap::Member>{{"type", type.Name()}});
    for (auto& [name, value] : *stored) named->Set(name, std::move(value));
    return named;
}

void SharedKind::Copy(void* to, const void* from, Copier& copier) const {
    declared();  // an unregistered class is described on first use
    // The temporary Shared lives until the end of the statement and keeps the copy alive until put
    // has stored it.
    put(to, copier.Copy(get(from)).Get());
}

// Containers ----------------------------------------------------------------------------------------------------------

void ListKind::Read(void* field, const Value& value, FieldContext& context) const {
    const ValueList* list = value.List();
    if (list == nullptr) return context.Expect("a list");
    // Emptying the list first makes a vector build new items, so that no old contents show through
    // where the data leaves out a field.
    resize(field, 0);
    const Items items = resize(field, list->size());
    // Only a container of fixed length can differ here: an array of 3 that is given 2 values still
    // reports 3 items, and the list is refused.
    if (items.count != list->size()) return context.Expect(fmt::format("a list of {}", items.count));
    for (size_t i = 0; i < items.count; ++i) {
        const FieldContext::Step step(context, i);
        kind.Read(At(items, i), (*list)[i], context);
    }
}

Value ListKind::Write(const void* field, FieldContext& context) const {
    auto list = MakeShared<ValueList>();
    const Items items = get(field);
    for (size_t i = 0; i < items.count; ++i) list->push_back(kind.Write(At(items, i), context));
    return list;
}

// All items are created before the first is copied. ReferenceKind::Copy hands item addresses to
// the copier, and growing the list step by step could move items already copied. The two lists
// must be different, since the target is emptied first.
void ListKind::Copy(void* to, const void* from, Copier& copier) const {
    const Items original = get(from);
    resize(to, 0);
    const Items copy = resize(to, original.count);
    for (size_t i = 0; i < original.count; ++i) kind.Copy(At(copy, i), At(original, i), copier);
}

void OptionalKind::Read(void* field, const Value& value, FieldContext& context) const {
    // A kind fills an existing object, so make has to provide one before Read is called.
    value.IsNone() ? clear(field) : kind.Read(make(field), value, context);
}

Value OptionalKind::Write(const void* field, FieldContext& context) const {
    const void* value = get(field);
    return value != nullptr ? kind.Write(value, context) : Value();
}

void OptionalKind::Copy(void* to, const void* from, Copier& copier) const {
    // A null pointer stands for an empty optional, and copying one also clears the target.
    const void* value = get(from);
    value != nullptr ? kind.Copy(make(to), value, copier) : clear(to);
}

void PairKind::Read(void* field, const Value& value, FieldContext& context) const {
    const ValueList* list = value.List();
    if (list == nullptr || list->size() != 2) return context.Expect("a list of 2");
    // The first member lies at the address of the pair itself; only the second needs a function to
    // find it.
    first.Read(field, list->front(), context);
    second.Read(getSecond(field), list->back(), context);
}

Value PairKind::Write(const void* field, FieldContext& context) const {
    // GetSecond takes a mutable pointer, hence the cast, but the result is only read. A braced
    // list is evaluated from left to right, so the first member is written first.
    return MakeShared<ValueList>(std::initializer_list<Value>{
        first.Write(field, context), second.Write(getSecond(const_cast<void*>(field)), context)});
}

void PairKind::Copy(void* to, const void* from, Copier& copier) const {
    first.Copy(to, from, copier);
    second.Copy(getSecond(to), getSecond(const_cast<void*>(from)), copier);
}

void MapKind::Read(void* field, const Value& value, FieldContext& context) const {
    const ValueMap* stored = value.Map();
    if (stored == nullptr) return context.Expect("names with values in braces");
    // The stored map replaces the old contents instead of being merged into them.
    clear(field);
    for (const auto& [key, member] : *stored) {
        const FieldContext::Step step(context, key);
        // A key that can't be converted, such as a word where whole numbers are needed, gives
        // null. It is reported under its own name, and reading goes on with the next entry.
        void* place = add(field, key);
        place != nullptr ? kind.Read(place, member, context) : context.Expect("another key");
    }
}

Value MapKind::Write(const void* field, FieldContext& context) const {
    auto stored = MakeShared<ValueMap>();
    walk(field, [&](std::string_view key, const void* value) { stored->Set(key, kind.Write(value, context)); });
    return stored;
}

// Keys travel as text: walk produces them and add converts them back, so the two functions must
// agree on the form. Since the target is cleared first, it must not be the source.
void MapKind::Copy(void* to, const void* from, Copier& copier) const {
    clear(to);
    walk(from, [&](std::string_view key, const void* value) { kind.Copy(add(to, key), value, copier); });
}

}  // namespace Engine
