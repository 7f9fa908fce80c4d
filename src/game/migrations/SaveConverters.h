#pragma once

#include "player/profile/Player.h"

// Converters that rewrite the sections that an older version has saved. If one fails, the section stays in the profile
// as it is, and the next start tries again.

namespace Tolvar::SDK {

/// Start-up hook. It makes a profile of an older version start in the main scene, where the migrations stand.
void StartOldProfilesAtHome();

/// Gives placed entities their new ids. It runs at every update, so an id under `From` must never be used again.
class VCConvertID final : public Component {
public:
    static void Describe(TypeBuilder<VCConvertID>& type);

    struct ConvertID {
        static void Describe(TypeBuilder<ConvertID>& type);
        uint16_t From = 0, To = 0;  // local ids
    };

    void OnCreate() override { Player::SerializationConverter.Add<&VCConvertID::ValidateID>(this); }

private:
    void ValidateID(const Player::SavedSections& saved);
    void Convert(Value& id) const;

    std::vector<ConvertID> ids;
};

/// Converts an inventory that was saved as one flat list of items into storages.
class LegacyMorpher final : public Component {
public:
    static void Describe(TypeBuilder<LegacyMorpher>& type) { type.Base<Component>(); }

    void OnCreate() override { Player::legacyParser.Add<&LegacyMorpher::Morpher>(this); }

private:
    Shared<JsonObject> Morpher(PlayerStoredBase& component, const Shared<JsonObject>& section);
};

}  // namespace Tolvar::SDK
