/*
 * Chooses the entities and interface objects that other stages work on. A choice comes from the
 * entity registry, from named targets that appear and vanish, from scene paths or from a stored
 * slot, and it is written to the lists that stages under one controller share. Whoever changes
 * those lists calls UpdateRestrictions afterwards, so that the camera permits the new targets, and
 * calls Complete last, because the next stage may begin inside that call. Automatic updates and
 * stored slots hang on the root's run, as they must outlive the stage that made them.
 */
#include "progression/stages/TargetSelectionStages.h"

#include <algorithm>

#include "engine/chance/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/text/Split.h"
#include "engine/types/Enumeration.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/pointers/FloatingGUI.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "progression/stages/LockoutGuard.h"
#include "progression/stages/StageRun.h"
#include "progression/stages/StageTargets.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {

namespace {

/// The subscription of the one stage of a run that keeps its selection up to date.
struct AutoSelection {
    // A run holds one object of this type, so a new selection finds and clears the subscription of
    // the one before it. The end of the run destroys it.
    Subscriptions subscription;
};

template<class List>
void AppendTargets(List& to, const List& from) {
    to.insert(to.end(), from.begin(), from.end());
}

// Follows the path one level at a time: for Panel/Button it looks for Panel among the roots, then
// for Button among its children. The first match on each level is final, so a second Panel isn't
// tried if the first has no Button. Returns null if a part is missing.
Ref<SceneObject> FindInScene(const Scene& scene, std::string_view path) {
    std::span<SceneObject* const> level = scene.Roots();
    while (!path.empty()) {
        const auto [part, rest] = SplitAt(path, '/');
        const auto found =
            std::ranges::find_if(level, [part](const SceneObject* object) { return object->Name() == part; });
        if (found == level.end()) break;
        if (rest.empty()) return *found;
        level = (*found)->Children();
        path = rest;
    }
    return nullptr;
}

Ref<SceneObject> FindByScenePath(std::string_view path) {
    const auto [first, rest] = SplitAt(path, '/');
    // If the first part names a scene, only that scene is searched, even when the rest of the path
    // isn't found there.
    if (const Ref<Scene> scene = Scenes::Find(first)) return FindInScene(*scene, rest);
    const std::span<Scene* const> scenes = Scenes::All();
    // Otherwise the whole path is tried in each scene, from the last to the first, and finally
    // among the lasting objects, where a leading scene name is optional.
    for (size_t i = scenes.size(); i-- > 0;) {
        if (const Ref<SceneObject> found = FindInScene(*scenes[i], path)) return found;
    }
    return FindInScene(Scenes::Lasting(), first == Scenes::Lasting().Name() ? rest : path);
}

// Builds the form that FindByScenePath reads: an object Ok under Menu in the scene Main gives
// Main/Menu/Ok.
std::string ScenePathOf(const SceneObject& object) {
    return (object.Parent() ? ScenePathOf(*object.Parent()) : object.GetScene()->Name()) + "/" + object.Name();
}

}  // namespace

Ref<EntityData> TargetSelector::Record() const {
    const EntityDatabase& records = *EntityDatabase::Instance();
    // A name takes precedence over the number, here as in Category and ToValue.
    return name.empty() ? records.Get(number) : records.Get(name);
}

int32_t TargetSelector::Category() const { return name.empty() ? number : Database::GetCategoryHash(name); }

// Returns null on success, or else a description of the expected value, in which case the selector
// is left as it was. A missing value gives the number 0.
const char* FromValue(TargetSelector& selector, const Value& value) {
    if (value.GetKind() == Value::Kind::Text) {
        selector = {.name = std::string(value.Text())};
    } else if (value.Whole() || value.IsNone()) {
        selector = {.number = value.To<int>(0)};
    } else {
        return "a number or a name";
    }
    return nullptr;
}

Value ToValue(const TargetSelector& selector) {
    return selector.name.empty() ? Value(selector.number) : Value(selector.name);
}

// Entities by a rule --------------------------------------------------------------------------------------------------

constinit StaticEvent<> TutorialActionSetTarget::Listeners;

void TutorialActionSetTarget::Describe(TypeBuilder<TutorialActionSetTarget>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/EntitySelect")
        .Constant("Description",
                  "Выбирает сущность/сущности на карте по определённому условию. Найденные сущности используются в "
                  "других функциях.")
        .Field("Type", &TutorialActionSetTarget::Type)
        .Field("data", &TutorialActionSetTarget::data)
        .Field("Order", &TutorialActionSetTarget::Order)
        .Field("AutoUpdate", &TutorialActionSetTarget::AutoUpdate);
}

