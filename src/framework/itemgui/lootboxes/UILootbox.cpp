/*
 * Shows reward boxes one at a time from a queue. An announcement or a direct call adds an element
 * and opens the window, which moves the front element into the active slot and runs a coroutine
 * over it: present, opening, particle flights, tap. Hits from the flights count up the widgets,
 * and a list of live flights tells whether a tap has to cut them short. The active element is
 * settled, with its drop effect and callback, when the show goes on to the next box or the window
 * closes.
 */
#include "itemgui/lootboxes/UILootbox.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "core/runtime/AudioController.h"
#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/particles/Particles.h"
#include "entities/base/EntityData.h"
#include "gui/lists/GUIList.h"
#include "gui/videos/UIVideoButton.h"
#include "itemgui/flights/AttractedParticles.h"
#include "itemgui/lootboxes/RewardFlights.h"
#include "player/profile/Player.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/Sound.h"
#include "units/appearance/MobPrefabPool.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

// UILootboxItem -------------------------------------------------------------------------------------------------------

void UILootboxItem::Describe(TypeBuilder<UILootboxItem>& type) {
    type.Name("UILootboxItem").Base<ItemPrefab>().Field("Animations", &UILootboxItem::animations);
}

void UILootboxItem::OnEnable() {
    ItemPrefab::OnEnable();
    visibleCount = 1;
}

void UILootboxItem::Pause() { animations->SetSpeed(0); }
void UILootboxItem::Unpause() { animations->SetSpeed(1); }
bool UILootboxItem::IsPaused() const { return animations->Speed() <= 0; }
void UILootboxItem::Hit(double count) { ShowHit(RewardFlights::Approach(visibleCount, count)); }

void UILootboxItem::ShowHit(double count) {
    // A hit resumes the animation, so IsPaused tells whether a widget is still waiting for its
    // first one.
    Unpause();
    animations->SetTrigger("hit");
    visibleCount = count;
    text->SetText(ToStringShortened(visibleCount));
}

// UILootbox -----------------------------------------------------------------------------------------------------------

void UILootbox::Describe(TypeBuilder<UILootbox>& type) {
    type.Name("UILootbox")
        .Base<WindowBase>()
        .Field("presentPrefabPool", &UILootbox::presentPrefabPool)
        .Field("mobPrefabPool", &UILootbox::mobPrefabPool)
        .Field("mobText", &UILootbox::mobText)
        .Field("itemList", &UILootbox::itemList)
        .Field("itemEffect", &UILootbox::itemEffect)
        .Field("presentTypes", &UILootbox::presentTypes)
        .Field("playOnPresentSpawn", &UILootbox::playOnPresentSpawn)
        .Field("mobs", &UILootbox::mobs)
        .Field("animOnCollect", &UILootbox::animOnCollect)
        .Field("doubleRewardButton", &UILootbox::doubleRewardButton)
        .Field("takeRewardButton", &UILootbox::takeRewardButton)
        .Operation("GoNext", &UILootbox::GoNext);
}

void UILootbox::OnCreate() {
    announcements.Add<&UILootbox::Announce>(LootboxController::OnOpen, this);
    // The next profile hasn't received what the waiting boxes hold.
    announcements.Add(Player::OnUnload, this, [this] { showQueue.clear(); });
}

void UILootbox::OnDestroy() {
    announcements.Clear();
    showQueue.clear();
    activeElem.reset();
}

void UILootbox::Announce(const LootboxOpening& opening) {
    const Lootbox& box = *opening.lootbox;
    if (!box.MajorCharacter.Entity) {
        // A box without a major character isn't shown; its caller gets the callback at once
        // instead of waiting for a show.
        if (opening.onCollected.IsLiving()) opening.onCollected();
        return;
    }
    Show({.Items = box.Reward,
          .PlayDropEffect = opening.playDropEffect,
          .OnCollect = opening.onCollected,
          .MobPrefab = box.MajorCharacter.GetPrefab(),
          .MobText = box.CharacterTag.empty() ? "" : Language::Get(box.CharacterTag),
          .DoubleRewardTag = box.DoubleRewardTag,
          .InQueue = opening.inQueue});
}

