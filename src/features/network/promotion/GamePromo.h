#pragma once

#include <string>
#include <vector>

#include "network/promotion/PromoFiles.h"

namespace Tolvar::SDK {

/// One promoted game, with its pictures and what the player has done about it.
class GamePromo final : public Counted {
public:
    using FileList = std::vector<Shared<LoadedBase>>;

    explicit GamePromo(int id) : GameID(id) {}

    /// Returns the name without the characters that a label would take for markup.
    std::string DisplayName() const;
    const FileList& PromoFiles() const { return files; }
    /// Returns whether a picture of this type is on the device.
    bool PromoReady(PromoType type) const { return !Present(type).empty(); }
    /// Returns a random picture of this type that is on the device, or none, and counts it as shown.
    Shared<LoadedBase> RandomPromo(PromoType type);
    /// Returns the pictures that aren't on the device, from the last to the first.
    FileList NotLoadedPromos() const;
    /// Returns the clock time at which a picture was last handed out in this run, or 0.
    int64_t MinShownTime() const { return lastShowTime; }

    void SetClicked(const LoadedBase& file);
    void SetRewarded();
    bool CanBeRewarded() const;
    /// Deletes all pictures.
    void Delete();

    Shared<JsonObject> Serialize() const;
    /// Reads a record of the configuration or of a save. The player's flags stay unless the record has them.
    void Deserialize(const Shared<JsonObject>& record);

    const int GameID;
    std::string Bundle, StoreLink, Name;
    /// The weight in the random choice. 0 marks a game that is no longer configured.
    uint8_t Percent = 0;
    uint8_t Mode = 0;
    bool Installed = false, Rewarded = false;
    /// Whether the player tapped one of its pictures before installing it, and which.
    bool Clicked = false;
    std::string LastClickName;
    PromoType LastClickType = PromoType::lanscape;

private:
    FileList Present(PromoType type) const;
    void UpdatePromo(const Shared<JsonArray>& records);

    FileList files;
    int64_t lastShowTime = 0;
};

/// A game and one of its pictures. Both are none if there is nothing to show.
struct PromoChoice {
    Shared<GamePromo> game;
    Shared<LoadedBase> file;
};

}  // namespace Tolvar::SDK