void TutorialActionSetTarget::SubscribeEvents() {
    EntityBase::OnEntityCreate.Add<&UpdateTargets>();
    EntityBase::OnEntityDestroy.Add<&UpdateTargets>();
}

// Gathers the matches selector by selector and then sorts them all together. An entity that two
// selectors match is listed twice. Without a current registry the list ends up empty.
void TutorialActionSetTarget::GetTargets(std::vector<Ref<EntityBase>>& list, SortType sortType, OrderType order,
                                         const std::vector<TargetSelector>& selectors) {
    list.clear();
    if (!PlayerEntities::Current()) return;
    const PlayerEntities& registry = *PlayerEntities::Current();
    for (const TargetSelector& selector : selectors) {
        if (sortType == SortType::ByEntity) {
            if (const Ref<EntityData> record = selector.Record()) AppendTargets(list, registry.GetEntities(*record));
        } else if (sortType == SortType::ByCategory) {
            // In the remaining case the number is the ID of a single entity, and the name isn't
            // used.
            AppendTargets(list, registry.GetEntities(selector.Category()));
        } else if (const Ref<EntityBase> entity = registry.GetEntityByID(EntityID(selector.number))) {
            list.push_back(entity);
        }
    }
    SortTargets(list, order);
}

void TutorialActionSetTarget::SortTargets(std::vector<Ref<EntityBase>>& list, OrderType order) {
    // The sort is stable, so entities with equal keys keep the order in which they were gathered.
    // A null entry counts as key 0.
    const auto sortBy = [&list](auto key) {
        std::ranges::stable_sort(
            list, {}, [&](const Ref<EntityBase>& entity) { return entity ? key(entity->ViewObjectPosition()) : 0.0f; });
    };
    if (order == OrderType::Random) Random::Shared().Shuffle(list);
    if (order == OrderType::Reversed) std::ranges::reverse(list);
    // The orders below depend on the view, so without a camera the list stays as gathered.
    if (!GameCamera::Camera()) return;
    if (order == OrderType::LeftToRight || order == OrderType::RightToLeft) {
        // The camera's sideways axis in world space. With an unrotated camera, entities at x = 5
        // and x = 2 get the keys 5 and 2 from left to right, so the second comes first; from right
        // to left the keys are -5 and -2, and the first leads.
        const Vec3 axis =
            GameCamera::Camera()->GetObject().Rotation() * Vec3{order == OrderType::LeftToRight ? 1.0f : -1.0f, 0, 0};
        sortBy([axis](Vec3 position) { return Dot(position, axis); });
    } else if (order == OrderType::CameraDistance) {
        // The squared distance sorts the same way as the distance and saves the root: an offset of
        // (3, 4, 0) gives 25.
        sortBy([focus = GameCamera::PointCamera()](Vec3 position) { return Dot(position - focus, position - focus); });
    }
}

void TutorialActionSetTarget::Begin() {
    GetTargets(Targets(), Type, Order, data);
    for (const Ref<EntityBase>& entity : TutorialStage::GetTargets()) {
        // Selected entities may have no view object yet, and later stages may need one to show or
        // point at.
        if (!entity->ViewObject()) entity->ViewObjectCreate();
    }
    TargetLists().UpdateRestrictions();

    // This comes before Complete, so that a selection stage that runs inside that call has the last word.
    Subscriptions& subscription = RootRun().State<AutoSelection>().subscription;
    // Cleared even without AutoUpdate, or an earlier stage's rule would go on overwriting this
    // selection.
    subscription.Clear();
    if (AutoUpdate) {
        subscription.Add(Listeners, this, [this] {
            // The whole rule is applied again, so a random order is drawn anew with every update.
            GetTargets(Targets(), Type, Order, data);
            TargetLists().UpdateRestrictions();
        });
    }
    Complete();
}

// Named targets -------------------------------------------------------------------------------------------------------

