#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine {

namespace Detail {

// The candidate values whose enumerator names are obtained from the compiler.
template<int64_t...>
struct Numbers {};
inline constexpr int LowestAsked = -8, HighestInARow = 255, CountAsked = HighestInARow - LowestAsked + 1 + 23;
constexpr int64_t AskedNumber(int index) {
    const int number = LowestAsked + index;
    return number <= HighestInARow ? number : int64_t{1} << (number - HighestInARow + 7);
}
template<int... I>
Numbers<AskedNumber(I)...> GatherNumbers(std::integer_sequence<int, I...>);
using AskedNumbers = decltype(GatherNumbers(std::make_integer_sequence<int, CountAsked>()));

}  // namespace Detail

/// Reflection for a C++ enumeration. Names are obtained from the compiler automatically, for values from -8 to 255 and
/// for all single bits.
class Enumeration {
public:
    struct Member {
        std::string_view name;
        int64_t number;
    };

    template<class E>
    static const Enumeration& Of() {
        static_assert(requires { E{0}; }, "give the enumeration a type: enum class, or enum Name : int");
        static const Enumeration& made = *new Enumeration(NamesOf<E>(Detail::AskedNumbers()), sizeof(E), HasSign<E>);
        return made;
    }

    /// "State", without the class or namespace around it.
    std::string_view Name() const { return name; }
    /// Returns the members, sorted by value.
    const std::vector<Member>& Members() const { return members; }
    bool IsSigned() const { return isSigned; }
    /// Returns the member's name, or an empty string if no member has this value.
    std::string_view NameOf(int64_t number) const;
    /// Returns the value of the member with exactly this name.
    std::optional<int64_t> Find(std::string_view memberName) const;
    /// Parses a name, a decimal number, or comma-separated names whose values are combined with bitwise or.
    std::optional<int64_t> Parse(std::string_view text) const;
    /// Returns whether the underlying type can represent `number`, even if no member has that value.
    bool CanHold(int64_t number) const { return FitsInto(number, size, isSigned); }
    /// Returns whether `number` fits an integer type of `size` bytes.
    static bool FitsInto(int64_t number, size_t size, bool isSigned);

private:
    template<class E>
    static constexpr bool HasSign = std::is_signed_v<std::underlying_type_t<E>>;

    // A single instantiation lists all members in its function signature, which is cheap to compile.
    template<class E, E... Members>
    static const char* Signature() {
        return __PRETTY_FUNCTION__;
    }
    template<class E, int64_t... N>
    static const char* NamesOf(Detail::Numbers<N...>) {
        return Signature<E, static_cast<E>(N)...>();
    }

    Enumeration(std::string_view signature, size_t size, bool isSigned);

    std::string_view name;
    std::vector<Member> members;
    size_t size;
    bool isSigned;
};

}  // namespace Engine
