/*
 * Makes a balloon with a randomly picked sprite rise from its parent's origin. Reset starts Rise,
 * which has no end of its own and runs until it is stopped or restarted.
 */
#include "world/bubbles/BalloonBubble.h"

#include "engine/chance/Random.h"
#include "engine/drawing/SpriteView.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void BalloonBubble::Describe(TypeBuilder<BalloonBubble>& type) {
    type.Base<Bubble>()
        .Field("sprite", &BalloonBubble::sprite)
        .Field("image", &BalloonBubble::image)
        .Operation("Reset", &BalloonBubble::Reset)
        .Operation("StopBaloon", &BalloonBubble::StopBaloon);
}

void BalloonBubble::Reset() {
    image->SetSprite(Random::Shared().Pick(sprite));
    Restart(rise, Rise());
}

void BalloonBubble::StopBaloon() {
    rise.Stop();
    Component::Destroy();
}

Routine<> BalloonBubble::Rise() {
    constexpr double UnitsPerSecond = 3;
    // Height grows with elapsed time, not with frames: after two seconds the balloon is 6 units
    // up, at any frame rate.
    for (double height = 0;; height += Time::Delta() * UnitsPerSecond) {
        GetObject().SetLocalPosition(Up * static_cast<float>(height));
        co_await Frame();
    }
}

}  // namespace Tolvar::SDK