void TutorialActionSetTargetDynamic::Describe(TypeBuilder<TutorialActionSetTargetDynamic>& type) {
    using Self = TutorialActionSetTargetDynamic;
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/SetTargetDynamic")
        .Field("TargetName", &Self::TargetName)
        .Field("WaitToAppear", &Self::WaitToAppear)
        .Field("ApplyArrow", &Self::ApplyArrow)
        .Field("Side", &Self::Side)
        .Field("ArrowRotation", &Self::ArrowRotation)
        .Field("UseFrame", &Self::UseFrame)
        .Field("AutoUpdate", &Self::AutoUpdate);
}

void TutorialActionSetTargetDynamic::Begin() {
    // Begin can run again while subscriptions from an earlier pass with AutoUpdate are still in
    // place.
    following.Clear();
    Targets().clear();
    UITargets().clear();
    TargetLists().UpdateRestrictions();
    following.Add(DynamicTarget::OnEnabled, this, [this] { Check(); });
    following.Add(DynamicTarget::OnDisabled, this, [this](DynamicTarget& target) {
        // Only a target from the last search matters. Check then switches to another one of that
        // name, or hides the pointer.
        if (std::ranges::count(found, Ref(&target)) > 0) Check();
    });
    // Registered before anything below can complete the stage. The function holds references and a
    // copy of the flag, because the stage or the root may be gone when the run ends.
    RootRun().AtEnd(this, [self = Ref(this), root = Ref(&Root()->AsComponent()), hides = AutoUpdate] {
        if (self) self->following.Clear();
        if (hides && root) FloatingGUI::Hide(root.Get());
    });
    if (!TargetName.IsDefined()) return Complete();
    // Check has already completed the stage if it found a target.
    if (Check()) return;
    // While waiting, the player needs free input to bring the target up. Without waiting the stage
    // completes, and with AutoUpdate it keeps listening for the target.
    WaitToAppear ? FreePlayer() : Complete();
}

void TutorialActionSetTargetDynamic::End() {
    // With AutoUpdate the subscriptions stay until the run ends or the stage begins again.
    if (!AutoUpdate) following.Clear();
    if (std::exchange(wasStrong, false)) RequireOwner().SetWeak(false);
    for (const auto& [owner, restrictions] : std::exchange(suspended, {})) {
        if (!owner) continue;
        GameCamera::Block(owner, restrictions);
        // The guard forgets owners that have no restriction, so one that was suspended has to be
        // registered again.
        LockoutGuard::Watch(*owner);
    }
}

// The target may appear as soon as a restriction is lifted, which ends this stage.
void TutorialActionSetTargetDynamic::FreePlayer() {
    // Climbs from the owner to the root and notes each restriction on the way, before any is
    // lifted. A controller that isn't itself a stage has no owner above it, which ends the loop.
    for (ITutorialStageController* owner = Owner(); owner != nullptr;) {
        const Ref<Component> key = &owner->AsComponent();
        if (GameCamera::GotRestictions(key)) suspended.emplace_back(key, GameCamera::GetRestrictions(key));
        const auto* branch = dynamic_cast<TutorialStage*>(owner);
        owner = branch != nullptr ? branch->Owner() : nullptr;
    }
    // Only a lesson holds back saving. The act of a quest would be saved as passed while it is weak.
    wasStrong = dynamic_cast<Tutorial*>(Root()) != nullptr && !RequireOwner().IsWeak();
    if (wasStrong) RequireOwner().SetWeak(true);
    // Lifting one restriction can make the target appear, and then End empties the list and blocks
    // everyone again. The loop therefore runs over a copy, and the test stops it from lifting
    // restrictions that were just restored.
    for (const auto& [owner, restrictions] : std::vector(suspended)) {
        if (!suspended.empty()) GameCamera::Unblock(owner);
    }
}

// Searches again and refreshes the pointer and the lists. Returns false if no target has the name;
// the pointer is then hidden and the lists stay as they were.
bool TutorialActionSetTargetDynamic::Check() {
    Component& root = Root()->AsComponent();
    found = DynamicTarget::Find(TargetName.Value());
    FloatingGUI::Hide(&root);
    if (found.empty()) return false;
    // Only the first match gets the pointer, though all of them become targets.
    if (ApplyArrow) PointAt(found.front()->GetObject(), root);

    Targets().clear();
    UITargets().clear();
    for (const Ref<DynamicTarget>& target : found) {
        // A target that sits on an entity's view stands for that entity; any other object counts
        // as part of the interface.
        if (const Ref<EntityView> view = target->GetObject().Find<EntityView>()) {
            Targets().push_back(view->Entity());
        } else {
            UITargets().push_back(&target->GetObject());
        }
    }
    TargetLists().UpdateRestrictions();
    // With AutoUpdate the events still call this after the stage has completed, when only the
    // lists and the pointer need refreshing.
    if (IsPlaying()) Complete();
    return true;
}

