/*
 * Hashes the bytes in one call and prints each digest byte as two digits, so 10 becomes "0a".
 */
#include "engine/text/Digest.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace Engine {

std::string Sha256(std::string_view bytes) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

}  // namespace Engine
