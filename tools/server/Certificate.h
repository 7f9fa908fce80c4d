#pragma once

#include <filesystem>
#include <string>

namespace Server {

/// Makes a self-signed certificate for the loopback address and `host`, with its private key, unless the files already
/// hold one for `host` that hasn't expired. Throws if they can't be written.
void ProvideCertificate(const std::filesystem::path& certificateFile, const std::filesystem::path& keyFile,
                        const std::string& host);

}  // namespace Server