void TutorialActionSetTargetDynamic::PointAt(SceneObject& object, Component& root) const {
    if (UseFrame) {
        // The root is the key, so hiding by root in Check and at the end of the run reaches what
        // is shown here.
        FloatingGUI::FrameShow(
            &root, &object, {.offset = Side, .padding = {1, 1, 1, 1}, .rotation = ArrowRotation, .arrowActive = true});
    } else {
        FloatingGUI::ArrowShow(&root, &object, Side, ArrowRotation);
    }
}

// Interface objects by path -------------------------------------------------------------------------------------------

void TutorialActionSetUITarget::Describe(TypeBuilder<TutorialActionSetUITarget>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/UISelect")
        .Constant("Description", "Указывает элемент интерфейса в качетсве цели.")
        .Field("objectPath", &TutorialActionSetUITarget::objectPath);
}

const std::vector<Ref<SceneObject>>& TutorialActionSetUITarget::Data() {
    if (!std::exchange(isInitialized, true)) {
        data.clear();
        // A path that isn't found leaves a null entry, so the entries keep the same positions as
        // their paths.
        for (const std::string& path : objectPath) data.push_back(FindByScenePath(path));
    }
    return data;
}

void TutorialActionSetUITarget::SetData(const std::vector<Ref<SceneObject>>& objects) {
    data = objects;
    isInitialized = true;
    objectPath.clear();
    // The paths are rewritten too, so that the same objects can be looked up again once the cache
    // is dropped.
    for (const Ref<SceneObject>& object : data) objectPath.push_back(object ? ScenePathOf(*object) : "");
}

// A change of the active scene can replace the objects behind the paths, so the cached references
// are given up.
void TutorialActionSetUITarget::OnEnable() { Scenes::OnActiveChanged.Add<&TutorialActionSetUITarget::DropCache>(this); }

void TutorialActionSetUITarget::OnDisable() {
    Scenes::OnActiveChanged.Remove<&TutorialActionSetUITarget::DropCache>(this);
    DropCache();
}

void TutorialActionSetUITarget::Begin() {
    UITargets() = Data();
    TargetLists().UpdateRestrictions();
    Complete();
}

// Stored targets ------------------------------------------------------------------------------------------------------

TutorialActionTargetsStore::Store TutorialActionTargetsStore::GlobalStore;

void TutorialActionTargetsStore::Describe(TypeBuilder<TutorialActionTargetsStore>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/StoreTargets")
        .Field("Slot", &TutorialActionTargetsStore::Slot)
        .Field("Action", &TutorialActionTargetsStore::Action)
        .Field("UseGlobalStorage", &TutorialActionTargetsStore::UseGlobalStorage);
}

std::string TutorialActionTargetsStore::Autoname() const {
    return fmt::format(": {}, Slot {}", Enumeration::Of<StoreAction>().NameOf(static_cast<int>(Action)), Slot);
}

void TutorialActionTargetsStore::Begin() {
    // Tested before the slot is used as an index. A bad slot is logged and the stage completes, so
    // its owner isn't held up.
    if (Slot < 0 || Slot >= StoreSize) {
        Log::Error("The target slot {} of {} is not between 0 and {}", Slot, GetObject().Name(), StoreSize - 1);
        return Complete();
    }
    // The global store is static and outlasts runs, while the other belongs to the root's run and
    // is destroyed with it.
    StoredData& stored = (UseGlobalStorage ? GlobalStore : RootRun().State<Store>())[Slot];
    // Replace is Clear followed by Add. If the slot holds A and the current target is B, Add
    // leaves A and B in the slot, and Replace leaves only B.
    if (Action == StoreAction::Clear || Action == StoreAction::Replace) stored = {};
    if (Action == StoreAction::Replace || Action == StoreAction::Add) {
        AppendTargets(stored.Entities, Targets());
        AppendTargets(stored.UI, UITargets());
    } else if (Action == StoreAction::Load) {
        Targets() = stored.Entities;
        UITargets() = stored.UI;
        // Only Load changes the live lists, so the other actions needn't inform the camera.
        TargetLists().UpdateRestrictions();
    }
    Complete();
}

}  // namespace Tolvar::SDK
