#pragma once

#include <initializer_list>
#include <map>

#include "engine/assets/Asset.h"
#include "engine/events/Event.h"

namespace Engine {

struct AssetEntry;

/// The asset store. It loads each asset on first request and keeps it.
///
/// An asset's id is its path in a content folder: "views/bakery" is views/bakery.json. Other file types keep their
/// extension: "sounds/click.ogg".
class Assets {
public:
    /// Sets the content folders, separated by colons. The first folder that has a file wins.
    static void SetFolders(std::string_view folders);

    /// Loads an asset and its dependencies; "atlas/town#bakery" names a part. Returns none if the asset is missing or
    /// of another class.
    template<class T>
    static Ref<T> Get(std::string_view id) {
        return Type::Cast<T>(Load(id));
    }
    /// Returns all assets of class T in a folder and its subfolders, sorted by id.
    template<class T>
    static std::vector<Ref<T>> GetAll(std::string_view folder) {
        std::vector<Ref<T>> all;
        for (const std::string& id : List(folder)) {
            if (const Ref<T> asset = Get<T>(id)) all.push_back(asset);
        }
        return all;
    }
    /// Stores an asset created in code under `id`, replacing any earlier one.
    template<class T>
    static T& Add(std::string id, Owned<T> asset) {
        return static_cast<T&>(AddAny(std::move(id), std::move(asset)));
    }
    /// Destroys the asset. References to it become none, and the next Get reloads it.
    static void Unload(std::string_view id);

    /// Makes files with these extensions load as T, which must be constructible from a path. Call it where T is
    /// registered.
    template<class T>
    static void RegisterFiles(std::initializer_list<std::string_view> endings) {
        for (const std::string_view ending : endings) {
            RegisterFiles(ending, [](const std::string& path) -> Asset* { return new T(path); });
        }
    }

    static StaticEvent<Asset&> OnLoaded;
    /// Raised with the id of a deliverable asset that is needed but absent: loaded content refers to its parts, or one
    /// of its sprites is to be drawn. Raised once, in the hand-over step. Delivering the asset fills those parts.
    static StaticEvent<const std::string&> OnMissing;

    /// Returns the path of an asset's file relative to a content folder.
    static std::string FileName(std::string_view id);
    /// Loads all content and returns one line for each error found.
    static std::vector<std::string> CheckContent();
    /// Logs a content error, once per distinct message.
    static void Report(std::string mistake);

private:
    friend class ContentLoad;
    friend class ContentHold;
    friend class Delivery;
    friend class FrameLoop;
    friend class Sprite;

    using MakeFromFile = Asset* (*)(const std::string& path);
    static std::map<std::string, MakeFromFile, std::less<>>& Makers();
    static void RegisterFiles(std::string_view ending, MakeFromFile make) { Makers().emplace(ending, make); }
    /// Returns the factory for this file type, or null for a JSON file.
    static MakeFromFile MakerOf(std::string_view id);

    static Asset* Load(std::string_view id);
    static std::vector<std::string> List(std::string_view folder);
    static Asset& AddAny(std::string id, Owned<Asset> asset);

    /// Returns null if the id has no entry yet.
    static AssetEntry* Find(std::string_view id);
    static AssetEntry& FindOrAdd(std::string_view id);
    /// Stores the asset in its entry. Its fields may not be filled yet.
    static void Adopt(AssetEntry& entry, Owned<Asset> asset);
    static void Announce(AssetEntry& entry);
    /// Returns a placeholder for a part of an asset that hasn't been delivered yet, or null if none can be made.
    static Asset* StandInFor(AssetEntry& entry, std::string_view part, const Type& wanted);
    static void MakeStandIn(AssetEntry& entry);
    /// Raises OnMissing if `part` belongs to an absent asset that hasn't been requested yet.
    static void AskFor(const Asset& part);
    /// All delivered content that is loaded.
    static std::vector<AssetEntry*> Delivered();
    /// Unloads a delivered asset. Its parts stay alive for those who refer to them and are refilled on the next
    /// delivery.
    static void UnloadDelivered(AssetEntry& entry);

    /// Returns the path of the asset's file, or an empty string if there is none.
    static std::string PathOf(std::string_view id);

    static void Reset();
};

}  // namespace Engine
