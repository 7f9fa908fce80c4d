/*
 * Implements the traditional ZIP password cipher. The password and then each plain byte advance
 * the keys, so text must be processed in order, and decrypting needs a new object with the same
 * password.
 */
#include "player/archive/ZipCipher.h"

#include <zlib.h>

namespace Tolvar::SDK {

namespace {

uint32_t Crc(uint32_t before, uint32_t byte) { return get_crc_table()[(before ^ byte) & 0xFF] ^ (before >> 8); }

}  // namespace

ZipCipher::ZipCipher(std::string_view password) {
    for (const char letter : password) Turn(letter);
}

void ZipCipher::Encrypt(std::string& text) {
    for (char& letter : text) {
        const char plain = letter;
        letter ^= Mask();
        // The keys advance with the plain byte, since Decrypt can only follow with that one.
        Turn(plain);
    }
}

void ZipCipher::Decrypt(std::string& text) {
    for (char& letter : text) {
        letter ^= Mask();
        Turn(letter);
    }
}

char ZipCipher::Mask() const {
    const uint32_t odd = keys[2] | 2;
    return static_cast<char>(odd * (odd ^ 1) >> 8);
}

void ZipCipher::Turn(char plain) {
    keys[0] = Crc(keys[0], static_cast<uint8_t>(plain));
    // Each key builds on the one just updated, so the order matters.
    keys[1] = (keys[1] + (keys[0] & 0xFF)) * 134775813 + 1;
    keys[2] = Crc(keys[2], keys[1] >> 24);
}

}  // namespace Tolvar::SDK
