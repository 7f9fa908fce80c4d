#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine {

namespace Detail {

// The numbers that may have members, for the compiler to name.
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

/// What the engine knows of a C++ enumeration: the names and numbers of its members. Nobody writes them down again: the
/// compiler tells them, for numbers from -8 to 255 and all single bits.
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
    /// By number.
    const std::vector<Member>& Members() const { return members; }
    bool IsSigned() const { return isSigned; }
    /// Empty for a number without a member.
    std::string_view NameOf(int64_t number) const;
    /// By the exact name.
    std::optional<int64_t> Find(std::string_view memberName) const;
    /// By name, by a number in digits, or by several names with commas between them, whose bits are joined.
    std::optional<int64_t> Parse(std::string_view text) const;
    /// Whether its C++ type can hold the number, with a member of that number or without.
    bool CanHold(int64_t number) const { return FitsInto(number, size, isSigned); }
    /// The same for any integer type.
    static bool FitsInto(int64_t number, size_t size, bool isSigned);

private:
    template<class E>
    static constexpr bool HasSign = std::is_signed_v<std::underlying_type_t<E>>;

    // One function for all members: the compiler writes them into its name, which costs next to nothing.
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
