/*
 * Converts text and bytes for hashing, transfer and display. The functions don't depend on each
 * other and share no state. OpenSSL computes MD5 and Base64 into buffers that must be sized
 * beforehand.
 */
#include "core/data/StringUtils.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <charconv>
#include <iterator>

#include "engine/text/Utf8.h"
#include "engine/time/WallClock.h"

namespace Tolvar::SDK {

namespace {

// Covers ASCII only, whatever the locale, so the bytes of longer UTF-8 characters don't count as
// letters.
constexpr bool IsLetterOrDigit(char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9');
}

auto* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const auto* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

}  // namespace

std::string StringUtils::Md5Sum(std::string_view text, std::string_view salt) {
    const std::string salted = std::string(text).append(salt);
    unsigned char digest[16];
    EVP_Digest(salted.data(), salted.size(), digest, nullptr, EVP_md5(), nullptr);
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::string StringUtils::Encode(std::string_view bytes) {
    // Each started group of three bytes takes four characters: 4 bytes give (4 + 2) / 3 * 4 = 8.
    // EVP_EncodeBlock also writes a zero after them, which falls on the string's own terminator.
    std::string base64((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(Bytes(base64), Bytes(bytes), static_cast<int>(bytes.size()));
    return base64;
}

std::string StringUtils::Decode(std::string_view base64) {
    std::string letters;
    letters.reserve(base64.size() + 3);
    std::ranges::copy_if(base64, std::back_inserter(letters),
                         [](char letter) { return IsLetterOrDigit(letter) || letter == '+' || letter == '/'; });
    // The "=" signs are gone, so the letters alone give the size: 6 letters hold 6 * 3 / 4 = 4
    // bytes. EVP_DecodeBlock needs groups of four, so they are padded to 8, and the resulting 6
    // bytes are cut back to 4.
    const size_t size = letters.size() * 3 / 4;
    letters.resize((letters.size() + 3) / 4 * 4, 'A');
    std::string bytes(letters.size() / 4 * 3, '\0');
    EVP_DecodeBlock(Bytes(bytes), Bytes(std::string_view(letters)), static_cast<int>(letters.size()));
    bytes.resize(size);
    return bytes;
}

std::string StringUtils::EscapeURL(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        if (IsLetterOrDigit(letter) || std::string_view("-._~").find(letter) != std::string_view::npos) {
            escaped += letter;
        } else {
            fmt::format_to(std::back_inserter(escaped), "%{:02X}", static_cast<unsigned char>(letter));
        }
    }
    return escaped;
}

std::string StringUtils::FixSlashes(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return path;
}

std::string StringUtils::ColorDigits(Color color) {
    const Color8 bytes = ToColor8(color);
    return fmt::format("{:02X}{:02X}{:02X}", bytes.r, bytes.g, bytes.b);
}

std::string StringUtils::formatPrice(int32_t price) {
    std::string text = std::to_string(price);
    // Works from the right, so that an insertion doesn't shift the places still to come: "3004050"
    // gets a space at 4, then at 1.
    for (size_t place = text.size(); place > 3;) text.insert(place -= 3, 1, ' ');
    return text;
}

std::string StringUtils::UnicodeToCharacter(std::string_view text) {
    if (text.find("\\u") == std::string_view::npos) return std::string(text);
    // The escapes are UTF-16 units, so two of them may form one character.
    std::u16string units;
    size_t copied = 0;
    for (size_t at = 0; at + 6 <= text.size(); ++at) {
        if (text[at] != '\\' || (text[at + 1] != 'u' && text[at + 1] != 'U')) continue;
        const char* const digits = text.data() + at + 2;
        uint16_t unit = 0;
        // With fewer than four digits `copied` stays put, so the sequence is kept as ordinary
        // text.
        if (std::from_chars(digits, digits + 4, unit, 16).ptr != digits + 4) continue;
        // The text before the escape goes through UTF-16 too, which keeps the order and leaves the
        // two halves of a pair side by side.
        units += Utf8::ToUtf16(text.substr(copied, at - copied)) + static_cast<char16_t>(unit);
        copied = at + 6;
    }
    return Utf8::FromUtf16(units).append(text.substr(copied));
}

std::string StringUtils::time() { return std::to_string(WallClock::Now().Local().Seconds()); }

}  // namespace Tolvar::SDK
