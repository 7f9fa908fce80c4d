/*
 * Keeps one registry of the pointers on show and decides which of them are drawn. Each show call
 * takes the same path: SpawnPointer releases the owner's old pointer and takes an object from the
 * pool, the caller sets its targets, and RegisterPointer adds it to the list and asks for the
 * focus. Every change of focus, visibility or list ends in RefreshAnchors, which switches the
 * objects on or off. Releasing a pointer raises OnHidden, whose listeners may call back into these
 * functions, so entries are removed first and list positions are not kept across a release.
 */
#include "gui/pointers/FloatingGUI.h"

#include <unordered_set>

#include "core/Interfaces.h"
#include "gui/pointers/FloatingKinds.h"

namespace Tolvar::SDK {

namespace {

constexpr std::string_view PointerPool = "gui";
constexpr float HandScale = 0.5f;

// One entry of the registry. The element is drawn only if both flags are set and no earlier entry
// has taken the same target.
struct SpawnedPointer {
    OwnerKey owner;
    Ref<FloatingElement> element;
    bool isActive = true;  // false while another pointer has the focus
    bool isVisible = true;
};

struct PointerRegistry {
    Ref<FloatingGUI> instance;
    std::vector<SpawnedPointer> spawns;  // oldest first
    // Kept apart from the entries, so that a hidden owner stays hidden while it has no pointer and
    // its next one starts invisible.
    std::unordered_set<OwnerKey> invisibleOwners;
    Ref<FloatingElement> focused;
} pointers;

// Every lookup and insertion goes through this mapping, so an empty owner and the instance itself
// share one entry.
OwnerKey OwnerOrDefault(const OwnerKey& owner) { return owner.IsEmpty() ? OwnerKey(pointers.instance) : owner; }

// The result points into the vector and is valid only until an entry is added or erased.
SpawnedPointer* PointerOf(const OwnerKey& owner) {
    const auto found = std::ranges::find(pointers.spawns, OwnerOrDefault(owner), &SpawnedPointer::owner);
    return found != pointers.spawns.end() ? &*found : nullptr;
}

/// Activates the first eligible pointer of each target and deactivates all others.
void RefreshAnchors() {
    std::vector<Ref<SceneObject>> taken;
    for (const SpawnedPointer& pointer : pointers.spawns) {
        if (!pointer.element) continue;
        // Only the first target counts. Two pointers without a focus are both drawn if their first
        // targets differ, even if they share a later one.
        const Ref<SceneObject> target = pointer.element->GetTarget().Target;
        const bool isDrawn = pointer.isActive && pointer.isVisible && std::ranges::count(taken, target) == 0;
        if (isDrawn) taken.push_back(target);
        pointer.element->GetObject().SetActive(isDrawn);
    }
}

void FocusPointer(SpawnedPointer& pointer) {
    if (Cast<TutorialHand>(pointers.focused) && !Cast<TutorialHand>(pointer.element)) {
        // The newcomer waits in the list, switched off. It gets its turn when the hand is
        // released, because clearing the focus makes all entries active.
        pointer.isActive = false;
    } else {
        for (SpawnedPointer& other : pointers.spawns) other.isActive = &other == &pointer;
        pointers.focused = pointer.element;
    }
    RefreshAnchors();
}

void ReleasePointer(SpawnedPointer& pointer) {
    // The element is copied because the erase below ends the life of the entry that the parameter
    // refers to.
    const Ref<FloatingElement> element = pointer.element;
    pointers.spawns.erase(pointers.spawns.begin() + (&pointer - pointers.spawns.data()));
    // Losing the focused pointer gives every remaining one a chance again; losing another can only
    // free its target for the next in line.
    element == pointers.focused ? FloatingGUI::SetActive() : RefreshAnchors();
    // Comes last, because listeners of OnHidden may show or hide pointers and must find the
    // registry already up to date.
    if (element) element->Hide();
}

/// Replaces the owner's pointer with the one that `take` gets from the pool. Returns none if there is nothing to show.
Ref<FloatingElement> SpawnPointer(const OwnerKey& owner, const Ref<SceneObject>& target,
                                  const std::function<Ref<SceneObject>(Pool&)>& take) {
    // Done before the target is checked, so a call with a missing target still removes the old
    // pointer.
    FloatingGUI::Hide(owner);
    FloatingGUI::CheckUnused();
    const Ref<Pool> pool = Pool::Find(PointerPool);
    const Ref<SceneObject> object = target && pool ? take(*pool) : nullptr;
    if (!object) return nullptr;
    const Ref<FloatingElement> element = object->Find<FloatingElement>();
    // Show clears the targets, so callers must call Set after this function and not before.
    element->Show();
    return element;
}

Ref<FloatingElement> SpawnPointer(std::string_view name, const OwnerKey& owner, const Ref<SceneObject>& target) {
    return SpawnPointer(owner, target, [name](Pool& pool) { return pool.Take(name); });
}

// Call this after Set, because the refresh at its end reads the element's first target.
void RegisterPointer(const OwnerKey& owner, const Ref<FloatingElement>& element) {
    FloatingGUI::Hide(owner);  // a listener of OnHidden may have shown one in the meantime
    pointers.spawns.push_back(
        {.owner = OwnerOrDefault(owner), .element = element, .isVisible = FloatingGUI::IsVisible(owner)});
    FocusPointer(pointers.spawns.back());
}

// Scales each axis by the entity's size, but lets a positive offset only grow: 1 becomes 3 for a
// size of 3 and stays 1 for a size of 0.5. Entities without a size keep the offset as it is.
Vec3 ScaledBySize(Vec3 offset, const IObjectGetter& entity) {
    const auto* sized = dynamic_cast<const ISizeDefine*>(&entity);
    if (sized == nullptr) return offset;
    const Vec3 size = sized->Size();
    return {std::max(offset.x, offset.x * size.x), std::max(offset.y, offset.y * size.y),
            std::max(offset.z, offset.z * size.z)};
}

}  // namespace

void FloatingGUI::Reset() { pointers = {}; }

void FloatingGUI::OnCreate() { pointers.instance = this; }

void FloatingGUI::OnDestroy() {
    // Another instance may have taken over the registry, and then its pointers must stay.
    if (pointers.instance != this) return;
    // The registry is emptied before the first object goes, so code that runs during the
    // destruction finds no stale entries. Hide is not called here.
    for (const SpawnedPointer& pointer : std::exchange(pointers, {}).spawns) {
        if (pointer.element) pointer.element->GetObject().Destroy();
    }
}

void FloatingGUI::HandBegin(const OwnerKey& owner, Ref<SceneObject> target, Ease ease, Vec3 offset) {
    const Ref<FloatingElement> hand = SpawnPointer("FloatingHand", owner, target);
    if (!hand) return;
    hand->GetObject().SetLocalScale({HandScale, HandScale, HandScale});
    hand->Set(*target, offset, ease, OwnerOrDefault(owner));
    hand->Add(*target, offset, ease);  // makes the hand rest on its first target before it moves on
    RegisterPointer(owner, hand);
}

void FloatingGUI::HandAppend(const OwnerKey& owner, Ref<SceneObject> target, Ease ease, Vec3 offset) {
    const SpawnedPointer* pointer = PointerOf(owner);
    if (pointer == nullptr || !pointer->element) return HandBegin(owner, target, ease, offset);
    // A missing target leaves the pointer and its earlier targets unchanged.
    if (target) pointer->element->Add(*target, offset, ease);
}

void FloatingGUI::HandAppend(const OwnerKey& owner, const IObjectGetter& entity, Ease ease, Vec3 offset) {
    HandAppend(owner, entity.GetGameObject(), ease, ScaledBySize(offset, entity));
}

void FloatingGUI::ArrowShow(const OwnerKey& owner, Ref<SceneObject> target, Vec3 offset, float rotation) {
    const Ref<FloatingElement> arrow = SpawnPointer("FloatingArrow", owner, target);
    if (!arrow) return;
    arrow->Set(*target, offset, Ease::linear, OwnerOrDefault(owner));
    arrow->SetRotation(rotation);
    RegisterPointer(owner, arrow);
}

void FloatingGUI::ArrowShow(const OwnerKey& owner, const IObjectGetter& entity, Vec3 offset, float rotation) {
    ArrowShow(owner, entity.GetGameObject(), ScaledBySize(offset, entity), rotation);
}

void FloatingGUI::FrameShow(const OwnerKey& owner, Ref<SceneObject> target, const FrameOptions& options) {
    const Ref<FloatingElement> frame = SpawnPointer("FloatingFrame", owner, target);
    if (!frame) return;
    frame->SetPadding(options.padding);
    // The element gets no owner, so it raises neither OnHidden nor OnCycleEnd. The registry still
    // knows the real one.
    frame->Set(*target, options.offset, Ease::linear, {});
    frame->SetRotation(options.rotation);
    Cast<FloatingFrame>(frame)->SetMode(options.arrowActive, options.handActive);
    RegisterPointer(owner, frame);
}

void FloatingGUI::FrameShow(const OwnerKey& owner, const IObjectGetter& entity, const FrameOptions& options) {
    FrameShow(owner, entity.GetGameObject(), options);
}

void FloatingGUI::CustomShow(const FloatingElement& original, const OwnerKey& owner, Ref<SceneObject> target,
                             Vec3 offset, float rotation, const FramePadding& padding) {
    const Ref<FloatingElement> element =
        SpawnPointer(owner, target, [&](Pool& pool) { return Ref(&pool.TakeCopyOf(original.GetObject())); });
    if (!element) return;
    element->SetPadding(padding);
    element->Set(*target, offset, Ease::linear, {});
    element->SetRotation(rotation);
    RegisterPointer(owner, element);
}

void FloatingGUI::CustomShow(const FloatingElement& original, const OwnerKey& owner, const IObjectGetter& entity,
                             Vec3 offset, float rotation, const FramePadding& padding) {
    CustomShow(original, owner, entity.GetGameObject(), offset, rotation, padding);
}

void FloatingGUI::Hide(const OwnerKey& owner) {
    if (SpawnedPointer* pointer = PointerOf(owner)) ReleasePointer(*pointer);
}

void FloatingGUI::SetActive(const OwnerKey& owner) {
    // The usual rule applies here too: while a hand has the focus, asking for an arrow or a frame
    // leaves that pointer switched off.
    if (SpawnedPointer* pointer = PointerOf(owner); pointer != nullptr && pointer->element) FocusPointer(*pointer);
}

void FloatingGUI::SetActive() {
    pointers.focused = nullptr;
    for (SpawnedPointer& pointer : pointers.spawns) pointer.isActive = true;
    RefreshAnchors();
}

void FloatingGUI::SetVisible(const OwnerKey& owner, bool isVisible) {
    // Starts from a clean state, so the set holds the owner only if the new value is false.
    ClearVisible(owner);
    if (!isVisible) pointers.invisibleOwners.insert(OwnerOrDefault(owner));
    if (SpawnedPointer* pointer = PointerOf(owner)) pointer->isVisible = isVisible;
    RefreshAnchors();
}

// Leaves the flag of a pointer that is already shown alone; only the next RegisterPointer reads
// the set.
void FloatingGUI::ClearVisible(const OwnerKey& owner) { pointers.invisibleOwners.erase(OwnerOrDefault(owner)); }

bool FloatingGUI::IsVisible(const OwnerKey& owner) { return !pointers.invisibleOwners.contains(OwnerOrDefault(owner)); }

bool FloatingGUI::DoesExists(const OwnerKey& owner) { return PointerOf(owner) != nullptr; }

Ref<SceneObject> FloatingGUI::GetTarget(const OwnerKey& owner) {
    const SpawnedPointer* pointer = PointerOf(owner);
    return pointer != nullptr && pointer->element ? pointer->element->GetTarget().Target : nullptr;
}

// Each release may change the list through OnHidden, so the search starts again from the beginning.
void FloatingGUI::CheckUnused() {
    // The test also prunes the target lists. A pointer with three targets of which two are
    // destroyed stays and follows the third.
    const auto isUnused = [](const SpawnedPointer& pointer) {
        return !pointer.element || !pointer.element->KeepLivingTargets();
    };
    while (true) {
        const auto unused = std::ranges::find_if(pointers.spawns, isUnused);
        if (unused == pointers.spawns.end()) return;
        ReleasePointer(*unused);
    }
}

}  // namespace Tolvar::SDK
