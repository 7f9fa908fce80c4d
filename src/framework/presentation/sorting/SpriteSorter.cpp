/*
 * Orders sprites at each frame's end by their offset from this object towards the camera. The
 * sprite list and the direction are taken once per run, so only movement is followed.
 */
#include "presentation/sorting/SpriteSorter.h"

#include "engine/drawing/SpriteView.h"
#include "engine/routines/Wait.h"
#include "presentation/sorting/ViewOrder.h"

namespace Tolvar::SDK {

void SpriteSorter::Describe(TypeBuilder<SpriteSorter>& type) { type.Name("Tolvar.SDK.SpriteSorter").Base<Component>(); }

Routine<> SpriteSorter::Sort() {
    co_await EndOfFrame();  // let the code that adds children assign their sprites first
    const Vec3 towardsCamera = ViewOrder::Axis();
    const std::vector<Ref<SpriteView>> sprites = GetObject().FindAllBelow<SpriteView>(Search::All);
    while (true) {
        const Vec3 own = GetObject().Position();
        for (const Ref<SpriteView>& sprite : sprites) {
            if (!sprite) continue;
            // A sprite 0.5 units nearer to the camera than this object gets 500.
            sprite->SetSortingOrder(ViewOrder::Along(towardsCamera, sprite->GetObject().Position() - own));
        }
        co_await EndOfFrame();
    }
}

}  // namespace Tolvar::SDK
