/*
 * Builds ready-made bubbles by copying template objects and shows some of them in named groups
 * over a scene object. The templates are fields of the component that OnCreate stores in
 * `instance`, so that component must exist before a function that reads a template is called.
 * BIcon, BButton, BCustom and BDrop share MakeIcon, which sets the picture and the tap handler.
 * ShowCancel, ShowConfirm and ShowIcon wrap such a bubble in a group through Bubbles, and
 * HideConfirm and HideIcon remove the group by the same name.
 */
#include "world/bubbles/BubblesObsolete.h"

#include "core/config/IconManager.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/chance/Random.h"
#include "presentation/animators/RandomAnimator.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

// Bubbles finds a group again by its name on the object, so showing, looking up and hiding must
// use the same constant.
constexpr const char *CancelGroup = "Cancel", *ConfirmGroup = "Confirm", *IconGroup = "_icon";

// The random delay keeps neighbouring drops from moving in step.
Routine<> StartDropping(Ref<StateAnimator> animator) {
    // BDrop returns before the animation starts, which gives its caller a frame to put the
    // inactive bubble into a group.
    co_await Frame();
    // The bubble may be destroyed during either wait, so the reference is tested after each one.
    if (animator) animator->Play("start");
    co_await Seconds(Random::Shared().Unit());
    if (animator) animator->Play("on");
}

}  // namespace

// This constructor isn't explicit, so a call such as BButton(Icons::cancel, onCancel) can pass an
// icon directly.
BubblePicture::BubblePicture(Icons icon) : sprite(IconManager::Get(icon)) {}

void BubblesObsolete::Describe(TypeBuilder<BubblesObsolete>& type) {
    type.Base<Component>()
        .Field("BubbleIconPrefab", &BubblesObsolete::iconPrefab)
        .Field("BubbleProgressPrefab", &BubblesObsolete::progressPrefab)
        .Field("BubbleCustomButtonPrefab", &BubblesObsolete::customButtonPrefab)
        .Field("BubbleButtonIconPrefab", &BubblesObsolete::buttonIconPrefab)
        .Field("CoinBubblePrefab", &BubblesObsolete::coinPrefab)
        .Field("GoodsBubblePrefab", &BubblesObsolete::goodsPrefab)
        .Field("ZzzBubblePrefab", &BubblesObsolete::zzzPrefab)
        .Field("BubbleSmile", &BubblesObsolete::smilePrefab)
        .Field("BubbleShinePrefab", &BubblesObsolete::shinePrefab)
        .Field("BubbleText", &BubblesObsolete::textPrefab)
        .Field("BubbleDropPrefab", &BubblesObsolete::dropPrefab)
        .Field("BubbleClock", &BubblesObsolete::clockPrefab)
        .Field("AnimalBubble", &BubblesObsolete::animalPrefab);
}

// FindOrAdd makes the result non-null even for a template without a Bubble. The component is added
// to the copy, not to the template.
Ref<Bubble> BubblesObsolete::BPrefab(const SceneObject& original) { return &original.Copy().FindOrAdd<Bubble>(); }

Ref<BubbleText> BubblesObsolete::BText(float bonus) {
    // The text template must carry a BubbleText, because the result is used without a test.
    const Ref<BubbleText> bubble = BPrefab(*instance->textPrefab)->Find<BubbleText>();
    bubble->SetBonus(bonus);
    return bubble;
}

Ref<Bubble> BubblesObsolete::BZzz(float period, float scale) {
    const Ref<Bubble> bubble = BPrefab(*instance->zzzPrefab);
    // The animator is optional. Without one, `period` and `scale` have no effect and the bubble
    // looks as its template does.
    if (const Ref<RandomAnimator> animator = bubble->GetObject().FindBelow<RandomAnimator>(Search::All)) {
        animator->SetTriggerInterval(period);
        // Only the animated part is scaled, not the whole bubble.
        animator->GetObject().SetLocalScale({scale, scale, scale});
    }
    return bubble;
}

Ref<BubbleIcon> BubblesObsolete::MakeIcon(const SceneObject& original, const BubblePicture& icon,
                                          const Action<>& onClick) {
    // Unlike BPrefab, this adds no missing component, so each template passed here must carry a
    // BubbleIcon.
    const Ref<BubbleIcon> bubble = original.Copy().Find<BubbleIcon>();
    bubble->Set(icon.sprite);
    if (onClick) ExBubbleButton::AddOnClick(*bubble, onClick);
    return bubble;
}

