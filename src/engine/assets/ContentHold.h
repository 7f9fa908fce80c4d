#pragma once

#include <vector>

namespace Engine {

struct AssetEntry;

/// Keeps delivered content loaded, with all that it refers to. What ships with the game stays anyway.
class ContentHold {
public:
    ContentHold() = default;
    ContentHold(ContentHold&& other) noexcept;
    ContentHold& operator=(ContentHold other) noexcept;
    ~ContentHold();

    void Add(AssetEntry& asset);

    /// Unloads what nobody holds any more, unless something in a scene still shows it: then it goes after that.
    static void UnloadUnused();
    static void Reset();

private:
    std::vector<AssetEntry*> held;
};

}  // namespace Engine
