#pragma once

/// Helpers for UTF-16 surrogate pairs, which encode code points above U+FFFF.
namespace Engine::Utf16 {

constexpr bool IsHighHalf(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool IsLowHalf(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
constexpr char32_t HighHalf(char32_t letter) { return 0xD7C0 + (letter >> 10); }
constexpr char32_t LowHalf(char32_t letter) { return 0xDC00 + (letter & 0x3FF); }
constexpr char32_t Join(char32_t high, char32_t low) { return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00); }

}  // namespace Engine::Utf16