void UILootbox::Show(QueueElem element) {
    const Ref<UILootbox> window = GUIManager::GetWindow<UILootbox>();
    // Comes before any opening, since TryOpen refuses an empty queue. If the window is already
    // open, Play finds the element when the current box is done.
    window->showQueue.push_back(std::move(element));
    if (window->IsOpened()) return;
    if (window->showQueue.back().InQueue) {
        window->OpenWindowQueued();
    } else {
        window->Open();
    }
}

void UILootbox::OnOpen() {
    if (takeRewardButton) subscriptions.Add(takeRewardButton->OnClick, this, [this] { Close(); });
    PlayNext();
}

void UILootbox::OnClose() {
    // The window can close at any point of Play, so whatever the coroutine would have undone later
    // is undone here: the looping sound, the camera block and the flights.
    StopAll();
    StopSparkles();
    GameCamera::Unblock(this);
    ClearParticles();
    CollectActive();
}

// The buttons close the window even if more boxes are waiting.
void UILootbox::OnAfterClose() {
    if (!IsOpened() && !showQueue.empty()) OpenWindowQueued();
}

// The show ------------------------------------------------------------------------------------------------------------

void UILootbox::PlayNext() {
    StopAll();
    // Needs a waiting element: TryOpen lets the window open only with one, and Play checks the
    // queue before it comes back here.
    activeElem = std::move(showQueue.front());
    showQueue.pop_front();
    doubleReward = false;
    if (doubleRewardButton) OfferDoubling();
    // Play takes a copy, as CollectActive empties activeElem while the coroutine is still running.
    Start(Play(*activeElem));
}

// The second reward is paid together with the drop effects, so a box without them offers no video.
void UILootbox::OfferDoubling() {
    doubleRewardButton->GetObject().SetActive(activeElem->PlayDropEffect && !activeElem->DoubleRewardTag.empty());
    const auto onWatched = [this] {
        // Must be set before Close, because OnClose leads to CollectActive, which reads it.
        doubleReward = true;
        Close();
    };
    doubleRewardButton->Init(Action<>(this, onWatched), activeElem->DoubleRewardTag);
}

Routine<> UILootbox::Play(QueueElem element) {
    itemList->Clear();
    GameCamera::Block(this, Restrictions::Everything);
    const Ref<StateAnimator> present = ShowFigures(element);
    co_await Seconds(0.5);

    if (present) present->Play("Idle");
    AudioController::Play("cardboard_put");
    PlaySpawnEffects();
    co_await Seconds(1);

    AudioController::Play("boxPick");
    AudioController::Play("unwrap");
    if (present) present->Fade("Open", 0.2f);
    for (const Ref<MobPrefabPool>& mob : mobs) mob->RestartClickerAnim(animOnCollect);
    co_await Seconds(1);

    AudioController::Play("fly_out");
    AudioController::Play("shining");
    sparkles = Sound::Play("sparkles_loop");
    for (const Shared<Item>& item : element.Items) {
        const Ref<UILootboxItem> widget = itemList->GetItem<UILootboxItem>();
        widget->Pause();
        widget->Init(item);
    }
    co_await Seconds(0.2);

    // Forgets taps made during the opening. A tap during the loop below stays set, so WaitForTap
    // returns as soon as the last item has been sent.
    goNext = false;
    GameCamera::Unblock(this);
    pitchOffset = -0.1f;
    const Vec3 start = present ? present->GetObject().ToWorld().Point({0, 0.3f, 0}) : GetObject().Position();
    const int count = static_cast<int>(element.Items.size());
    for (int i = 0; i < count; ++i) {
        SendItem(i, *element.Items[static_cast<size_t>(i)], start);
        co_await Seconds(0.25);
    }
    co_await WaitForTap();

    StopSparkles();
    // Flights are left if the tap came before the last hits. They are removed, all widgets jump to
    // their final counts, and another tap is needed to go on; if everything has landed, the first
    // tap is enough.
    if (!activeParticles.empty()) {
        ClearParticles();
        for (int i = count - 1; i >= 0; --i) {
            itemList->GetItem<UILootboxItem>(i)->LastHit(element.Items[static_cast<size_t>(i)]->Count());
        }
        co_await WaitForTap();
    }

    if (presentPrefabPool->CurrentPrefab()) {
        AudioController::Play("fush");
        presentPrefabPool->Deinit();
        PlaySpawnEffects();
    }
    if (showQueue.empty()) co_return Close();
    // The window stays open, so OnClose won't settle this box. It must happen before PlayNext,
    // which replaces activeElem and clears the widgets that the drop starts from.
    CollectActive();
    if (IsOpened()) PlayNext();
}

