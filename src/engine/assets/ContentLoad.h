#pragma once

#include <deque>
#include <map>

#include "engine/assets/AssetEntry.h"
#include "engine/assets/ContentFile.h"

namespace Engine {

class ContentReader;
class SceneObject;

/// What "#..." means in a file. A template has its own keys each time it is put in place.
struct ContentKeys {
    const ContentFile& file;
    AssetEntry& asset;  // that is being loaded: the file's own one, or the one that it is put into
    const ContentKeys* outer = nullptr;
    std::vector<std::pair<std::string_view, Object*>> objects = {};
    std::vector<std::pair<std::string_view, const ContentKeys*>> placed = {};

    /// "ok", or "ok/label" in a template that was put in place.
    Object* Find(std::string_view path) const;
};

/// Loads assets with all that they refer to, piece by piece: one in the background goes on in the next frame. All
/// objects of a file are made before any of their fields is filled, so files may refer to each other in a ring.
class ContentLoad {
public:
    ContentLoad() = default;
    ContentLoad(const ContentLoad&) = delete;
    ContentLoad& operator=(const ContentLoad&) = delete;
    ~ContentLoad();

    enum class Source { Shipped, Delivered };
    /// Makes the asset unless it is there; its fields are filled in the steps that follow. Null when there is none.
    AssetEntry* Start(std::string_view id, Source source = Source::Shipped);
    /// Does one piece of the work; false when nothing is left.
    bool Step();
    void Finish() {
        while (Step()) continue;
    }
    /// From 0 to 1; falls when more comes to light.
    double Progress() const;

private:
    friend class ContentReader;

    /// Fields that are still to be filled.
    struct Piece {
        const ValueMap* stored;
        const ContentKeys* keys;
        Object* object;                       // or the root of a template put in place, with fields for inside it
        const ContentKeys* placed = nullptr;  // the keys of that template
    };

    void Make(AssetEntry& entry, const std::string& path);
    void MakeFromValues(AssetEntry& entry, const std::string& path);
    void MakeParts(Asset& asset, const Value& parts, ContentKeys& keys);
    SceneObject& MakeObject(const ValueMap& stored, SceneObject* parent, ContentKeys& keys);
    ContentKeys* PlaceTemplate(const ValueMap& stored, ContentKeys& keys, ContentReader& reader);
    void MakeChildren(const Value& list, SceneObject& object, ContentKeys& keys, ContentReader& reader);
    void MakeComponents(const Value& list, SceneObject& object, ContentKeys& keys, ContentReader& reader);
    void AddKey(const ValueMap& stored, Object& object, ContentKeys& keys);

    static const Type* FindClass(const ValueMap* stored, const Type& base, const Type* otherwise,
                                 ContentReader& reader);
    /// Empty when there is no such file.
    static std::string PathOf(std::string_view id, Source source);
    /// Only what is delivered itself may count on other delivered files.
    static Source SourceFor(const AssetEntry& user) { return user.isDelivered ? Source::Delivered : Source::Shipped; }
    const ContentFile* Open(std::string_view id, const std::string& path);
    Object* Refer(AssetEntry& user, std::string_view id, std::string_view part, const Type& wanted);
    Asset* FindPart(AssetEntry& entry, std::string_view name);
    void Fill(const Piece& piece);
    void FillInside(const Piece& piece, std::string_view path, const Value& value, ContentReader& reader);
    void Complete();

    std::map<std::string, ContentFile, std::less<>> files;
    std::deque<ContentKeys> allKeys;
    std::deque<Shared<ValueMap>> ownFields;  // of assets, without what the loader itself reads
    std::vector<Piece> pieces;
    size_t next = 0;
    std::vector<AssetEntry*> started, awaited;  // awaited: another load is at them
};

}  // namespace Engine
