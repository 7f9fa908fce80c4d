/*
 * Finds out which labels a profile needs before its component has read anything. On preload, the
 * profile's raw sections are remembered and a validation starts, in which
 * PlayerDependenciesProvider calls GetCurrentDependencies to parse them. Later, the component
 * reads the same sections into its own two lists, which can change during play and are written by
 * the next save. The remembered sections don't follow such changes, so new labels count only once
 * a saved profile is remembered again.
 */
#include "player/content/PlayerDependencies.h"

#include <algorithm>

#include "core/config/SceneData.h"
#include "core/data/JSONHelper.h"
#include "core/extensions/ExDictionary.h"
#include "engine/assets/Catalogue.h"
#include "engine/text/Utf8.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// Used for both reading and writing. With another name here, the labels in existing saves would no
// longer be found.
constexpr const char* RequiredLabelsKey = "req";

const JsonArray* LabelsOf(const Shared<JsonObject>& section) {
    // The list belongs to the section, so callers must hold the section while they use the
    // pointer. They treat null as no saved labels.
    return section ? section->Get(RequiredLabelsKey).List() : nullptr;
}

}  // namespace

constinit std::vector<PlayerDependencies::KnownProfile> PlayerDependencies::knownProfiles;

void PlayerDependencies::Describe(TypeBuilder<PlayerDependencies>& type) {
    type.Name("Tolvar.SDK.PlayerDependencies").Base<PlayerStored<PlayerDependencies>>();
}

void PlayerDependencies::DependencyData::Describe(TypeBuilder<DependencyData>& type) {
    type.Name("Tolvar.SDK.PlayerDependencies.DependencyData")
        .Field("requiredForScene", &DependencyData::requiredForScene)
        .Field("addedToProfile", &DependencyData::addedToProfile);
}

void PlayerDependencies::SubscribeEvents() {
    Player::OnPreload.Add<&PlayerDependencies::GetTask>();
    Player::OnBeforeLoad.Add<&PlayerDependencies::RememberProfile>();
    Player::OnUnload.Add<&PlayerDependencies::ForgetProfile>();
}

RoutineRef<> PlayerDependencies::GetTask(Player& player, const ProfileDictionary& profile) {
    SetKnownProfile(player, profile);
    // The sections must be remembered first, because the validation reads them through the
    // provider. The routine is returned so that it can be awaited.
    return DependencyResolver::ValidateLoadedDependencies();
}

void PlayerDependencies::RememberProfile(Player& player) {
    // This refreshes the sections but starts no validation.
    if (const ProfileDictionary* profile = Player::GetCurrentlyLoadingProfile()) SetKnownProfile(player, *profile);
}

void PlayerDependencies::ForgetProfile(Player& player) {
    // Entries whose player no longer exists are removed along with this player's.
    std::erase_if(knownProfiles, [&](const KnownProfile& known) { return !known.player || known.player == &player; });
}

void PlayerDependencies::SetKnownProfile(Player& player, const ProfileDictionary& profile) {
    // Removes the player's earlier entry, so that each player has at most one.
    ForgetProfile(player);
    knownProfiles.push_back({&player, {}});
    for (const auto& [key, text] : profile) {
        // The prefix matches the general section and those of all scenes. Which scene counts is
        // decided only in GetDependencies.
        if (key.starts_with(NameShort)) knownProfiles.back().sections.emplace(key, text);
    }
}

Shared<PlayerDependencies::DependencyData> PlayerDependencies::SceneDependencies() {
    const auto data = SceneData::Get<Shared<DependencyData>>(NameShort);
    // Callers can use the result without a null check. Changes to the empty record aren't stored
    // anywhere.
    return data ? data : MakeShared<DependencyData>();
}

PlayerDependencies::Labels PlayerDependencies::GetCurrentDependencies() {
    Labels labels;
    for (const KnownProfile& known : knownProfiles) {
        if (known.player) std::ranges::move(GetDependencies(known.sections), std::back_inserter(labels));
    }
    return labels;
}

PlayerDependencies::Labels PlayerDependencies::GetDependencies(const ProfileDictionary& profile) {
    const Shared<DependencyData> scene = SceneDependencies();
    Labels labels = scene->requiredForScene;
    labels.insert(labels.end(), scene->addedToProfile.begin(), scene->addedToProfile.end());
    // For the scene key "island", these are "dpds" and "dpds_island". The inner brackets are
    // needed because two character pointers can't be added.
    for (const std::string& key : {std::string(NameShort), NameShort + ("_" + SceneData::GetKey())}) {
        const std::string text = ExDictionary::GetOrDefault(profile, key);
        const Shared<JsonObject> section = JsonObject::FromJson(Utf8::Trim(text));
        const JsonArray* const saved = LabelsOf(section);
        if (saved == nullptr) continue;
        for (const Value& label : *saved) {
            // ReadLabels skips such a label, but here it ends the validation. The exception leaves
            // through CollectKeys, before any content is released.
            if (label.GetKind() != Value::Kind::Text)
                throw std::runtime_error(key + " holds a label that is not a text");
            // If the save names a and b and the catalogue lists only a, then only a is requested.
            // ReadLabels still keeps b, so the next save doesn't lose it.
            if (!Catalogue::FindAll(label.Text()).empty()) labels.emplace_back(label.Text());
        }
    }
    return labels;
}

void PlayerDependencies::Unload() {
    // Reading only adds to these lists, so labels from the previous profile would otherwise
    // remain.
    requiredGlobal.clear();
    requiredScene.clear();
}

void PlayerDependencies::Deserialize(const Shared<JsonObject>& saved) {
    ReadLabels(saved, requiredGlobal);
    const Shared<DependencyData> scene = SceneDependencies();
    // This runs even if `saved` is null. Labels that the save already holds aren't added twice.
    for (const std::string& label : scene->addedToProfile) AddGlobalDependency(label);
}

bool PlayerDependencies::AddLabel(Labels& labels, const std::string& label) {
    if (std::ranges::find(labels, label) != labels.end()) return false;
    labels.push_back(label);
    return true;
}

// Labels that the catalogue doesn't list are kept, because it may only be out of reach for now.
void PlayerDependencies::ReadLabels(const Shared<JsonObject>& section, Labels& labels) {
    const JsonArray* const saved = LabelsOf(section);
    if (saved == nullptr) return;
    for (const Value& label : *saved) {
        if (label.GetKind() == Value::Kind::Text) AddLabel(labels, std::string(label.Text()));
    }
}

Shared<JsonObject> PlayerDependencies::WriteLabels(const Labels& labels) {
    // An empty list gives no section at all, which ReadLabels accepts as null.
    if (labels.empty()) return nullptr;
    auto section = MakeShared<JsonObject>();
    section->Set(RequiredLabelsKey, JSONHelper::ToJsonArray(labels));
    return section;
}

void PlayerDependenciesProvider::Describe(TypeBuilder<PlayerDependenciesProvider>& type) {
    type.Name("Tolvar.SDK.DataManagement.PlayerDependenciesProvider").Base<DependencyResolver::DependenciesProvider>();
}

}  // namespace Tolvar::SDK
