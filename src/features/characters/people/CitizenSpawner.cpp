/*
 * Fills the world with characters from a list as the player comes to meet their requirements.
 * Loading, a level-up or switching the spawner on leads to DoSpawn, which filters the list and
 * starts a single routine that creates the characters one after another. Each entry remembers its
 * entity, kept up to date by the creation and destruction events, and that link prevents a second
 * copy. Switching off or unloading stops the routine.
 */
#include "characters/people/CitizenSpawner.h"

#include <algorithm>

#include "engine/chance/Random.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

constinit Ref<CitizenSpawner> CitizenSpawner::instance;

void CitizenSpawner::MobKind::Describe(TypeBuilder<MobKind>& type) {
    type.Field("Entity", &MobKind::Entity)
        .Field("Level", &MobKind::Level)
        .Field("NeededQuests", &MobKind::NeededQuests)
        .Field("PlayerGot", &MobKind::PlayerGot)
        .Field("HomePoint", &MobKind::HomePoint)
        .Field("IsTemporary", &MobKind::IsTemporary);
}

void CitizenSpawner::MobKind::SetExisting(const Ref<EntityBase>& entity) {
    existing = entity;
    // Set on each linked entity, so one that came from elsewhere follows the entry's setting too.
    if (existing) existing->SetTemporary(IsTemporary);
}

bool CitizenSpawner::MobKind::IsUnlockedFor(Player& player) const {
    const auto isComplete = [&](const Ref<QuestData>& quest) { return QuestManager::Get(&player)->IsComplete(quest); };
    const auto isOwned = [&](const Ref<EntityData>& kind) {
        return kind && PlayerEntities::Get(&player)->GetEntity(*kind);
    };
    // All three requirements must hold, and an empty list passes. A null kind in PlayerGot counts
    // as not owned and keeps the entry locked.
    return player.Level() >= Level && std::ranges::all_of(NeededQuests, isComplete) &&
           std::ranges::all_of(PlayerGot, isOwned);
}

void CitizenSpawner::Describe(TypeBuilder<CitizenSpawner>& type) {
    type.Name("CitizenSpawner")
        .Base<Component>()
        .Field("mobs", &CitizenSpawner::mobs)
        .Field("isEnabled", &CitizenSpawner::isEnabled)
        .Operation("SetSpawning", &CitizenSpawner::SetSpawning);
}

void CitizenSpawner::OnCreate() {
    instance = this;
    subscriptions.Add<&CitizenSpawner::DoSpawn>(Player::OnAfterLoaded, this);
    subscriptions.Add<&CitizenSpawner::DoSpawn>(Player::OnLevelUp, this);
    // Entities created elsewhere are noted as well, so that the spawner doesn't add another of the
    // same kind.
    subscriptions.Add<&CitizenSpawner::NoteCreated>(EntityBase::OnEntityCreate, this);
    subscriptions.Add<&CitizenSpawner::NoteDestroyed>(EntityBase::OnEntityDestroy, this);
    // A spawn that went on into the next load would duplicate a saved character.
    subscriptions.Add(Player::OnUnload, this, [this](Player& player) {
        if (player.IsCurrent()) loading.Stop();
    });
}

void CitizenSpawner::SetSpawning(bool isOn) {
    // The exchange returns the former value, so setting the same state again neither restarts nor
    // cleans up anything.
    if (std::exchange(isEnabled, isOn) == isOn) return;
    if (!isOn) return CleanupMobs();
    if (Player::Active()) DoSpawn(*Player::Active());
}

void CitizenSpawner::CleanupMobs() {
    // Stopped first, or the routine could go on creating characters after the cleanup.
    loading.Stop();
    for (MobKind& kind : mobs) {
        if (const Ref<EntityBase> entity = kind.Existing()) entity->Destroy();
        kind.SetExisting(nullptr);
    }
}

void CitizenSpawner::DoSpawn(Player& player) {
    // A trigger during a run replaces that run. Nothing is lost, since the new list is filtered
    // afresh and CreateMob passes over entries that already have an entity.
    if (isEnabled && player.IsCurrent()) Restart(loading, Spawn(&player, FilterMobs(player)));
}

std::vector<CitizenSpawner::MobKind*> CitizenSpawner::FilterMobs(Player& player) {
    std::vector<MobKind*> kinds;
    for (MobKind& kind : mobs) {
        // The routine keeps these pointers across its pauses, so mobs must not be resized while it
        // runs.
        if (kind.IsUnlockedFor(player)) kinds.push_back(&kind);
    }
    return kinds;
}

Routine<> CitizenSpawner::Spawn(Ref<Player> player, std::vector<MobKind*> kinds) {
    Random::Shared().Shuffle(kinds);
    co_await Seconds(1);
    for (MobKind* const kind : kinds) {
        // The pause of 1 to 4 seconds follows just those characters that appeared. Of three
        // entries with one already present, two cause a pause.
        if (CreateMob(*kind, *PlayerEntities::Get(player))) co_await Seconds(Random::Shared().Between(1, 4));
    }
}

bool CitizenSpawner::CreateMob(MobKind& kind, PlayerEntities& registry) {
    if (!kind.Entity || kind.Existing()) return false;
    // The player may already have this entity without a view in the world. It is then reused
    // instead of created again.
    const Ref<EntityBase> entity = registry.GetEntity(*kind.Entity);
    if (!entity) {
        kind.SetExisting(EntityBase::Create(kind.Entity, kind.HomePoint, {.controller = &registry}));
        return true;
    }
    kind.SetExisting(entity);
    if (entity->ViewObject()) return false;
    // An entity with no state yet starts at the home point; in other states its position is left
    // alone.
    if (entity->CurrentEntityState() == EntityState::NONE) entity->SetViewObjectWorldPosition(kind.HomePoint);
    entity->ViewObjectCreate();
    return true;
}

void CitizenSpawner::NoteCreated(EntityBase& entity) {
    // Takes the first entry of this kind without an entity, so an existing link is not
    // overwritten.
    const auto kind = std::ranges::find_if(
        mobs, [&](const MobKind& each) { return !each.Existing() && each.Entity == &entity.EntityData(); });
    if (kind != mobs.end()) kind->SetExisting(&entity);
}

void CitizenSpawner::NoteDestroyed(EntityBase& entity) {
    for (MobKind& kind : mobs) {
        // Clearing the link lets a later DoSpawn bring the character back.
        if (kind.Existing() == &entity) kind.SetExisting(nullptr);
    }
}

}  // namespace Tolvar::SDK
