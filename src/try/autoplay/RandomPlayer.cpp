/*
 * Plays by chance: each move draws a number that picks the gesture, and a random pause follows.
 * Targets are looked up at the moment of the move, and if no button or card is in reach, a random
 * point serves instead. All draws come from the one seeded `random`, so their number and order
 * decide how a seed plays out.
 */
#include "try/autoplay/RandomPlayer.h"

#include "engine/canvas/widgets/Button.h"
#include "engine/input/Screen.h"
#include "engine/scene/Scene.h"
#include "entities/registry/PlayerEntities.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "land/areas/Area.h"
#include "try/autoplay/Autoplayer.h"
#include "try/Screenplay.h"
#include "try/Stage.h"

namespace Try {

using namespace SDK;

void RandomPlayer::Play(int moves) {
    // Short pauses interrupt animations; longer ones let them end.
    constexpr double Pauses[] = {0, 0, 0.1, 0.3, 0.3, 0.8};
    for (int move = 0; move < moves; ++move) {
        try {
            MakeMove();
        } catch (const Failure&) {
            hands.Do("release");  // The target has moved out of reach.
        }
        hands.Do(fmt::format("wait {}", random.Pick(Pauses)));
    }
}

void RandomPlayer::MakeMove() {
    constexpr int Jumps[] = {5, 60, 600, 7200, 200'000, -30, -4000, -100'000};
    // Each limit is tested only if the earlier ones failed, so a branch gets the gap between two
    // limits: 73 to 87 drags, and 94 alone pinches.
    const int percent = random.Whole(0, 100);
    if (percent < 45) return hands.Do("tap " + AnyReachable<Button>() + (percent < 15 ? " 3 0.1" : ""));
    if (percent < 65) return VisitEntity();
    if (percent < 73) return hands.Do("tap " + AnyPoint());
    if (percent < 88) {
        const std::string from = AnyReachable<DragItemPrefab>();
        return hands.Do(fmt::format("drag {} {} 0.2", from, AnyPoint()));
    }
    if (percent < 94) return hands.Do("key back");
    if (percent < 95) return hands.Do(fmt::format("pinch {}", random.Between(0.6f, 1.6f)));
    hands.Do(fmt::format("{} {}", percent < 98 ? "clock" : "away", random.Pick(Jumps)));
}

// Taps an entity, or holds it for long enough to pick it up and carries it off.
void RandomPlayer::VisitEntity() {
    const auto open = PlayerEntities::Current()->FindAll(
        [](const EntityBase& each) { return each.ViewGameObject() && Autoplayer::IsInReach(each); });
    if (open.empty()) return;
    const Ref<EntityBase> entity = random.Pick(open);
    // Only a zero goes on to carry the entity off.
    if (random.Whole(0, 8) > 0) return hands.Tap(*entity);
    const Vec3 place = entity->Position();
    hands.LookAt(place);
    // If a line after this press throws, Play sends the release.
    hands.Do(fmt::format("press @{},{}", place.x, place.z));
    hands.Do("wait 1.5");
    hands.Do("move " + AnyPoint());
    hands.Do("release");
}

std::string RandomPlayer::AnyPoint() {
    // Drawn in its own statement, because C++ doesn't fix the order in which arguments are
    // evaluated, and x and y could swap their draws.
    const int x = random.Whole(0, static_cast<int>(Screen::Size().x));
    return fmt::format("{} {}", x, random.Whole(0, static_cast<int>(Screen::Size().y)));
}

template<class T>
std::string RandomPlayer::AnyReachable() {
    std::vector<Ref<T>> found = Scenes::FindAll<T>();
    std::erase_if(found, [](const Ref<T>& each) { return !Stage::IsReachable(each->GetObject()); });
    return found.empty() ? AnyPoint() : Gestures::PointOf(random.Pick(found)->GetObject());
}

}  // namespace Try
