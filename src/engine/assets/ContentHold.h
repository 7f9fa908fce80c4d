#pragma once

#include <vector>

namespace Engine {

struct AssetEntry;

/// Keeps delivered assets and their dependencies loaded. Assets shipped with the game are never unloaded.
class ContentHold {
public:
    ContentHold() = default;
    ContentHold(ContentHold&& other) noexcept;
    ContentHold& operator=(ContentHold other) noexcept;
    ~ContentHold();

    void Add(AssetEntry& asset);

    /// Unloads assets that nobody holds. One that a scene still shows is unloaded once it is no longer shown.
    static void UnloadUnused();
    static void Reset();

private:
    std::vector<AssetEntry*> held;
};

}  // namespace Engine
