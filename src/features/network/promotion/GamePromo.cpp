/*
 * Holds one promoted game: its store data, its pictures and the state of its reward. Records from
 * the server and from the profile both come in through Deserialize, which updates known pictures
 * in place, and Serialize writes the keys that it reads. SetClicked and later SetRewarded move the
 * game through its reward, while RandomPromo hands out pictures that are on the device.
 */
#include "network/promotion/GamePromo.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Clocks.h"
#include "network/server/NetworkConfig.h"
#include "network/server/ServerText.h"

namespace Tolvar::SDK {

std::string GamePromo::DisplayName() const {
    std::string plain = Name;
    // Without angle brackets the name can't form a markup tag in a dialog: "<b>Farm" becomes
    // "bFarm". Name itself stays whole, since banners are looked up by it.
    std::erase_if(plain, [](char c) { return c == '<' || c == '>'; });
    return plain;
}

GamePromo::FileList GamePromo::Present(PromoType type) const {
    FileList present = files;
    std::erase_if(present, [type](const Shared<LoadedBase>& file) { return file->type != type || !file->IsLoaded(); });
    return present;
}

Shared<LoadedBase> GamePromo::RandomPromo(PromoType type) {
    Shared<LoadedBase> file = ExList::GetRandom(Present(type));
    // Stamped only if there was a picture, so a failed choice doesn't count as a showing.
    if (file) lastShowTime = Clocks::time;
    return file;
}

GamePromo::FileList GamePromo::NotLoadedPromos() const {
    FileList absent(files.rbegin(), files.rend());
    std::erase_if(absent, [](const Shared<LoadedBase>& file) { return file->IsLoaded(); });
    return absent;
}

void GamePromo::SetClicked(const LoadedBase& file) {
    Clicked = true;
    LastClickType = file.type;
    LastClickName = file.Name;
}

void GamePromo::SetRewarded() {
    // Installed and Rewarded bar the game from counting later taps and from further installation
    // checks. Callers must read LastClickName before this.
    Clicked = false;
    Installed = Rewarded = true;
    LastClickName.clear();
}

bool GamePromo::CanBeRewarded() const {
    return !Rewarded && Network::NetworkConfig::Instance() && Network::NetworkConfig::CanCheckApp(Bundle);
}

void GamePromo::Delete() {
    // The list is emptied before the files are deleted, so the game no longer offers them.
    for (const Shared<LoadedBase>& file : std::exchange(files, {})) file->Delete();
}

Shared<JsonObject> GamePromo::Serialize() const {
    const auto record = MakeShared<JsonObject>();
    record->Set("game_id", GameID);
    record->Set("bundle", Bundle);
    record->Set("store_link", StoreLink);
    record->Set("name", Name);
    record->Set("percent", int{Percent});
    record->Set("mode", int{Mode});
    if (!files.empty()) record->Set("files", JSONHelper::Serialize(FileList(files.rbegin(), files.rend())));
    record->Set("installed", Installed);
    record->Set("rewarded", Rewarded);
    record->Set("clicked", Clicked);
    // The tapped picture matters only while a reward is pending.
    if (Clicked) {
        record->Set("l_name", LastClickName);
        record->Set("l_type", static_cast<int>(LastClickType));
    }
    return record;
}

void GamePromo::Deserialize(const Shared<JsonObject>& record) {
    Bundle = JSONHelper::Get<std::string>(record, "bundle");
    StoreLink = JSONHelper::Get<std::string>(record, "store_link");
    Name = JSONHelper::Get<std::string>(record, "name");
    Percent = JSONHelper::Get<uint8_t>(record, "percent");
    Mode = JSONHelper::Get<uint8_t>(record, "mode");
    UpdatePromo(JSONHelper::Get<Shared<JsonArray>>(record, "files"));
    // Unlike the fields above, which are replaced, these flags keep their values if the record
    // lacks them, so a fresh configuration doesn't undo the player's progress.
    JSONHelper::TryGet(record, "installed", Installed);
    JSONHelper::TryGet(record, "rewarded", Rewarded);
    if (JSONHelper::TryGet(record, "clicked", Clicked) && Clicked) {
        JSONHelper::TryGet(record, "l_name", LastClickName);
        if (const auto type = JSONHelper::TryGet<uint8_t>(record, "l_type")) LastClickType = PromoType{*type};
    }
}

// A record without a list forgets the pictures, but leaves them on the device.
void GamePromo::UpdatePromo(const Shared<JsonArray>& records) {
    if (!records) return files.clear();
    // Marks the pictures with 0; those that get no weight from a record are deleted below.
    for (const Shared<LoadedBase>& file : files) file->Percent = 0;
    for (const Value& entry : *records) {
        const Shared<JsonObject> record(entry.Map());
        const auto code = JSONHelper::Get<std::string>(record, "filecode");
        if (!Network::ServerText::IsSafeFileName(code)) continue;
        auto found = std::ranges::find_if(files, [&](const Shared<LoadedBase>& file) { return file->Name == code; });
        if (found == files.end()) {
            const bool isGif = record->Get("format").Text() == "gif";
            // Inserting can move the elements, so `found` takes the new position. The format picks
            // the class only here: a known code keeps its object, and a code listed twice updates
            // one picture.
            found = files.insert(found, isGif ? Shared<LoadedBase>(MakeShared<LoadedGif>(code))
                                              : Shared<LoadedBase>(MakeShared<LoadedPromo>(code)));
        }
        (*found)->Deserialize(record);
    }
    for (const Shared<LoadedBase>& file : files) {
        if (file->Percent == 0) file->Delete();
    }
    std::erase_if(files, [](const Shared<LoadedBase>& file) { return file->Percent == 0; });
}

}  // namespace Tolvar::SDK