Ref<BubbleIcon> BubblesObsolete::BIcon(const BubblePicture& icon, const Action<>& onClick) {
    return MakeIcon(*instance->iconPrefab, icon, onClick);
}

Ref<BubbleIcon> BubblesObsolete::BButton(const BubblePicture& icon, const Action<>& onClick) {
    return MakeIcon(*instance->buttonIconPrefab, icon, onClick);
}

Ref<BubbleIcon> BubblesObsolete::BCustom(const BubblePicture& icon, const Action<>& onClick) {
    return MakeIcon(*instance->customButtonPrefab, icon, onClick);
}

Ref<BubbleIcon> BubblesObsolete::BDrop(const BubblePicture& icon, const Action<>& onClick) {
    const Ref<BubbleIcon> bubble = MakeIcon(*instance->dropPrefab, icon, onClick);
    // The routine runs on by itself, so the bubble is returned at once. A template without a
    // StateAnimator gives a drop that isn't animated here.
    if (const Ref<StateAnimator> animator = bubble->Find<StateAnimator>()) Delay::Coroutine(StartDropping(animator));
    return bubble;
}

Ref<BubbleFill> BubblesObsolete::BProgress(float progress) {
    const Ref<BubbleFill> bubble = instance->progressPrefab->Copy().Find<BubbleFill>();
    bubble->SetProgress(progress);
    return bubble;
}

Ref<BubbleFill> BubblesObsolete::BProgress(Event<float>& onProgressUpdate) {
    // The bubble starts at 0 and stays there until the event is next raised.
    const Ref<BubbleFill> bubble = BProgress();
    onProgressUpdate.Add<&BubbleFill::SetProgress>(bubble.Get());
    return bubble;
}

Ref<BubbleGroup> BubblesObsolete::ShowCancel(SceneObject& root, const Action<>& onCancel) {
    // If the group is already shown, its first button stays and the new `onCancel` is not used.
    if (const Ref<BubbleGroup> shown = Bubbles::Get(root, CancelGroup)) return shown;
    return Bubbles::ShowCustom(root, CancelGroup, {BButton(Icons::cancel, onCancel)});
}

Ref<BubbleGroup> BubblesObsolete::ShowConfirm(SceneObject& root, const Action<>& doFlip) {
    if (const Ref<BubbleGroup> shown = Bubbles::Get(root, ConfirmGroup)) return shown;
    const Ref<BubbleGroup> group = Bubbles::ShowCustom(root, ConfirmGroup, {BButton(Icons::flip, doFlip)});
    // The group is raised along its own up axis only when it is created. Thanks to the early
    // return above, a second call leaves it 1.15 units up, not 2.3.
    if (group) group->GetObject().SetPosition(group->GetObject().Position() + group->GetObject().UpAxis() * 1.15f);
    return group;
}

void BubblesObsolete::HideConfirm(SceneObject& root) { Bubbles::Hide(root, ConfirmGroup); }

Ref<BubbleGroup> BubblesObsolete::ShowIcon(SceneObject& root, const BubblePicture& icon, const Action<>& onConfirm,
                                           std::optional<float> destroyIn) {
    // There is no early return for a group already shown, so each call makes a new icon bubble.
    const Ref<BubbleGroup> group = Bubbles::ShowCustom(root, IconGroup, {BIcon(icon, onConfirm)});
    // A delay of 0 still removes the group; only a missing value leaves it until HideIcon or
    // another removal.
    if (group && destroyIn) group->RemoveGroup(*destroyIn);
    return group;
}

void BubblesObsolete::HideIcon(SceneObject& root) { Bubbles::Hide(root, IconGroup); }

void BubblesObsolete::ShowShine(SceneObject& root) {
    SceneObject& shine = GetShine()->Spawn(&root);
    // Position and scale are set after spawning, relative to the parent, so the template's own
    // values don't matter.
    shine.SetLocalPosition({0, 0, 0.1f});
    shine.SetLocalScale({1, 1, 1});
    shine.SetRotation({});
}

Ref<Button> BubblesObsolete::ButtonOfPair(SceneObject& root, size_t age) {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(root);
    if (!node || !node->GroupGetActive()) return nullptr;
    const std::vector<Ref<BubbleIcon>> icons = node->GroupGetActive()->GetBubbles<BubbleIcon>();
    // The exact count keeps `age` in range: with a single icon, index 1 would lie past the end. It
    // also rejects larger groups, where the two positions needn't mean cancel and confirm.
    return icons.size() == 2 ? icons[age]->Find<Button>() : nullptr;
}

}  // namespace Tolvar::SDK
