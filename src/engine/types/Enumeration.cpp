/*
 * Builds a table of an enum's member names and numbers from the text of a template signature that
 * lists values as arguments. The constructor sorts the members by number and keeps one for each,
 * which the binary search in NameOf relies on. Find scans by name, and Parse uses it for lists of
 * names but takes plain numbers too.
 */
#include "engine/types/Enumeration.h"

#include <algorithm>

#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"

namespace Engine {

namespace {

std::string_view AfterLastColon(std::string_view text) {
    const size_t colon = text.rfind(':');
    return colon == std::string_view::npos ? text : text.substr(colon + 1);
}

// Removes the first item of a comma-separated list. Template arguments within an item may contain commas too.
std::string_view TakeFirst(std::string_view& list) {
    int depth = 0;
    size_t end = 0;
    // A comma ends the item only outside angle brackets: "A<B, C>::D, E" gives "A<B, C>::D" first.
    for (; end < list.size() && (depth > 0 || list[end] != ','); ++end)
        depth += (list[end] == '<') - (list[end] == '>');
    const std::string_view first = list.substr(0, end);
    // Skips the comma and the space after it; the minimum covers the last item, which has neither.
    list.remove_prefix(std::min(end + 2, list.size()));
    return first;
}

}  // namespace

// "... [E = Engine::Shop::State, Members = <(Engine::Shop::State)-1, Engine::Shop::State::Closed, ...>]"
Enumeration::Enumeration(std::string_view signature, size_t typeSize, bool typeIsSigned)
    : size(typeSize), isSigned(typeIsSigned) {
    constexpr std::string_view TypeMark = "[E = ", MembersMark = ", Members = <";
    const size_t start = signature.find(TypeMark) + TypeMark.size(), middle = signature.rfind(MembersMark);
    name = AfterLastColon(signature.substr(start, middle - start));
    std::string_view list = signature.substr(middle + MembersMark.size());
    // Drops the closing ">]".
    list.remove_suffix(2);
    // The index also advances for skipped items, because an item's position tells which number was
    // asked for.
    for (int i = 0; !list.empty(); ++i) {
        const std::string_view memberName = AfterLastColon(TakeFirst(list));
        if (memberName.find(')') != std::string_view::npos) continue;  // a number without a member
        const int64_t number = Detail::AskedNumber(i);
        // Shifting up and back down wraps the number to the enum's size. With one byte, 56 bits
        // are unused: 255 becomes -1 if signed, as the sign bit spreads, and -1 becomes 255 if
        // unsigned.
        const int unusedBits = 64 - 8 * static_cast<int>(size);
        const auto shifted = static_cast<uint64_t>(number) << unusedBits;
        members.push_back({memberName, isSigned ? static_cast<int64_t>(shifted) >> unusedBits
                                                : static_cast<int64_t>(shifted >> unusedBits)});
    }
    std::ranges::sort(members, {}, &Member::number);
    // Different numbers can be equal after wrapping, such as -1 and 255 in an unsigned byte. Only
    // neighbours are compared, so the sort has to come first.
    const auto repeated = std::ranges::unique(members, {}, &Member::number);
    members.erase(repeated.begin(), repeated.end());
    members.shrink_to_fit();
}

std::string_view Enumeration::NameOf(int64_t number) const {
    const auto found = std::ranges::lower_bound(members, number, {}, &Member::number);
    return found != members.end() && found->number == number ? found->name : std::string_view();
}

std::optional<int64_t> Enumeration::Find(std::string_view memberName) const {
    const auto found = std::ranges::find(members, memberName, &Member::name);
    return found != members.end() ? std::optional(found->number) : std::nullopt;
}

std::optional<int64_t> Enumeration::Parse(std::string_view text) const {
    // A number needs no member of its own, it only has to fit the enum's type.
    if (const auto number = ParseInteger<int64_t>(Utf8::Trim(text))) return CanHold(*number) ? number : std::nullopt;
    int64_t joined = 0;
    // The position of the comma also ends the loop: it is npos once the last name has been taken.
    // An empty item, as after a trailing comma, is looked up like any other name.
    for (size_t comma = 0; comma != std::string_view::npos;) {
        comma = text.find(',');
        const std::optional<int64_t> number = Find(Utf8::Trim(text.substr(0, comma)));
        if (!number) return std::nullopt;
        // Names combine as flags: members 1 and 4 give 5. A single unknown name fails the whole
        // text.
        joined |= *number;
        text.remove_prefix(comma == std::string_view::npos ? text.size() : comma + 1);
    }
    return joined;
}

bool Enumeration::FitsInto(int64_t number, size_t size, bool isSigned) {
    // Handled apart because the shift below would overflow for 64 bits. An int64_t fits unless it
    // is negative and the type unsigned.
    if (size == 8) return isSigned || number >= 0;
    const size_t bits = size * 8;
    // One byte gives an end of 128 if signed, for -128 to 127, and 256 if unsigned, for 0 to 255.
    const int64_t end = int64_t{1} << (isSigned ? bits - 1 : bits);
    return number < end && number >= (isSigned ? -end : 0);
}

}  // namespace Engine
