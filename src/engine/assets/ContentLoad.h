#pragma once

#include <deque>
#include <map>

#include "engine/assets/AssetEntry.h"
#include "engine/assets/ContentFile.h"

namespace Engine {

class ContentReader;
class SceneObject;

/// Resolves "#key" references within a file. Each instance of a nested template has its own keys.
struct ContentKeys {
    const ContentFile& file;
    AssetEntry& asset;  // the asset being loaded, which may include this file as a template
    const ContentKeys* outer = nullptr;
    std::vector<std::pair<std::string_view, Object*>> objects = {};
    std::vector<std::pair<std::string_view, const ContentKeys*>> placed = {};

    /// Finds an object by key: "ok", or "ok/label" inside a nested template.
    Object* Find(std::string_view path) const;
};

/// Loads assets and their dependencies in small steps, which can be spread over frames. All objects of a file are
/// created before any field is filled, so circular references between files work.
class ContentLoad {
public:
    ContentLoad() = default;
    ContentLoad(const ContentLoad&) = delete;
    ContentLoad& operator=(const ContentLoad&) = delete;
    ~ContentLoad();

    enum class Source { Shipped, Delivered };
    /// Creates the asset unless it exists; later steps fill its fields. Returns null if there is no such asset.
    AssetEntry* Start(std::string_view id, Source source = Source::Shipped);
    /// Does one piece of the work; false when nothing is left.
    bool Step();
    void Finish() {
        while (Step()) continue;
    }
    /// Returns the progress from 0 to 1. It can drop when more dependencies are discovered.
    double Progress() const;

private:
    friend class ContentReader;

    /// Fields that are still to be filled.
    struct Piece {
        const ValueMap* stored;
        const ContentKeys* keys;
        /// May be the root of a nested template, with overrides for its contents.
        Object* object;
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
    /// Returns the path of the asset's file, or an empty string if there is none.
    static std::string PathOf(std::string_view id, Source source);
    /// Only delivered assets may depend on other delivered files.
    static Source SourceFor(const AssetEntry& user) { return user.isDelivered ? Source::Delivered : Source::Shipped; }
    const ContentFile* Open(std::string_view id, const std::string& path);
    Object* Refer(AssetEntry& user, std::string_view id, std::string_view part, const Type& wanted);
    Asset* FindPart(AssetEntry& entry, std::string_view name);
    void Fill(const Piece& piece);
    void FillInside(const Piece& piece, std::string_view path, const Value& value, ContentReader& reader);
    void Complete();

    std::map<std::string, ContentFile, std::less<>> files;
    std::deque<ContentKeys> allKeys;
    std::deque<Shared<ValueMap>> ownFields;  // asset fields, minus those that the loader handles
    std::vector<Piece> pieces;
    size_t next = 0;
    std::vector<AssetEntry*> started, awaited;  // awaited entries are being loaded by another load
};

}  // namespace Engine
