/*
 * Copies, frees, converts and compares Values, going by the kind, which tells which member of the
 * union is live. The order of the kinds matters: those from Text on own memory and those from
 * Shared on hold a counted object, so single comparisons stand in for lists of kinds. TryTo picks
 * a conversion by the target type; the numeric ones share Rounded, and failures go through Check,
 * which logs them. ToText doesn't log, since Check itself uses it to print the value.
 */
#include "engine/values/Value.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {

// A null object becomes None, so a Value of kind Shared, List or Map has an object.
Value::Value(Counted* object, Kind kindOfObject)
    : shared(object), kind(object != nullptr ? kindOfObject : Kind::None) {}

// The new Value must own its memory separately: a text is copied, a reference gets a Ref of its
// own, and a counted object gains another owner.
Value::Value(const Value& other) {
    if (other.kind == Kind::Text) {
        new (&text) ShortText(other.text);
    } else if (other.kind == Kind::Reference) {
        reference = new Ref<Tracked>(*other.reference);
    } else if (other.HasMemory()) {
        new (&shared) Shared<Counted>(other.shared);
    } else {
        // The kinds before Text own nothing, so their bytes can be copied whichever member is
        // live.
        std::memcpy(static_cast<void*>(this), &other, sizeof(Value));
    }
    kind = other.kind;
}

// Call it only when HasMemory is true, because the last branch takes any other kind for a counted
// object. The kind stays as it was, so the caller must overwrite it or be the destructor.
void Value::Free() {
    if (kind == Kind::Text) {
        text.~ShortText();
    } else if (kind == Kind::Reference) {
        delete reference;
    } else {
        shared.~Shared();
    }
}

// The cast relies on the kind, which comes from the static type of the pointer. A list passed in
// as a Shared<Counted> has kind Shared, and this returns null for it.
ValueList* Value::List() const { return kind == Kind::List ? static_cast<ValueList*>(shared.Get()) : nullptr; }

ValueMap* Value::Map() const { return kind == Kind::Map ? static_cast<ValueMap*>(shared.Get()) : nullptr; }

Tracked* Value::Target() const {
    if (kind == Kind::Reference) return reference->Get();
    return kind >= Kind::Shared ? shared.Get() : nullptr;
}

// Conversions ---------------------------------------------------------------------------------------------------------

// Logs a failure, unless there was nothing to convert.
template<class T>
std::optional<T> Value::Check(std::optional<T> converted, std::string_view wanted) const {
    // These are the kinds for which ToText has a result, so it can be dereferenced below.
    const bool isConvertible = kind != Kind::None && kind < Kind::Reference;
    if (!converted && isConvertible) Log::Warning("\"{}\" is no {}", *ToText(), wanted);
    return converted;
}

std::optional<int64_t> Value::Whole() const {
    if (!IsNumber()) return std::nullopt;
    const std::optional<int64_t> rounded = Rounded();
    // Rounded turns 2.5 into 2, so fractions are detected separately. NaN differs from itself and
    // counts as a fraction too.
    const bool isFraction =
        (kind == Kind::Float && single != std::trunc(single)) || (kind == Kind::Double && number != std::trunc(number));
    return isFraction ? std::nullopt : rounded;
}

std::optional<int64_t> Value::Rounded() const {
    constexpr uint64_t Largest = std::numeric_limits<int64_t>::max();
    switch (kind) {
        case Kind::Bool:
            return flag;
        case Kind::Character:
            return character;
        case Kind::Member:
            return member.number;
        case Kind::Integer:
            return integer;
        case Kind::Unsigned:
            // Both members share the same bytes, and up to this limit they mean the same number.
            // From 2^63 on, `integer` would read as negative.
            return natural <= Largest ? std::optional(integer) : std::nullopt;
        case Kind::Float:
            return RoundIfFits<int64_t>(single);
        case Kind::Double:
            return RoundIfFits<int64_t>(number);
        case Kind::Text:
            return ParseInteger<int64_t>(Utf8::Trim(text));
        default:
            return std::nullopt;
    }
}

// TryTo passes the limits of its target type, so 300 to uint8_t fails instead of wrapping to 44.
std::optional<int64_t> Value::ToInteger(int64_t least, int64_t most) const {
    std::optional<int64_t> whole = Rounded();
    if (whole && (*whole < least || *whole > most)) whole.reset();
    return Check(whole, "whole number of this size");
}

std::optional<uint64_t> Value::ToUnsigned() const {
    std::optional<uint64_t> converted;
    // Unsigned, double and text values bypass Rounded, which would refuse results above the
    // largest int64_t.
    if (kind == Kind::Unsigned) {
        converted = natural;
    } else if (kind == Kind::Double) {
        converted = RoundIfFits<uint64_t>(number);
    } else if (kind == Kind::Text) {
        converted = ParseInteger<uint64_t>(Utf8::Trim(text));
    } else if (const auto whole = Rounded(); whole && *whole >= 0) {
        converted = *whole;
    }
    return Check(converted, "whole number without a sign");
}

