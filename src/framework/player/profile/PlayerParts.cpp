/*
 * Builds the list of stored components that a player object carries and answers questions from it.
 * CheckComponents first adds the classes that are not optional, then rebuilds `components` from
 * the child folders. GetComponent and SetPartsEnabled work from that list, so a component added
 * later is unknown to them until CheckComponents runs again. GetComponentData doesn't use the
 * list: it picks one component's sections out of a profile by key.
 */
#include <algorithm>
#include <ranges>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

/// Returns the names of a class and its bases, as a sort key that puts a subclass right after its base.
std::vector<std::string_view> SortingNames(const Type& type) {
    std::vector<std::string_view> names;
    // Inserting at the front gives the base first: for B derived from A the key is {A, B}, which
    // sorts right after {A} because a prefix compares as smaller.
    for (const Type* from = &type; from != nullptr && !from->IsAbstract(); from = from->Base()) {
        names.insert(names.begin(), from->ShortName());
    }
    return names;
}

/// Returns the component classes that every player has.
std::vector<const Type*> KindsForAll() {
    std::vector<const Type*> kinds = Type::Of<PlayerStoredBase>().ConcreteHeirs();
    std::erase_if(kinds, [](const Type* kind) { return kind->Constant(PlayerStoredBase::Optional).To<bool>(); });
    std::ranges::sort(kinds, {}, [](const Type* kind) { return SortingNames(*kind); });
    return kinds;
}

}  // namespace

void Player::CheckComponents() {
    // Bases must come first. In a shared folder, a subclass added earlier would pass for its base
    // in AddComponent, and the base would not be added.
    for (const Type* kind : KindsForAll()) AddComponent(*kind);
    components.clear();
    for (const SceneObject* folder : GetObject().Children()) {
        // At most one component per child folder enters the list, and folders without one are
        // skipped.
        const auto component = folder->Find<PlayerStoredBase>();
        if (!component) continue;
        component->player = this;
        components.push_back(component);
    }
}

void Player::AddComponent(const Type& type) {
    const Ref<SceneObject> folder = GetFolder(type.Constant("NameFull").To<std::string>(), true);
    // An existing component of a subclass counts too, so a replacement is kept and a second call
    // adds nothing.
    for (const Ref<PlayerStoredBase>& component : folder->FindAll<PlayerStoredBase>()) {
        if (component->GetType().Is(type)) return;
    }
    // Keep the folder inactive until `player` is set, so that the component's first hook can use it.
    folder->SetActive(false);
    static_cast<PlayerStoredBase&>(folder->Add(type)).player = this;
    folder->SetActive(true);
}

Ref<PlayerStoredBase> Player::GetComponent(const Type& type) const {
    // The exact class wins over a subclass, wherever the two stand in the list.
    for (const Ref<PlayerStoredBase>& component : components) {
        if (component && &component->GetType() == &type) return component;
    }
    // The player's template may replace a component with a subclass.
    for (const Ref<PlayerStoredBase>& component : components) {
        if (component && component->GetType().Is(type)) return component;
    }
    return nullptr;
}

Ref<SceneObject> Player::GetFolder(std::string_view name, bool forceCreate) {
    const Ref<SceneObject> folder = GetObject().Child(name);
    return folder || !forceCreate ? folder : &SceneObject::Create(std::string(name), &GetObject());
}

std::vector<Player::Section> Player::GetComponentData(const PlayerStoredBase& component,
                                                      const ProfileDictionary& profile, bool includeGlobal,
                                                      bool includeScene) {
    const std::string name(component.GetNameShort()), scenePrefix = name + "_";
    std::vector<Section> sections;
    for (const auto& [key, text] : profile) {
        // For the name "Farm", key "Farm" is the global section, "Farm_3" is the section of scene
        // "3", and "Farmers" is neither.
        const bool isWanted = key == name ? includeGlobal : includeScene && key.starts_with(scenePrefix);
        if (!isWanted) continue;
        Shared<JsonObject> data;
        Guard(&component, [&] { data = JsonObject::FromJson(text); });
        // If `data` is still null after the guarded parse, the section is left out, so the result
        // can be shorter than the list of matching keys.
        if (data) sections.push_back({std::move(data), key == name ? "" : key.substr(scenePrefix.size())});
    }
    return sections;
}

void Player::SetPartsEnabled(bool isEnabled) {
    for (const Ref<PlayerStoredBase>& component : components) {
        if (!component) continue;
        const bool isWanted = isEnabled || component->IsMultiplayer();
        if (component->isActivated == isWanted) continue;
        // The flag changes before the hook runs, so the hook sees the new state and isn't called
        // again for the same state, even if it fails.
        component->isActivated = isWanted;
        Guard(component.Get(), [&] { isWanted ? component->OnActivated() : component->OnDeactivated(); });
    }
}

}  // namespace Tolvar::SDK
