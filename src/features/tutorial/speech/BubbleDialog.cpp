/*
 * Shows tutorial speeches in a bubble attached to an entity's node, with at most one live speech
 * group per node. Show finds or creates the bubble, and Init fills it, also when it already holds
 * an earlier speech. Closing plays the hiding animation, removes the group and runs the speech's
 * onNext, which may show the next speech straight away. The isClosing flag and the emptying of
 * onNext before its call keep these steps from happening twice. Opened lists the live bubbles so
 * that Hide can reach them, and OnUpdate keeps shifting the bubble as its place on the screen
 * changes.
 */
#include "tutorial/speech/BubbleDialog.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "entities/registry/PlayerEntities.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "progression/stages/StageRun.h"
#include "tutorial/speech/UITutorialInterface.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void BubbleDialog::Describe(TypeBuilder<BubbleDialog>& type) {
    type.Base<Bubble>()
        .Operation("AnimatorFinish", &BubbleDialog::AnimatorFinish)
        .Operation("Close", &BubbleDialog::Close)
        .Field("Text", &BubbleDialog::Text)
        .Field("Anims", &BubbleDialog::Anims)
        .Field("NextButton", &BubbleDialog::NextButton)
        .Field("Raycaster", &BubbleDialog::Raycaster)
        .Field("CameraTarget", &BubbleDialog::CameraTarget)
        .Field("MoveableBubble", &BubbleDialog::MoveableBubble)
        .Field("ItemPrefabsList", &BubbleDialog::ItemPrefabsList)
        .Field("ItemPrefabText", &BubbleDialog::ItemPrefabText)
        .Field("kCenterForce", &BubbleDialog::kCenterForce)
        .Field("allowClosingOnMapClick", &BubbleDialog::allowClosingOnMapClick);
}

// Looks for a speaker with the wanted view only if the given entity doesn't have it. When nothing
// fits, or no registry is active, the given entity is returned after all, so the result is null
// only if that was null.
Ref<EntityBase> BubbleDialog::GetTarget(const Ref<EntityBase>& entity, const Ref<Template>& prefab) {
    const auto fits = [&](const EntityBase& other) { return other.EntityData().ViewTemplate() == prefab; };
    if (!prefab || (entity && fits(*entity)) || !PlayerEntities::Active()) return entity;
    const std::vector<Ref<EntityBase>> found = PlayerEntities::Active()->FindAll(fits);
    return found.empty() ? entity : found.front();
}

Ref<BubbleDialog> BubbleDialog::Show(const Ref<EntityBase>& entity, const Speech& speech) {
    if (!entity) return nullptr;
    // The bubble node is requested right after this, so the view is created beforehand for
    // entities that have none yet.
    if (!entity->ViewObject()) entity->ViewObjectCreate();
    UITutorialInterface::StartMobTalking(*entity);
    return Show(Bubbles::GetBubbleNode(*entity), speech);
}

Ref<BubbleDialog> BubbleDialog::Show(const Ref<BubbleNode>& node, const Speech& speech) {
    if (!node) return nullptr;
    node->GetObject().SetActive(true);
    const std::string key = "dlg";
    const Ref<BubbleGroup> group = node->GroupFind(key);
    // A group that is being removed would take the new speech with it.
    Ref<BubbleDialog> bubble = group && !group->IsRemoved() ? group->GetBubble<BubbleDialog>() : nullptr;
    if (!bubble) {
        bubble = Bubbles::BPrefab(UITutorialInterface::DialogBubblePrefab());
        if (!bubble) return nullptr;
        Opened.push_back(bubble);
        Bubbles::ShowCustom(*node, key, {bubble});
    }
    if (speech.followCamera && bubble->CameraTarget && GameCamera::Instance()) {
        GameCamera::Instance()->Follow(*bubble->CameraTarget);
    }
    bubble->Init(speech);
    return bubble;
}

void BubbleDialog::Init(const Speech& speech) {
    // The owner is changed first, so the end of the previous owner's run can no longer close the
    // bubble under its new speech.
    SetOwnerTutorial(speech.owner);
    // A reused bubble may be halfway through hiding. Clearing the flag makes Close work again, and
    // playing "Show" replaces the animation that was about to end in removal.
    if (std::exchange(isClosing, false) && Anims) {
        Anims->Stop();
        Anims->Play("Show");
    }
    if (NextButton) NextButton->GetObject().SetActive(speech.showButton);
    if (Raycaster) Raycaster->SetTakesTouches(speech.showButton);
    // Without this, a reused bubble would gather click handlers and could close on a map click
    // that the new speech doesn't permit.
    mapInput.Clear();
    if (speech.closeOnAnyClick || (allowClosingOnMapClick && speech.showButton)) {
        mapInput.Add(GameCamera::OnClick, this, [this] { Close(); });
    }
    if (Text) Text->SetText(speech.text);
    if (ItemPrefabText) ItemPrefabText->SetText(speech.caption);
    if (speech.items && ItemPrefabsList) {
        ItemPrefabsList->Clear();
        for (const Shared<Item>& item : *speech.items) {
            if (const Ref<ItemPrefab> card = ItemPrefabsList->GetItem<ItemPrefab>()) card->Init(item);
        }
    }
    // Places the bubble directly, whereas OnUpdate would leave it alone within its tolerance.
    SetPosition(GetDesiredPos());
    // This comes last, because the callback may show yet another speech.
    if (const Action<> replaced = std::exchange(onNext, speech.onNext)) replaced();
}

