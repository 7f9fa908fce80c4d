/*
 * Plays a short firework show from a pool of scene objects. Play finds the component, Open checks
 * the scene's age, activates the object and starts the Show routine, which lights the fireworks
 * one by one and closes the object at the end. Opening again during a show restarts it with the
 * same pool.
 */
#include "itemgui/rewards/FestivalFireworks.h"

#include "engine/assets/Template.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

constinit Ref<FestivalFireworks> FestivalFireworks::instance;

void FestivalFireworks::Describe(TypeBuilder<FestivalFireworks>& type) {
    type.Name("FestivalFireworks")
        .Base<Component>()
        .Field("fireworkPrefab", &FestivalFireworks::fireworkPrefab)
        .Field("fireworkCount", &FestivalFireworks::fireworkCount)
        .Operation("Open", &FestivalFireworks::Open)
        .Operation("Close", &FestivalFireworks::Close);
}

void FestivalFireworks::Play() {
    // The lookup serves a call that comes before OnCreate has set the instance; its result is kept
    // for later calls.
    if (!instance && GUIManager::Instance()) {
        instance = GUIManager::Instance()->GetObject().FindBelow<FestivalFireworks>(Search::All);
    }
    if (!instance) return Log::Error("Fireworks is null");
    instance->Open();
}

// Only a check, despite the name: it opens nothing.
bool FestivalFireworks::TryOpen() { return Scenes::SecondsSinceLoad() >= 5; }

void FestivalFireworks::Open() {
    if (!TryOpen()) return;
    GetObject().SetActive(true);
    // A routine left running would share the pool with the new one and switch off its fireworks,
    // so it has to end first.
    StopAll();
    Start(Show());
}

Vec2 FestivalFireworks::NewFireworkTransform() {
    return {static_cast<float>(Random::Shared().Whole(-450, 450)),
            static_cast<float>(Random::Shared().Whole(-250, 250))};
}

Routine<> FestivalFireworks::Show() {
    for (const Ref<SceneObject>& firework : fireworks) firework->SetActive(false);  // A show may have been cut short.
    // cmp_less compares the signed count with the unsigned index by value, so a negative count
    // lights nothing. The test for an empty list keeps Pick from having nothing to choose from.
    for (size_t i = 0; std::cmp_less(i, fireworkCount) && !fireworkPrefab.empty(); ++i) {
        // The pool only grows, one slot at a time. A slot keeps the template picked when it was
        // built; later shows change just its place.
        if (i == fireworks.size()) fireworks.emplace_back(&Random::Shared().Pick(fireworkPrefab)->Build(&GetObject()));
        const Vec2 place = NewFireworkTransform();
        fireworks[i]->SetLocalScale({1, 1, 1});
        fireworks[i]->SetLocalPosition({place.x, place.y, 0});
        fireworks[i]->SetActive(true);
        co_await Seconds(0.2);
    }
    // With 10 fireworks the last one lights after 1.8 seconds and this wait starts at about 2, so
    // the fireworks begin to go out after about 7, one per frame.
    co_await Seconds(5);
    for (const Ref<SceneObject>& firework : fireworks) {
        firework->SetActive(false);
        co_await Frame();
    }
    Close();
}

}  // namespace Tolvar::SDK
