#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tolvar::SDK {

/// ZipCrypto, the traditional zip encryption. Any archiver supports it, but it is weak and only deters casual editing.
class ZipCipher {
public:
    explicit ZipCipher(std::string_view password);

    /// Encrypts in place. This is a stream cipher, so consecutive chunks must be passed in order.
    void Encrypt(std::string& text);
    void Decrypt(std::string& text);

private:
    char Mask() const;
    void Turn(char plain);

    uint32_t keys[3] = {0x12345678, 0x23456789, 0x34567890};
};

}  // namespace Tolvar::SDK