/// Returns the present's animator, if there is one.
Ref<StateAnimator> UILootbox::ShowFigures(const QueueElem& element) {
    mobPrefabPool->GetObject().SetActive(static_cast<bool>(element.MobPrefab));
    if (element.MobPrefab) {
        mobPrefabPool->Init(element.MobPrefab);
        if (mobText && !element.MobText.empty()) mobText->SetText(element.MobText);
    }
    if (presentTypes.empty()) return nullptr;
    // Levels beyond the list use its last present: with three templates, Legendary (3) gives index
    // 2.
    const size_t index = std::min(static_cast<size_t>(element.Level), presentTypes.size() - 1);
    const Ref<SceneObject> present = presentPrefabPool->Init(presentTypes[index]);
    return present ? present->FindBelow<StateAnimator>() : nullptr;
}

void UILootbox::SendItem(int index, const Item& item, Vec3 start) {
    const Ref<UILootboxItem> widget = itemList->GetItem<UILootboxItem>(index);
    // The handler needs the flight to take it off the list, but the flight is known only when Send
    // returns, so both share this slot. If nothing flies, the handler runs while the slot is still
    // null, and null is never added to the list.
    const auto flight = std::make_shared<Ref<AttractedParticles>>();
    const auto hit = [this, widget, flight, count = item.Count()](bool isLast) {
        // Comes before the hit is shown, because that unpauses the widget and the first hit has
        // its own sound.
        PlayHitSound(*widget);
        if (!isLast) return widget->Hit(count);
        widget->LastHit(count);
        std::erase(activeParticles, *flight);
    };
    *flight = RewardFlights::Send(itemEffect, item, start, widget->GetObject(), Action<bool>(this, hit));
    if (*flight) activeParticles.push_back(*flight);
}

void UILootbox::PlayHitSound(const UILootboxItem& widget) {
    if (const Ref<AudioObject> sound = Sound::Play(widget.IsPaused() ? "shine_vibrato" : "shine_short")) {
        sound->SetPitch(sound->pitch() + pitchOffset);
    }
    // Moves 5% of the way towards 0.5, so the pitch rises ever more slowly: from -0.1 to -0.07,
    // then to -0.0415.
    pitchOffset += (0.5f - pitchOffset) * 0.05f;
}

Routine<> UILootbox::WaitForTap() {
    while (!std::exchange(goNext, false)) co_await Frame();
}

void UILootbox::PlaySpawnEffects() const {
    for (const Ref<Particles>& effect : playOnPresentSpawn) effect->Play();
}

void UILootbox::StopSparkles() {
    if (const Ref<AudioObject> sound = std::exchange(sparkles, {})) sound->Stop(0.25f);
}

void UILootbox::ClearParticles() {
    for (const Ref<AttractedParticles>& flight : std::exchange(activeParticles, {})) {
        if (flight) flight->Despawn();
    }
}

void UILootbox::CollectActive() {
    // Empties the slot before anything is paid or called, so a box is settled once even if the
    // callback closes the window and leads back here.
    const std::optional<QueueElem> element = std::exchange(activeElem, {});
    if (!element) return;
    if (element->PlayDropEffect) {
        if (doubleReward) {
            // The first set is already in the inventory. This adds the second without a display,
            // and the drop below shows both together: 50 coins fly as 100.
            PlayerItems::Current()->AddItems(element->Items, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        }
        RewardFlights::Drop(element->Items, *itemList, doubleReward ? 2 : 1);
    }
    if (element->OnCollect.IsLiving()) element->OnCollect();
}

}  // namespace Tolvar::SDK