std::optional<double> Value::ToDouble() const {
    std::optional<double> converted;
    if (kind == Kind::Float) {
        converted = single;
    } else if (kind == Kind::Double) {
        converted = number;
    } else if (kind == Kind::Unsigned) {
        converted = static_cast<double>(natural);
    } else if (kind == Kind::Text) {
        converted = ParseGroupedDouble(text);
    } else if (kind != Kind::Character) {
        converted = Rounded();
    }
    return Check(converted, "number");
}

std::optional<bool> Value::ToBool() const {
    std::optional<bool> converted;
    if (kind == Kind::Text) {
        const std::string word = Utf8::ToLower(Utf8::Trim(text));
        if (word == "true" || word == "false") converted = word == "true";
    } else if (kind != Kind::Character && kind != Kind::Time) {
        // Anything but zero is true, so 0.5 is true although it would round to 0.
        if (const auto asNumber = ToDouble()) converted = *asNumber != 0;
    }
    return Check(converted, "yes or no");
}

std::optional<char16_t> Value::ToCharacter() const {
    std::optional<char16_t> converted;
    if (kind == Kind::Text) {
        const std::u16string units = Utf8::ToUtf16(text);
        // Exactly one UTF-16 unit is required. An empty text fails, and so does an emoji that
        // takes a surrogate pair.
        if (units.size() == 1) converted = units.front();
    } else if (kind == Kind::Character || kind == Kind::Integer || kind == Kind::Unsigned || kind == Kind::Member) {
        const auto whole = Rounded();
        if (whole && *whole >= 0 && *whole <= 0xFFFF) converted = static_cast<char16_t>(*whole);
    }
    return Check(converted, "single character");
}

std::optional<DateTime> Value::ToTime() const {
    return Check(kind == Kind::Time ? time : kind == Kind::Text ? DateTime::Parse(text) : std::nullopt, "date");
}

std::optional<int64_t> Value::ToMember(const Enumeration& of) const {
    std::optional<int64_t> converted;
    if (kind == Kind::Text) {
        converted = of.Parse(text);
    } else if (const auto whole = IsNumber() ? Whole() : Rounded(); whole && of.CanHold(*whole)) {
        converted = whole;
    }
    return Check(converted, of.Name());
}

std::optional<std::string> Value::ToText() const {
    switch (kind) {
        case Kind::Bool:
            return flag ? "True" : "False";
        case Kind::Integer:
            return NumberText(integer).ToString();
        case Kind::Unsigned:
            return NumberText(natural).ToString();
        case Kind::Float:
            return NumberText(single).ToString();
        case Kind::Double:
            return NumberText(number).ToString();
        case Kind::Character:
            return Utf8::FromUtf16({&character, 1});
        case Kind::Time:
            return time.ToText();
        case Kind::Text:
            return text.ToString();
        case Kind::Member: {
            // A number without a name, such as a combination that the enumeration doesn't list, is
            // written in digits.
            const std::string_view name = member.of->NameOf(member.number);
            return name.empty() ? NumberText(member.number).ToString() : std::string(name);
        }
        default:
            return std::nullopt;
    }
}

bool operator==(const Value& a, const Value& b) {
    // Nothing is converted here, so an Integer 1 differs from an Unsigned 1 and from a Double 1.0.
    if (a.kind != b.kind) return false;
    switch (a.kind) {
        case Value::Kind::None:
            return true;
        case Value::Kind::Bool:
            return a.flag == b.flag;
        case Value::Kind::Integer:
        case Value::Kind::Unsigned:
            // The kinds are equal already, so comparing the bits as signed is right for Unsigned
            // too.
            return a.integer == b.integer;
        case Value::Kind::Float:
            return a.single == b.single;
        case Value::Kind::Double:
            return a.number == b.number;
        case Value::Kind::Character:
            return a.character == b.character;
        case Value::Kind::Time:
            return a.time == b.time;
        case Value::Kind::Member:
            return a.member.number == b.member.number && a.member.of == b.member.of;
        case Value::Kind::Text:
            return a.text == b.text;
        case Value::Kind::Reference:
            // Each Value allocates its own Ref, so the pointers differ even for the same target;
            // compare what they point to.
            return *a.reference == *b.reference;
        case Value::Kind::Shared:
            return a.shared == b.shared;
        case Value::Kind::List:
            // Compares the items in order and recurses through this operator, so a list that
            // contains itself would never finish.
            return std::ranges::equal(*a.List(), *b.List());
        case Value::Kind::Map:
            return *a.Map() == *b.Map();
    }
    return false;
}

}  // namespace Engine
