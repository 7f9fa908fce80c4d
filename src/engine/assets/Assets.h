#pragma once

#include <initializer_list>
#include <map>

#include "engine/assets/Asset.h"
#include "engine/events/Event.h"

namespace Engine {

struct AssetEntry;

/// All that content files hold, each loaded when it is first asked for and then kept.
///
/// An asset's id is the path of its file in a content folder: "views/bakery" stands in views/bakery.json. Files of
/// other kinds keep their ending: "sounds/click.ogg".
class Assets {
public:
    /// Where content lies, with colons between; the first folder that has a file counts.
    static void SetFolders(std::string_view folders);

    /// With all that it refers to, or a part of one: "atlas/town#bakery". None when there is no such asset or it is of
    /// another class.
    template<class T>
    static Ref<T> Get(std::string_view id) {
        return Type::Cast<T>(Load(id));
    }
    /// All of a class in a folder and the folders in it, sorted by id.
    template<class T>
    static std::vector<Ref<T>> GetAll(std::string_view folder) {
        std::vector<Ref<T>> all;
        for (const std::string& id : List(folder)) {
            if (const Ref<T> asset = Get<T>(id)) all.push_back(asset);
        }
        return all;
    }
    /// Takes over what was made in code, as if it had been loaded; in place of an older one.
    template<class T>
    static T& Add(std::string id, Owned<T> asset) {
        return static_cast<T&>(AddAny(std::move(id), std::move(asset)));
    }
    /// Whoever refers to it has none from here on; the next Get loads it anew.
    static void Unload(std::string_view id);

    /// Files with these endings become a T, which has a constructor for their path. To be called where the class is
    /// registered.
    template<class T>
    static void RegisterFiles(std::initializer_list<std::string_view> endings) {
        for (const std::string_view ending : endings) {
            RegisterFiles(ending, [](const std::string& path) -> Asset* { return new T(path); });
        }
    }

    static StaticEvent<Asset&> OnLoaded;
    /// Content that is loaded refers to parts of something that can be delivered and isn't there, or a sprite of it is
    /// to be drawn. Asked with the hand-overs, once until it comes; who has it delivered, now or later, fills them.
    static StaticEvent<const std::string&> OnMissing;

    /// Where the file of an asset stands in a content folder.
    static std::string FileName(std::string_view id);
    /// Loads everything there is and tells what is wrong with it, one line for each mistake.
    static std::vector<std::string> CheckContent();
    /// For mistakes in files: logs each once, and the game goes on.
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
    /// Null for a file of values.
    static MakeFromFile MakerOf(std::string_view id);

    static Asset* Load(std::string_view id);
    static std::vector<std::string> List(std::string_view folder);
    static Asset& AddAny(std::string id, Owned<Asset> asset);

    /// Null when nothing is known of it yet.
    static AssetEntry* Find(std::string_view id);
    static AssetEntry& FindOrAdd(std::string_view id);
    /// The asset of this entry is there; its fields may still be empty.
    static void Adopt(AssetEntry& entry, Owned<Asset> asset);
    static void Announce(AssetEntry& entry);
    /// The part that a delivered asset will have, as long as that isn't there; null when it can't be one.
    static Asset* StandInFor(AssetEntry& entry, std::string_view part, const Type& wanted);
    static void MakeStandIn(AssetEntry& entry);
    /// Raises OnMissing if this is a part of something that isn't there, unless that is asked for already.
    static void AskFor(const Asset& part);
    /// All delivered content that is loaded.
    static std::vector<AssetEntry*> Delivered();
    /// Its parts stay, for others may refer to them, and are filled again when it comes again.
    static void UnloadDelivered(AssetEntry& entry);

    /// Empty when there is no such file.
    static std::string PathOf(std::string_view id);

    static void Reset();
};

}  // namespace Engine
