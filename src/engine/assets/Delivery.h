#pragma once

#include <optional>

#include "engine/assets/Asset.h"
#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/ContentHold.h"
#include "engine/assets/ContentLoad.h"
#include "engine/assets/FileTransfer.h"
#include "engine/events/Action.h"

namespace Engine {

/// A content delivery request. A key is an asset id, including that of a shipped asset, or a label for a group of
/// assets. The result arrives in the hand-over step of a later frame, never synchronously. Routines can await it.
class Delivery final : public BackgroundLoad {
public:
    using Keys = std::vector<std::string>;

    /// Finds the assets that match the keys and the size that remains to be downloaded.
    static Shared<Delivery> LookUp(Keys keys);
    static Shared<Delivery> Download(Keys keys);
    /// Downloads missing files and loads the assets. They stay loaded until every request for them is released or
    /// dropped and no scene shows them.
    static Shared<Delivery> Load(Keys keys, Action<Asset&> onEach = {});

    enum class Status { Open, Succeeded, Failed };
    Status GetStatus() const { return status; }
    /// Returns the reason for a failure.
    const std::string& Error() const { return error; }
    double Progress() const override;

    /// The ids of all assets under the keys.
    const std::vector<std::string>& Locations() const { return locations; }
    /// Returns the number of bytes that were missing before the download.
    uint64_t DownloadSize() const { return downloadSize; }
    /// Returns the loaded assets. References to assets unloaded since then are none.
    const std::vector<Ref<Asset>>& Loaded() const { return loaded; }
    void Release();

private:
    enum class Stage { Locations, Files, Assets };

    static Shared<Delivery> Ask(Keys keys, Stage goal, Action<Asset&> onEach = {});
    State Advance() override;
    bool WaitsForCatalogue();
    State FindFiles();
    State FetchFiles();
    State LoadNext();
    State GoOn();
    State End(Status how);

    Keys keys;
    Stage stage = Stage::Locations, goal = Stage::Locations;
    Action<Asset&> onEach;
    Status status = Status::Open;
    std::string error;
    std::vector<std::string> locations;
    uint64_t downloadSize = 0;
    std::optional<FileTransfer> transfer;
    std::optional<ContentLoad> load;
    AssetEntry* loading = nullptr;
    std::vector<Ref<Asset>> loaded;
    ContentHold hold;
    bool isReleased = false, hasAskedCatalogue = false;
};

}  // namespace Engine
