/*
 * Carries a request through up to three stages: finding the files behind its keys, fetching the
 * missing ones and loading the assets. Each call of Advance does a small piece of the current
 * stage, and GoOn moves to the next one or ends the request at its goal, so LookUp, Download and
 * Load differ only in where they stop. FindFiles fills locations and sets up the transfer that
 * FetchFiles drives; LoadNext then works through locations in order.
 */
#include "engine/assets/Delivery.h"

#include <algorithm>

#include "engine/assets/AssetEntry.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/log/Log.h"

namespace Engine {

Shared<Delivery> Delivery::Ask(Keys keys, Stage goal, Action<Asset&> onEach) {
    auto asked = MakeShared<Delivery>();
    asked->keys = std::move(keys);
    asked->goal = goal;
    asked->onEach = std::move(onEach);
    asked->Begin();
    return asked;
}

Shared<Delivery> Delivery::LookUp(Keys keys) { return Ask(std::move(keys), Stage::Locations); }

Shared<Delivery> Delivery::Download(Keys keys) { return Ask(std::move(keys), Stage::Files); }

Shared<Delivery> Delivery::Load(Keys keys, Action<Asset&> onEach) {
    return Ask(std::move(keys), Stage::Assets, std::move(onEach));
}

void Delivery::Release() {
    isReleased = true;
    // While the request is open, the hold is still needed by the load, so End drops it later.
    if (status != Status::Open) hold = {};
}

double Delivery::Progress() const {
    if (IsOver()) return 1;
    const double fetched = transfer ? transfer->Progress() : 0;
    if (goal != Stage::Assets) return fetched;
    const double done = static_cast<double>(loaded.size()) + (load ? load->Progress() : 0);
    const double share = locations.empty() ? 0 : done / static_cast<double>(locations.size());
    // Fetching and loading count half each if there was something to fetch. With everything
    // fetched, 1 of 4 assets loaded and the next half done, share is 1.5 / 4 = 0.375 and the
    // result 0.6875.
    return downloadSize > 0 ? (fetched + share) / 2 : share;
}

BackgroundLoad::State Delivery::Advance() {
    switch (stage) {
        case Stage::Locations:
            return FindFiles();
        case Stage::Files:
            return FetchFiles();
        case Stage::Assets:
            return LoadNext();
    }
}

BackgroundLoad::State Delivery::GoOn() {
    if (stage == goal) return End(Status::Succeeded);
    stage = stage == Stage::Locations ? Stage::Files : Stage::Assets;
    return State::Working;
}

BackgroundLoad::State Delivery::End(Status how) {
    status = how;
    // Lets go of whatever the callback has captured, even if the request itself is kept.
    onEach = {};
    if (isReleased) hold = {};
    return State::Over;
}

// A request for shipped assets never waits for the network.
bool Delivery::WaitsForCatalogue() {
    const auto isShipped = [](const std::string& key) { return key.empty() || !Assets::PathOf(key).empty(); };
    if (!Catalogue::IsRemote() || std::ranges::all_of(keys, isShipped)) return false;
    const auto isKnown = [&](const std::string& key) { return isShipped(key) || !Catalogue::FindAll(key).empty(); };
    // The exchange allows one retry per request at most, and only if a key is unknown so far.
    if (!std::exchange(hasAskedCatalogue, true) && !std::ranges::all_of(keys, isKnown)) Catalogue::RetryIfFailed();
    return Catalogue::IsFetching();
}

BackgroundLoad::State Delivery::FindFiles() {
    if (WaitsForCatalogue()) return State::Waiting;
    std::vector<const Catalogue::File*> files;
    const auto add = [&](const Catalogue::File* file) {
        if (file != nullptr && std::ranges::find(files, file) == files.end()) files.push_back(file);
    };
    for (const std::string& key : keys) {
        if (key.empty()) continue;
        if (!Assets::PathOf(key).empty()) {
            locations.push_back(key);
            continue;
        }
        const std::vector<const Catalogue::File*> found = Catalogue::FindAll(key);
        if (found.empty()) {
            error = Catalogue::Error();
            if (error.empty()) error = fmt::format("there is no content under the key {}", key);
            return End(Status::Failed);
        }
        std::ranges::for_each(found, add);
    }
    // Only direct matches become locations. Dependencies are added afterwards, so they are
    // downloaded but neither listed nor loaded on their own.
    for (const Catalogue::File* file : files) locations.push_back(file->id);

    // Loop by index, because dependencies are appended to the list.
    for (size_t i = 0; i < files.size(); ++i) {
        // Growing the list is harmless here, since needs belongs to the catalogue's file and not
        // to the vector. Files already listed are skipped, so two that need each other don't loop
        // forever.
        for (const std::string& id : files[i]->needs) add(Catalogue::Find(id));
    }
    std::vector<FileTransfer::File> missing;
    for (const Catalogue::File* file : files) {
        if (!Catalogue::PathOf(file->id).empty()) continue;
        downloadSize += file->size;
        missing.push_back({Catalogue::SourceOf(*file), Catalogue::TargetOf(*file), file->size, file->digest});
    }
    // LookUp needs just the size, so it sets up no transfer.
    if (goal != Stage::Locations && !missing.empty()) transfer.emplace(std::move(missing));
    return GoOn();
}

BackgroundLoad::State Delivery::FetchFiles() {
    if (transfer) {
        if (transfer->Advance()) return State::Waiting;
        error = transfer->Error();
        if (!error.empty()) return End(Status::Failed);
    }
    return GoOn();
}

BackgroundLoad::State Delivery::LoadNext() {
    // The size of loaded is also the index of the next location. One failed asset fails the
    // request, but only after the others have had their turn.
    if (loaded.size() == locations.size()) return End(error.empty() ? Status::Succeeded : Status::Failed);
    const std::string& id = locations[loaded.size()];
    if (!load) {
        load.emplace();
        loading = load->Start(id, ContentLoad::Source::Delivered);
        if (loading != nullptr) hold.Add(*loading);
        return State::Working;
    }
    if (load->Step()) return State::Working;
    load.reset();
    Asset* const asset = loading != nullptr ? loading->asset.Get() : nullptr;
    // A failed asset takes a place as well; without it, the same location would be tried again and
    // again.
    loaded.emplace_back(asset);
    if (asset == nullptr) {
        error = fmt::format("{} can't be loaded", id);
        return State::Working;
    }
    if (onEach) Guard(asset, [&] { onEach(*asset); });
    return State::Working;
}

}  // namespace Engine
