/*
 * Runs one bubble per yard as a chain of routines. AnimalBubbleCreator makes the bubble when a
 * yard's view appears and hands it the yard through Init, which starts Check. Check goes through
 * the animals, asks IconFor what to show and waits for Visit, which shows the bubble, lets Follow
 * move it and hides it again. `currentAnimal` is set just for the visit; HideBubble clears it,
 * which tells Visit that the bubble was hidden early.
 */
#include "units/animals/AnimalBubble.h"

#include "core/runtime/Clocks.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/chance/Random.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "entities/production/ComponentJobQueue.h"
#include "player/profile/Player.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

constexpr double DelayDuration = 3;  // the seconds for which one animal is shown
constexpr int64_t MinSkipGlobal = 10;

float BubblePause() { return Random::Shared().Between(8, 12); }

}  // namespace

constinit StaticEvent<EntityBase&> AnimalBubble::OnYardNotification;

void AnimalBubble::Describe(TypeBuilder<AnimalBubble>& type) {
    type.Name("AnimalBubble")
        .Base<Bubble>()
        .Field("image", &AnimalBubble::image)
        .Field("MyTransform", &AnimalBubble::myTransform)
        .Field("AnimationTransform", &AnimalBubble::animationTransform)
        .Field("MyAnimation", &AnimalBubble::myAnimation);
}

// Starts the cycle itself, because OnEnable doesn't start one until a yard is set.
void AnimalBubble::Init(EntityYard& yard) {
    currentYard = &yard;
    Restart(checking, Check());
}

void AnimalBubble::OnEnable() {
    Bubble::OnEnable();
    // A visit cut short by disabling may have left the visible part on.
    if (myTransform) myTransform->SetActive(false);
    if (currentYard) Restart(checking, Check());
}

void AnimalBubble::OnDisable() {
    Bubble::OnDisable();
    Unsubscribe();
}

Routine<> AnimalBubble::Check() {
    Unsubscribe();
    co_await Seconds(Random::Shared().Between(2, 5));
    while (currentYard) {
        bool wasAnyShown = false;
        // A copy, so the yard's list may change while the routine waits between animals.
        const std::vector<Ref<EntityAnimal>> animals = currentYard->Units();
        for (const Ref<EntityAnimal>& animal : animals) {
            while (Clocks::time < MinSkipGlobal) co_await Seconds(BubblePause());
            const Ref<Sprite> icon = animal && animal->ViewObject() ? IconFor(*animal) : nullptr;
            if (!icon) continue;
            wasAnyShown = true;
            co_await Visit(animal, icon);
            co_await Seconds(BubblePause());
        }
        // Without this pause, a round in which no animal needs anything would start over at once
        // and never give up control.
        if (!wasAnyShown) co_await Seconds(BubblePause());
    }
}

// Looks at the first recipe alone. A recipe above the player's level shows nothing; a waiting drop
// comes before a running job, so an animal with both shows the collector image. An idle animal
// shows its recipe's first component, or the product itself if the recipe has none.
Ref<Sprite> AnimalBubble::IconFor(const EntityAnimal& animal) {
    const ComponentJobQueueData& jobs = *animal.Jobs();
    if (jobs.RecipeList.empty()) return nullptr;
    const ItemCraftData& recipe = *jobs.RecipeList.front();
    if (recipe.Level > Player::Current()->Level()) return nullptr;
    if (jobs.GotDrop()) return jobs.Settings().CollectorImage();
    if (jobs.GotJob()) return nullptr;
    const Ref<ItemData>& wanted = recipe.Components.empty() ? recipe.Item.data : recipe.Components.front().data;
    return wanted ? wanted->Icon() : nullptr;
}

Routine<> AnimalBubble::Visit(Ref<EntityAnimal> animal, Ref<Sprite> icon) {
    currentAnimal = animal->Jobs();
    // Collecting the drop or starting a job during the visit makes the icon out of date, so either
    // one hides the bubble early.
    animalSubscriptions.Add<&AnimalBubble::HideBubble>(currentAnimal->OnDropsClaimed, this);
    animalSubscriptions.Add<&AnimalBubble::HideBubble>(currentAnimal->OnProduceBegin, this);
    const RoutineRef<> following = ShowBubble(icon);
    co_await Seconds(DelayDuration);

    following.Stop();
    // Null means HideBubble already ran during the wait, so the clip isn't played a second time.
    if (currentAnimal) {
        HideBubble();
        const Ref<AnimationClip> clip = myAnimation ? myAnimation->Find("Hide") : nullptr;
        // The object stays active until the clip has ended; switching it off now would cut the
        // animation short.
        if (clip) co_await Seconds(clip->Length());
    }
    myTransform->SetActive(false);
}

RoutineRef<> AnimalBubble::ShowBubble(const Ref<Sprite>& icon) {
    myTransform->SetActive(true);
    image->SetSprite(icon);
    if (currentYard) OnYardNotification.Raise(*currentYard);
    if (myAnimation) myAnimation->Play("Show");
    return Start(Follow(currentAnimal->Entity()));
}

// Runs until Visit stops it, updating the position once a frame. Without a bubble node it ends at
// once and the bubble stays where it was.
Routine<> AnimalBubble::Follow(Ref<EntityBase> animal) {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*animal);
    while (node) {
        myTransform->SetPosition(node->GetObject().Position());
        co_await EndOfFrame();
    }
}

void AnimalBubble::HideBubble() {
    if (BubbleVisible() && myAnimation) myAnimation->Play("Hide");
    Unsubscribe();
}

void AnimalBubble::Unsubscribe() {
    animalSubscriptions.Clear();
    currentAnimal = nullptr;
}

// AnimalBubbleCreator -------------------------------------------------------------------------------------------------

void AnimalBubbleCreator::Describe(TypeBuilder<AnimalBubbleCreator>& type) {
    type.Name("AnimalBubbleCreator").Base<Component>();
}

void AnimalBubbleCreator::OnEnable() {
    subscriptions.Add<&AnimalBubbleCreator::NoteVisibility>(EntityBase::OnEntityVisibility, this);
    subscriptions.Add(Player::OnBeforeLoad, this, [] { Reset(); });
}

void AnimalBubbleCreator::NoteVisibility(EntityView& view, bool isVisible) {
    if (!isVisible) {
        // Forgetting the yard lets Create give it a new bubble when its view appears again.
        yards.erase(view.Entity());
    } else if (view.Entity()) {
        Create(*view.Entity());
    }
}

void AnimalBubbleCreator::Create(EntityBase& entity) {
    auto* const yard = dynamic_cast<EntityYard*>(&entity);
    if (yard == nullptr || yards.contains(&entity)) return;
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(entity);
    const Ref<AnimalBubble> bubble = node ? Bubbles::BPrefab<AnimalBubble>(BubbleType::Animal) : nullptr;
    // The yard isn't recorded in this case, so its next appearance tries again.
    if (!bubble) return;
    Bubbles::ShowCustom(*node, "animal", {bubble});
    bubble->Init(*yard);
    yards.emplace(&entity);
}

}  // namespace Tolvar::SDK
