#pragma once

#include <optional>

#include "engine/assets/Asset.h"
#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/ContentHold.h"
#include "engine/assets/ContentLoad.h"
#include "engine/assets/FileTransfer.h"
#include "engine/events/Action.h"

namespace Engine {

/// Something asked of content delivery. A key is a label, which means many assets, or the id of one; what ships with
/// the game can be asked for by its id too. The answer comes with the hand-overs of a later frame, never inside the
/// call that asked; routines can wait for it.
class Delivery final : public BackgroundLoad {
public:
    using Keys = std::vector<std::string>;

    /// What is under the keys, and how much of that is still to be downloaded.
    static Shared<Delivery> LookUp(Keys keys);
    static Shared<Delivery> Download(Keys keys);
    /// Downloads what is missing and loads all of it. It stays until all who asked for it have released it, or dropped
    /// what they got here, and nothing in a scene shows it any more.
    static Shared<Delivery> Load(Keys keys, Action<Asset&> onEach = {});

    enum class Status { Open, Succeeded, Failed };
    Status GetStatus() const { return status; }
    /// Why it failed.
    const std::string& Error() const { return error; }
    double Progress() const override;

    /// The ids of all assets under the keys.
    const std::vector<std::string>& Locations() const { return locations; }
    /// In bytes, as it was before a download.
    uint64_t DownloadSize() const { return downloadSize; }
    /// What was loaded, as far as it still exists.
    const std::vector<Ref<Asset>>& Loaded() const { return loaded; }
    void Release();

private:
    enum class Stage { Locations, Files, Assets };

    static Shared<Delivery> Ask(Keys keys, Stage goal, Action<Asset&> onEach = {});
    State Advance() override;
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
    bool isReleased = false;
};

}  // namespace Engine
