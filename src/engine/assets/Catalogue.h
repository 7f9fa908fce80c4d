#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/Type.h"

namespace Engine {

/// The list of deliverable files, read from catalogue.json in a folder or at a web address. Downloads are stored in
/// another folder under their digests, so a file found there is complete and current.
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

    /// Reads the catalogue of a folder; logs the reason and returns false if it is missing or unusable. The catalogue
    /// of a web address is fetched in the background instead. Until it arrives, or if it doesn't, the copy from the
    /// last run is used, so downloaded content works offline.
    static bool Open(std::string offered, std::string downloaded);
    /// Reads the catalogue of a folder that was installed with the game. Its files are read in place, not copied.
    static bool OpenInstalled(std::string folder) { return Open(std::move(folder), {}); }

    static bool IsRemote();
    static bool IsFetching();
    /// Requests a remote catalogue again if the last request failed.
    static void RetryIfFailed();
    /// Returns why the catalogue couldn't be fetched or read, or an empty string.
    static const std::string& Error();

    /// Returns null if there is none.
    static const File* Find(std::string_view id);
    /// The files under a label, or the one with an id.
    static std::vector<const File*> FindAll(std::string_view key);
    /// Returns whether the catalogue lists `id`, or may do so once it has arrived.
    static bool MayOffer(std::string_view id);

    static std::string SourceOf(const File& file);
    static std::string TargetOf(const File& file);
    /// Returns the local path of a downloaded file, or an empty string if it isn't downloaded.
    static std::string PathOf(std::string_view id);

    static void Reset();

private:
    static void Fetch();
};

}  // namespace Engine
