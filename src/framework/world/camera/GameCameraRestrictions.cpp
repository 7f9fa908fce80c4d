/*
 * Merges the requests of many owners into one answer to what the player may do. Owners put
 * restrictions and permissions into a shared store, and such changes end in UpdateRestrictions,
 * which rebuilds the combined mask and the set of allowed object ids. The click checks and the UI
 * hit filter read those two results. Code that alters the store must run the rebuild, or the old
 * answer stays in force.
 */
#include <unordered_map>
#include <unordered_set>

#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<> GameCamera::OnUpdateRestrictions;
constinit StaticEvent<Vec2> GameCamera::OnEmptyRaycast;
constinit StaticEvent<Ref<SceneObject>&, bool> GameCamera::ClickTransfer;
constinit Restrictions GameCamera::currentRestrictions{};

namespace {

struct Permission {
    Restrictions lifted;
    Shared<GameCamera::Allowed> allowed;
};

/// The restrictions and permissions of all owners.
struct Requests {
    std::unordered_map<GameCamera::Owner, Restrictions> restrictions;
    std::unordered_map<GameCamera::Owner, Permission> permissions;
    std::unordered_set<uint64_t> allowedTotal;  // the ids of all objects that may be touched
};

Requests& All() {
    // Created on first use and not deleted, so it can still be used while static objects are
    // destroyed at exit.
    static auto* requests = new Requests;
    return *requests;
}

bool DropDeadOwners() {
    const auto isDead = [](const auto& entry) { return !entry.first; };
    // The counts are added, because joining the calls with || would skip the second map once the
    // first had lost an entry.
    const bool wereAny = std::erase_if(All().restrictions, isDead) + std::erase_if(All().permissions, isDead) > 0;
    if (wereAny) Log::Warning("Permission owner got destroyed!");
    return wereAny;
}

}  // namespace

void GameCamera::Block(const Owner& owner, Restrictions restrictions) {
    // An owner without an entry counts as None, so asking for None again causes no rebuild and no
    // event.
    if (!owner || restrictions == GetRestrictions(owner)) return;
    if (restrictions == Restrictions::None) {
        All().restrictions.erase(owner);
    } else {
        All().restrictions[owner] = restrictions;
    }
    UpdateRestrictions();
}

// Replaces the restrictions of all owners with one entry held by the camera's own object.
// Permissions stay and can still lift parts of it.
void GameCamera::BlockForced(Restrictions restrictions) {
    All().restrictions.clear();
    if (instance && restrictions != Restrictions::None) All().restrictions[&instance->GetObject()] = restrictions;
    UpdateRestrictions();
}

void GameCamera::Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<SceneObject>> objects) {
    if (permissions == Restrictions::None && objects.empty()) return Disallow(owner);
    const auto allowed = MakeShared<Allowed>();
    allowed->objects = std::move(objects);
    Allow(owner, permissions, allowed);
}

void GameCamera::Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<IObjectGetter>> objects) {
    const auto allowed = MakeShared<Allowed>();
    allowed->getters = std::move(objects);
    Allow(owner, permissions, allowed);
}

void GameCamera::Allow(const Owner& owner, Restrictions permissions, Shared<Allowed> allowed) {
    if (!owner) return;
    // A second call replaces the owner's former permission and doesn't add to it.
    All().permissions.insert_or_assign(owner, Permission{permissions, std::move(allowed)});
    UpdateRestrictions();
}

void GameCamera::Disallow(const Owner& owner) {
    if (All().permissions.erase(owner) > 0) UpdateRestrictions();
}

Restrictions GameCamera::GetRestrictions(const Owner& owner) {
    const auto found = All().restrictions.find(owner);
    return found != All().restrictions.end() ? found->second : Restrictions::None;
}

bool GameCamera::GotPermissions(const Owner& owner) { return All().permissions.contains(owner); }

