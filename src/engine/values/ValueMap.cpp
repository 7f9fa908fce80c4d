/*
 * Keeps named values in insertion order in `members` and finds them by name. Lookups go through
 * PlaceOf, which scans small maps and uses a hash index above 16 members. The index is either
 * empty or matches `members` exactly: appending extends it, while removing and clearing discard
 * it. A search of a const map may build the index, so it counts as a write where threads share the
 * map.
 */
#include "engine/values/ValueMap.h"

#include <algorithm>
#include <bit>
#include <functional>

namespace Engine {

ValueMap::ValueMap(std::initializer_list<Member> list) {
    members.reserve(list.size());
    for (const Member& member : list) Set(member.name, member.value);
}

ValueMap::ValueMap(std::span<ShortText> names, std::span<Value> values) {
    members.reserve(names.size());
    for (size_t i = 0; i < names.size(); ++i) {
        const size_t place = PlaceOf(names[i]);
        if (place < members.size()) {
            // Names a, b, a with values 1, 2, 3 give a = 3, b = 2.
            members[place].value = std::move(values[i]);
        } else {
            Append(std::move(names[i]), std::move(values[i]));
        }
    }
}

const Value* ValueMap::Find(const ShortText& name) const {
    const size_t place = PlaceOf(name);
    return place < members.size() ? &members[place].value : nullptr;
}

const Value& ValueMap::Get(const ShortText& name) const {
    // Static, so that the returned reference stays valid after the call.
    static const Value none;
    const Value* found = Find(name);
    return found != nullptr ? *found : none;
}

Value& ValueMap::Set(ShortText name, Value value) {
    const size_t place = PlaceOf(name);
    if (place < members.size()) return members[place].value = std::move(value);
    return Append(std::move(name), std::move(value));
}

// The name must not be in the map yet. Callers run PlaceOf first, which also leaves room in the
// index.
Value& ValueMap::Append(ShortText&& name, Value&& value) {
    Member& member = members.emplace_back(std::move(name), std::move(value));
    // The new size is the new member's place plus 1, which is what the index stores.
    if (!index.empty()) IndexSlot(member.name) = static_cast<uint32_t>(members.size());
    return member.value;
}

bool ValueMap::Remove(const ShortText& name) {
    const size_t place = PlaceOf(name);
    if (place == members.size()) return false;
    members.erase(members.begin() + static_cast<std::ptrdiff_t>(place));
    // Erasing moves later members down by one, which makes their stored places wrong.
    index.clear();
    return true;
}

void ValueMap::Clear() {
    members.clear();
    index.clear();
}

bool operator==(const ValueMap& a, const ValueMap& b) {
    if (a.Count() != b.Count()) return false;
    // Names are unique, so with equal counts it is enough to search in one direction.
    return std::ranges::all_of(a, [&](const ValueMap::Member& member) {
        const Value* other = b.Find(member.name);
        return other != nullptr && *other == member.value;
    });
}

size_t ValueMap::PlaceOf(const ShortText& name) const {
    if (members.size() > MostWithoutIndex) {
        // Also true for an empty index. With 128 slots, it is rebuilt once there are 65 members.
        if (index.size() < 2 * members.size()) MakeIndex();
        const uint32_t found = IndexSlot(name);
        return found != 0 ? found - 1 : members.size();
    }
    size_t place = 0;
    while (place < members.size() && members[place].name != name) ++place;
    return place;
}

void ValueMap::MakeIndex() const {
    // 17 members need 68 slots, rounded up to 128. IndexSlot needs the power of two for its mask.
    index.assign(std::bit_ceil(4 * members.size()), 0);
    for (size_t i = 0; i < members.size(); ++i) IndexSlot(members[i].name) = static_cast<uint32_t>(i + 1);
}

// The slot that holds the name's place, or the free one where it belongs.
uint32_t& ValueMap::IndexSlot(const ShortText& name) const {
    const size_t mask = index.size() - 1;
    // Collisions move on to the next slot and wrap around at the end. The search stops because the
    // index keeps free slots.
    size_t slot = std::hash<std::string_view>()(name) & mask;
    while (index[slot] != 0 && members[index[slot] - 1].name != name) slot = (slot + 1) & mask;
    return index[slot];
}

}  // namespace Engine
