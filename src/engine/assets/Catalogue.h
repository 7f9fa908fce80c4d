#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/Type.h"

namespace Engine {

/// What can be delivered: the files that catalogue.json lists in the folder from which content comes. Downloaded ones
/// are kept in another folder, under their digests: a file there is whole, and of this version.
class Catalogue {
public:
    struct File {
        static void Describe(TypeBuilder<File>& type);

        std::string id;
        std::vector<std::string> labels;  // keys that mean this file together with others
        std::vector<std::string> needs;   // ids of others that it refers to
        uint64_t size = 0;
        std::string digest;  // SHA-256 in hexadecimal digits
    };

    /// False, and a line in the log, when there is no usable catalogue.
    static bool Open(std::string offered, std::string downloaded);

    /// Null when there is none.
    static const File* Find(std::string_view id);
    /// The files under a label, or the one with an id.
    static std::vector<const File*> FindAll(std::string_view key);

    static std::string SourceOf(const File& file);
    static std::string TargetOf(const File& file);
    /// Where the file with an id lies once it is downloaded; empty before.
    static std::string PathOf(std::string_view id);

    static void Reset();
};

}  // namespace Engine
