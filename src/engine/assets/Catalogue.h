#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/Type.h"

namespace Engine {

/// The list of deliverable files, read from catalogue.json in the source folder. Downloads are stored in another folder
/// under their digests, so a file found there is complete and current.
class Catalogue {
public:
    struct File {
        static void Describe(TypeBuilder<File>& type);

        std::string id;
        std::vector<std::string> labels;  // keys that select this file as part of a group
        std::vector<std::string> needs;   // ids of others that it refers to
        uint64_t size = 0;
        std::string digest;  // SHA-256 in hexadecimal digits
    };

    /// Reads the catalogue. Logs the reason and returns false if it is missing or unusable.
    static bool Open(std::string offered, std::string downloaded);

    /// Returns null if there is none.
    static const File* Find(std::string_view id);
    /// The files under a label, or the one with an id.
    static std::vector<const File*> FindAll(std::string_view key);

    static std::string SourceOf(const File& file);
    static std::string TargetOf(const File& file);
    /// Returns the local path of a downloaded file, or an empty string if it isn't downloaded.
    static std::string PathOf(std::string_view id);

    static void Reset();
};

}  // namespace Engine
