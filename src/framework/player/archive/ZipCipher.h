#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tolvar::SDK {

/// The classic encryption of zip archives: any archiver opens them with the password. It keeps the curious out, no
/// more.
class ZipCipher {
public:
    explicit ZipCipher(std::string_view password);

    /// In place. Texts in a row must come in order.
    void Encrypt(std::string& text);
    void Decrypt(std::string& text);

private:
    char Mask() const;
    void Turn(char plain);

    uint32_t keys[3] = {0x12345678, 0x23456789, 0x34567890};
};

}  // namespace Tolvar::SDK