// With null, the bubble keeps its owner for Hide, but no longer closes when that owner's run ends.
void BubbleDialog::SetOwnerTutorial(ITutorialStageController* controller) {
    auto* previous = dynamic_cast<ITutorialStageController*>(OwnerTutorial.Get());
    if (previous != nullptr) previous->Run().Cancel(this);
    if (controller == nullptr) return;
    OwnerTutorial = &controller->AsComponent();
    // The run can outlive the bubble, hence the check of the captured reference.
    controller->Run().AtEnd(this, [bubble = Ref(this)] {
        if (bubble) bubble->Close();
    });
}

void BubbleDialog::Hide(ITutorialStageController* controller) {
    // Works on a copy, newest first, because closing runs callbacks and may lead to changes in
    // Opened. Bubbles opened by those callbacks aren't visited. A bubble without an owner is
    // closed whichever controller asks.
    for (const Ref<BubbleDialog>& bubble : std::vector(Opened.rbegin(), Opened.rend())) {
        if (!bubble) continue;
        const Component* tutorial = bubble->OwnerTutorial.Get();
        if (controller == nullptr || tutorial == nullptr || tutorial == &controller->AsComponent()) bubble->Close();
    }
}

void BubbleDialog::Close() {
    if (std::exchange(isClosing, true)) return;
    UITutorialInterface::StopMobTalking();
    // If the animation can't play, nothing else would call AnimatorFinish, so the group is removed
    // here. RunNext has to come last: a speech shown by the callback may reuse this bubble, and
    // hiding afterwards would take it away.
    if (!GetObject().IsActiveInScene() || !Anims || !Anims->Play("Hide")) AnimatorFinish();
    RunNext();
}

void BubbleDialog::RunNext() {
    // Emptied before the call, so the callback runs once and a new onNext that it sets through
    // Init survives.
    if (const Action<> next = std::exchange(onNext, {})) next();
}

void BubbleDialog::AnimatorFinish() {
    if (Owner()) Owner()->RemoveGroup(0.01f);
}

// The result is the distance from the middle of the screen as a share of its width. With
// kCenterForce at 1, a bubble at x = 900 on a screen 1000 wide gives 0.4, and SetPosition then
// moves a 300 wide bubble to x = -120.
float BubbleDialog::GetDesiredPos() const {
    if (!GameCamera::Camera()) return 0;
    return kCenterForce * (GameCamera::Camera()->WorldToScreen(GetObject().Position()).x / Screen::Size().x - 0.5f);
}

void BubbleDialog::SetPosition(float fraction) {
    currentPos = Clamp(fraction, -0.5f, 0.5f);
    if (!MoveableBubble) return;
    MoveableBubble->SetAnchoredPosition({-currentPos * MoveableBubble->Size().x, MoveableBubble->AnchoredPosition().y});
}

void BubbleDialog::OnUpdate() {
    constexpr float Tolerance = 0.3f;
    const float desired = GetDesiredPos();
    // Differences up to 0.3 are ignored, which spares the bubble constant small movements. From 0
    // towards 0.45 the force is the root of 0.15, about 0.39; with a frame of 0.02 seconds that
    // covers about 8% of the way.
    const float force = std::sqrt(Clamp01(std::abs(desired - currentPos) - Tolerance));
    if (force > 0) SetPosition(Lerp(currentPos, desired, Clamp01(force * 10 * static_cast<float>(Time::Delta()))));
}

void BubbleDialog::OnPointerClick(PointerEvent& event) {
    if (event.canClick) Close();
}

void BubbleDialog::OnCreate() {
    if (NextButton) NextButton->OnClick.Add<&BubbleDialog::Close>(this);
    if (Anims) Anims->Play("Show");
}

void BubbleDialog::OnEnable() {
    Bubble::OnEnable();
    // A bubble disabled while hiding may never reach the end of its animation, so its removal is
    // made up for here.
    if (isClosing && Owner()) Owner()->RemoveGroup();
}

void BubbleDialog::OnDestroy() {
    Bubble::OnDestroy();
    std::erase_if(Opened, [this](const Ref<BubbleDialog>& bubble) { return !bubble || bubble.Get() == this; });
    mapInput.Clear();
    // Set before the callback, so that a Close called from it does nothing. If the bubble was
    // closed normally, onNext is already empty and RunNext has no effect.
    isClosing = true;
    RunNext();
}

void BubbleDialogShowController::Show(const Ref<EntityBase>& entity, float seconds, std::string text,
                                      std::optional<ItemList> items, std::string caption) {
    // Stops the previous countdown, which would otherwise cut the new speech short. Only a
    // different speaker's bubble is closed, since BubbleDialog::Show can reuse that of the same
    // speaker.
    StopAll();
    if (std::exchange(speaker, entity) != entity && shown) shown->Close();
    shown = BubbleDialog::Show(
        entity,
        {.text = std::move(text), .followCamera = true, .items = std::move(items), .caption = std::move(caption)});
    Start(CloseAfter(seconds));
}

Routine<> BubbleDialogShowController::CloseAfter(float seconds) {
    co_await Seconds(seconds);
    if (const Ref<BubbleDialog> bubble = std::exchange(shown, nullptr)) bubble->Close();
}

}  // namespace Tolvar::SDK
