#pragma once

#include <map>

#include "entities/base/EntityID.h"
#include "player/conditions/VCReactor.h"

namespace Tolvar::SDK {

/// Moves saved entity records between the global section and a scene's section, for placed entities that the designers
/// have made global or local.
class VCUpdateEntityStorage final : public VCSerializationConverter {
public:
    static void Describe(TypeBuilder<VCUpdateEntityStorage>& type);

    enum class MovePath { Global2Scene, Scene2Global };

    struct MoveData {
        static void Describe(TypeBuilder<MoveData>& type);

        MovePath Path = MovePath::Global2Scene;
        std::string SceneKey = "Main";
        /// Moves all records except the listed ones.
        bool Invert = false;
        /// The placed entities, as packed ids. Their flags are ignored.
        std::vector<uint16_t> Entities;

        /// `id` is the id that a record has before the move.
        bool IsMoved(EntityID id) const;
    };

    /// Parses the sections of a profile when they are needed, and writes back those that have changed.
    class EditableProfile {
    public:
        explicit EditableProfile(ProfileDictionary& profile) : source(profile) {}

        /// An empty `sceneKey` names the global section.
        static std::string GetKey(const PlayerStoredBase& component, const std::string& sceneKey);

        void Add(const std::string& key, Shared<JsonObject> json, bool isDirty);
        /// Returns null for a missing section, unless `createIfMissing` is set.
        Shared<JsonObject> Get(const std::string& key, bool createIfMissing);
        void MarkDirty(const std::string& key);
        void Save();

    private:
        struct JsonData {
            Shared<JsonObject> Json;
            bool IsDirty;
        };

        ProfileDictionary& source;
        std::map<std::string, JsonData> loaded;
    };

private:
    void CallVersionChanged(PlayerStoredBase& component, Shared<JsonObject>& global, Shared<JsonObject>& scene,
                            SerializationSystem systemInSave) override;
    static void Process(const MoveData& move, EditableProfile& profile, const PlayerStoredBase& component);

    std::vector<MoveData> movedEntities;
};

}  // namespace Tolvar::SDK
