/*
 * Passes one sprite to each view in the list and skips entries without a view. A null sprite is
 * passed on like any other.
 */
#include "presentation/sorting/SpriteSetter.h"

#include "engine/drawing/SpriteView.h"

namespace Tolvar::SDK {

void SpriteSetter::Describe(TypeBuilder<SpriteSetter>& type) {
    type.Name("Tolvar.SDK.SpriteSetter")
        .Base<Component>()
        .Field("sprites", &SpriteSetter::sprites)
        .Operation("Set", &SpriteSetter::Set);
}

void SpriteSetter::Set(Ref<Sprite> sprite) {
    for (const Ref<SpriteView>& view : sprites) {
        if (view) view->SetSprite(sprite);
    }
}

}  // namespace Tolvar::SDK
