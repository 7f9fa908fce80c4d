/*
 * Orders two strings by walking both at once, one ranked letter at a time. CompareText takes a
 * rank from NextRank for each side, and the first unequal letter decides at once. The first accent
 * difference and the first capital difference are kept until both texts end together, then apply
 * in that order.
 */
#include "engine/text/TextOrder.h"

#include "engine/text/Utf8.h"

#include <utf8proc.h>

namespace Engine {

namespace {

/// The primary, secondary and tertiary sort weights of a character.
struct Rank {
    uint32_t letter = 0, accent = 0, capital = 0;
};

// Code points stay below 1 << 21, so adding one never reaches the next group, and 0 stays free to
// mark the end.
enum Group : uint32_t { Sign = 1u << 24, Digit = 2u << 24, Letter = 3u << 24 };

Group GroupOf(utf8proc_int32_t letter) {
    const auto category = utf8proc_category(letter);
    if (category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_LO) return Letter;
    return category == UTF8PROC_CATEGORY_ND ? Digit : Sign;
}

bool IsPassedOver(char32_t letter) {
    return letter == '-' || letter == '\'' || (letter >= 0x2010 && letter <= 0x2015) || letter == 0x2019;
}

/// The next ranked letter with the accents that follow it; all 0 at the end.
Rank NextRank(std::string_view text, size_t& at) {
    // Decomposed, it would become и with a breve and rank as an accented и.
    constexpr char32_t ShortI = U'й';  // a letter of its own, though it is written as an accented one
    Rank rank;
    while (at < text.size()) {
        size_t next = at;
        const char32_t letter = Utf8::Next(text, next);
        const auto lower = utf8proc_tolower(static_cast<utf8proc_int32_t>(letter));
        utf8proc_int32_t parts[4] = {lower};
        int boundary = 0;
        const auto count =
            lower == ShortI ? 1 : utf8proc_decompose_char(lower, parts, 4, UTF8PROC_DECOMPOSE, &boundary);
        const bool isAccent = utf8proc_category(parts[0]) == UTF8PROC_CATEGORY_MN;
        if (isAccent && rank.letter != 0) {
            // A separate mark gives the same number as a composed letter: e followed by U+0301
            // yields 0 * 31 + 0x301, just like é.
            rank.accent = rank.accent * 31 + static_cast<uint32_t>(parts[0]);
        } else if (!isAccent && !IsPassedOver(letter)) {
            // `at` still points to this letter, so the next call starts with it.
            if (rank.letter != 0) break;
            rank.letter = GroupOf(parts[0]) + static_cast<uint32_t>(parts[0]);
            rank.accent = count > 1 ? static_cast<uint32_t>(parts[1]) : 0;
            rank.capital = static_cast<char32_t>(lower) != letter;
        }
        at = next;
    }
    return rank;
}

int Compare(uint32_t a, uint32_t b) { return a < b ? -1 : a > b; }

}  // namespace

int CompareText(std::string_view a, std::string_view b) {
    int accents = 0, capitals = 0;
    for (size_t atA = 0, atB = 0;;) {
        const Rank rankA = NextRank(a, atA), rankB = NextRank(b, atB);
        if (rankA.letter != rankB.letter) return Compare(rankA.letter, rankB.letter);
        if (rankA.letter == 0) break;
        if (accents == 0) accents = Compare(rankA.accent, rankB.accent);
        if (capitals == 0) capitals = Compare(rankA.capital, rankB.capital);
    }
    if (accents != 0) return accents;
    // "co-op" and "coop" have equal ranks throughout; the bytes then put the hyphen (0x2D) before
    // the o.
    return capitals != 0 ? capitals : a.compare(b);
}

}  // namespace Engine
