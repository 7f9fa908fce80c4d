#include "engine/assets/Assets.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/ContentFile.h"
#include "engine/assets/ContentHold.h"
#include "engine/assets/ContentLoad.h"
#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "engine/text/Split.h"

namespace Engine {

namespace {

constexpr std::string_view ValuesEnding = ".json";
constexpr std::string_view Sources = "art/";  // the inputs of the content build

struct State {
    std::vector<std::string> folders;
    std::map<std::string, AssetEntry, std::less<>> entries;
    std::vector<std::string> mistakes;
};

State& The() {
    static auto* state = new State;
    return *state;
}

std::string_view EndingOf(std::string_view id) {
    const size_t point = id.rfind('.'), slash = id.rfind('/');
    return point == std::string_view::npos || (slash != std::string_view::npos && point < slash) ? ""
                                                                                                 : id.substr(point);
}

}  // namespace

constinit StaticEvent<Asset&> Assets::OnLoaded;
constinit StaticEvent<const std::string&> Assets::OnMissing;

// Files ---------------------------------------------------------------------------------------------------------------

void Assets::SetFolders(std::string_view folders) {
    The().folders.clear();
    while (!folders.empty()) {
        const auto [first, others] = SplitAt(folders, ':');
        The().folders.emplace_back(first);
        folders = others;
    }
}

std::map<std::string, Assets::MakeFromFile, std::less<>>& Assets::Makers() {
    static auto* makers = new std::map<std::string, MakeFromFile, std::less<>>;
    return *makers;
}

Assets::MakeFromFile Assets::MakerOf(std::string_view id) {
    const auto found = Makers().find(EndingOf(id));
    return found != Makers().end() ? found->second : nullptr;
}

std::string Assets::FileName(std::string_view id) {
    return std::string(id).append(MakerOf(id) == nullptr ? ValuesEnding : "");
}

std::string Assets::PathOf(std::string_view id) {
    for (const std::string& folder : The().folders) {
        std::string path = folder + '/' + FileName(id);
        if (Files::Exists(path)) return path;
    }
    return {};
}

std::vector<std::string> Assets::List(std::string_view folder) {
    namespace fs = std::filesystem;
    std::vector<std::string> ids;
    for (const std::string& top : The().folders) {
        std::error_code error;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(fs::path(top) / folder, error)) {
            std::string id = entry.path().lexically_relative(top).generic_string();
            const bool hasValues = id.ends_with(ValuesEnding);
            const bool isFragment = entry.path().parent_path().extension() == ContentFile::FragmentsEnding;
            if (isFragment || id.starts_with(Sources) || (!hasValues && MakerOf(id) == nullptr)) continue;
            if (hasValues) id.resize(id.size() - ValuesEnding.size());
            ids.push_back(std::move(id));
        }
    }
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    return ids;
}

// The store -----------------------------------------------------------------------------------------------------------

Asset* Assets::Load(std::string_view id) {
    const auto [whole, part] = SplitAt(id, '#');
    AssetEntry* entry = Find(whole);
    if (entry == nullptr || !entry->asset) {
        ContentLoad load;
        entry = load.Start(whole);
        load.Finish();
    } else if (entry->load != nullptr) {
        entry->load->Finish();
    }
    if (entry == nullptr || !entry->asset) return nullptr;
    return whole.size() < id.size() ? entry->asset->FindPart(part).Get() : entry->asset.Get();
}

Asset& Assets::AddAny(std::string id, Owned<Asset> asset) {
    AssetEntry& entry = FindOrAdd(id);
    Adopt(entry, std::move(asset));
    Announce(entry);
    return *entry.asset;
}

void Assets::Unload(std::string_view id) {
    AssetEntry* const entry = Find(id);
    if (entry == nullptr) return;
    if (entry->load != nullptr) entry->load->Finish();
    entry->asset = {};
}

AssetEntry* Assets::Find(std::string_view id) {
    const auto found = The().entries.find(id);
    return found != The().entries.end() ? &found->second : nullptr;
}

AssetEntry& Assets::FindOrAdd(std::string_view id) {
    if (AssetEntry* const known = Find(id)) return *known;
    AssetEntry& added = The().entries[std::string(id)];
    added.id = id;
    return added;
}

void Assets::Adopt(AssetEntry& entry, Owned<Asset> asset) {
    entry.asset = std::move(asset);
    entry.asset->assetId = entry.id;
    const std::string_view name = std::string_view(entry.id).substr(entry.id.rfind('/') + 1);
    entry.asset->SetName(std::string(name.substr(0, MakerOf(name) != nullptr ? name.rfind('.') : name.size())));
    if (entry.standIn) entry.asset->parts = std::move(entry.standIn->parts);
    entry.standIn = {};
    entry.isAskedFor = false;
}

void Assets::Announce(AssetEntry& entry) {
    if (!entry.asset) return;
    Asset& asset = *entry.asset;
    for (const Owned<Asset>& part : asset.Parts()) Guard(part.Get(), [&] { part->OnLoaded(); });
    Guard(&asset, [&] { asset.OnLoaded(); });
    Guard(&asset, [&] { OnLoaded.Raise(asset); });
}

Asset* Assets::StandInFor(AssetEntry& entry, std::string_view part, const Type& wanted) {
    if (!wanted.Is(Type::Of<Asset>()) || wanted.IsAbstract()) return nullptr;
    if (!entry.standIn) MakeStandIn(entry);
    return &entry.standIn->AddPart(part, wanted);
}

void Assets::MakeStandIn(AssetEntry& entry) {
    entry.standIn = MakeOwned<Asset>();
    entry.standIn->assetId = entry.id;
    if (entry.asset) entry.standIn->parts = std::move(entry.asset->parts);
}

// The caller may be drawing or loading, so the request is deferred.
void Assets::AskFor(const Asset& part) {
    const std::string_view id = part.AssetId();
    AssetEntry* const entry = Find(id.substr(0, id.find('#')));
    if (entry == nullptr || !entry->standIn || entry->isAskedFor) return;
    entry->isAskedFor = true;
    Application::Post([entry] {
        if (entry->isAskedFor) OnMissing.Raise(entry->id);
    });
}

std::vector<AssetEntry*> Assets::Delivered() {
    std::vector<AssetEntry*> delivered;
    for (auto& [id, entry] : The().entries) {
        if (entry.isDelivered && entry.asset) delivered.push_back(&entry);
    }
    return delivered;
}

void Assets::UnloadDelivered(AssetEntry& entry) {
    MakeStandIn(entry);
    entry.asset = {};
    entry.uses.clear();
}

void Assets::Report(std::string mistake) {
    std::vector<std::string>& mistakes = The().mistakes;
    if (std::ranges::find(mistakes, mistake) != mistakes.end()) return;
    Log::Error("{}", mistake);
    mistakes.push_back(std::move(mistake));
}

std::vector<std::string> Assets::CheckContent() {
    for (const std::string& id : List("")) Load(id);
    return The().mistakes;
}

// The entries are kept, because objects that are freed later may still point to them.
void Assets::Reset() {
    BackgroundLoad::Reset();
    ContentHold::Reset();
    Catalogue::Reset();
    State& state = The();
    for (auto& [id, entry] : state.entries) {
        entry.asset = {};
        entry.standIn = {};
        entry.isAskedFor = false;
        entry.uses.clear();
    }
    state.folders.clear();
    state.mistakes.clear();
}

}  // namespace Engine
