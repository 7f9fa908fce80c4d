#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace Engine {

/// An immutable 16-byte string. Up to 15 bytes are stored inline, which covers nearly all strings in data files; longer
/// ones are allocated.
class ShortText {
public:
    ShortText() = default;
    ShortText(std::string_view text) {
        if (text.size() > Last) {
            StoreLong(text);
        } else {
            text.copy(letters, text.size());  // not memcpy, because an empty view may be null
            letters[Last] = static_cast<char>(text.size());
        }
    }
    ShortText(const std::string& text) : ShortText(std::string_view(text)) {}
    ShortText(const char* text) : ShortText(std::string_view(text)) {}
    ShortText(const ShortText& other) : ShortText(other.View()) {}
    ShortText(ShortText&& other) noexcept {
        std::memcpy(letters, other.letters, sizeof(letters));
        other.letters[Last] = 0;
    }
    ShortText& operator=(ShortText other) noexcept {
        std::swap(letters, other.letters);
        return *this;
    }
    ~ShortText() {
        if (letters[Last] == IsLong) delete[] Long().data();
    }

    std::string_view View() const {
        return letters[Last] == IsLong ? Long() : std::string_view(letters, static_cast<size_t>(letters[Last]));
    }
    operator std::string_view() const { return View(); }
    std::string ToString() const { return std::string(View()); }

    friend bool operator==(const ShortText& a, const ShortText& b) {
        if (std::memcmp(a.letters, b.letters, sizeof(letters)) == 0) return true;
        return a.letters[Last] == IsLong && b.letters[Last] == IsLong && a.Long() == b.Long();
    }

private:
    static constexpr size_t Last = 15;  // the index of the byte that holds the length or IsLong
    static constexpr char IsLong = 127;

    void StoreLong(std::string_view text) {
        const auto size = static_cast<uint32_t>(text.size());
        auto* copy = new char[size];
        std::memcpy(copy, text.data(), size);
        std::memcpy(letters, &copy, sizeof(copy));
        std::memcpy(letters + sizeof(copy), &size, sizeof(size));
        letters[Last] = IsLong;
    }
    std::string_view Long() const {
        const char* text;
        uint32_t size;
        std::memcpy(&text, letters, sizeof(text));
        std::memcpy(&size, letters + sizeof(text), sizeof(size));
        return {text, size};
    }

    alignas(8) char letters[Last + 1] = {};  // zero-padded, so that strings compare as one block
};

}  // namespace Engine