// Joins all restrictions first and takes the permissions away afterwards, so one owner can lift
// what another has blocked: if A blocks Map and UI and B lifts UI, Map remains.
void GameCamera::UpdateRestrictions() {
    auto& [restrictions, permissions, allowedTotal] = All();
    DropDeadOwners();
    const Restrictions before = std::exchange(currentRestrictions, Restrictions::None);
    for (const auto& [owner, restricted] : restrictions) currentRestrictions = currentRestrictions | restricted;
    allowedTotal.clear();
    for (const auto& [owner, permission] : permissions) {
        currentRestrictions = currentRestrictions - permission.lifted;
        for (const Ref<SceneObject>& object : permission.allowed->objects) allowedTotal.insert(object.Id());
        for (const Ref<IObjectGetter>& getter : permission.allowed->getters) {
            if (!getter) continue;
            allowedTotal.insert(getter->GetGameObject().Id());
            // Removed before it is added, because this runs at each rebuild and would otherwise
            // add the same listener again.
            getter->OnGameObjectChanged().Remove<&Allowed::NoteChange>(permission.allowed.Get());
            getter->OnGameObjectChanged().Add<&Allowed::NoteChange>(permission.allowed.Get());
        }
    }
    // An empty reference in the lists has put its id into the set, and IsExempt would then accept
    // any empty reference.
    allowedTotal.erase(Ref<SceneObject>().Id());

    Canvas::OnHits.Remove<&GameCamera::BlockUI>();
    const bool isRestricted = IsRestricted(Restrictions::UI);
    if (isRestricted) Canvas::OnHits.Add<&GameCamera::BlockUI>();
    const bool wasRestricted = (before & Restrictions::UI) != Restrictions::None;
    if (isRestricted != wasRestricted && instance) instance->SetFPS(isRestricted && Application::HasFocus());
    // Raised last, so that listeners read the finished mask and set. It is raised even if the mask
    // is the same, since the allowed objects may differ.
    Guard(nullptr, [] { OnUpdateRestrictions.Raise(); });
}

void GameCamera::CheckOwners() {
    if (DropDeadOwners()) UpdateRestrictions();
}

void GameCamera::ClearRestrictions() {
    All() = {};
    currentRestrictions = Restrictions::None;
    Canvas::OnHits.Remove<&GameCamera::BlockUI>();
}

// Touches -------------------------------------------------------------------------------------------------------------

bool GameCamera::CheckClickAllowed(Ref<SceneObject>& target, bool isLongPress) {
    if (!target) return false;
    if (IsRestricted(Restrictions::Clicks) && !IsExempt(target)) return false;
    for (const auto& transfer : ClickTransfer.Take()) {
        // A listener can swap the target for another object, or clear it to refuse the click and
        // skip the remaining listeners. Restrictions were tested on the original target.
        transfer(target, isLongPress);
        if (!target) return false;
    }
    return true;
}

bool GameCamera::IsExempt(const Ref<SceneObject>& object) { return All().allowedTotal.contains(object.Id()); }

bool GameCamera::CheckUIClickBlocked(const SceneObject& object, bool checkChildObjects) {
    // Climbs through the parents, so allowing a window also allows a button several levels inside
    // it. Without checkChildObjects only the object itself counts.
    for (const SceneObject* each = &object; each != nullptr; each = each->Parent()) {
        if (All().allowedTotal.contains(each->Id())) return false;
        if (!checkChildObjects) break;
    }
    return true;
}

void GameCamera::NoteHits(const Canvas::HitTest& test) {
    if (test.hits.empty()) OnEmptyRaycast.Raise(test.screenPoint);
}

void GameCamera::BlockUI(const Canvas::HitTest& test) {
    std::vector<Canvas::Hit>& hits = test.hits;
    // A touch that hit no UI must stay without hits, or the line at the end would turn it into a
    // hit on the camera's object.
    if (hits.empty()) return;
    std::erase_if(hits, [](const Canvas::Hit& hit) { return !hit.object || CheckUIClickBlocked(*hit.object); });
    // A press that is blocked from the UI must not fall through to the map.
    if (hits.empty() && instance) hits.push_back({&instance->GetObject(), &test.canvas});
}

// Queued calls --------------------------------------------------------------------------------------------------------

void QueueConditionRestrictions::Subscribe() {
    GameCamera::OnUpdateRestrictions.Add<&Condition::CallConditionModified>(this);
}

void QueueConditionRestrictions::Unsubscribe() {
    GameCamera::OnUpdateRestrictions.Remove<&Condition::CallConditionModified>(this);
}

}  // namespace Tolvar::SDK
