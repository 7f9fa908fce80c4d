/*
 * Registers the atlas fields for loading and turns each loaded entry into a Sprite part that
 * shares the atlas texture. OnFilled needs the image and entries to be in place.
 */
#include "engine/drawing/Atlas.h"

#include "engine/drawing/Sortable.h"

namespace Engine {

void Atlas::Entry::Describe(TypeBuilder<Entry>& type) {
    type.Field("name", &Entry::name)
        .Field("rect", &Entry::rect)
        .Field("trim", &Entry::trim)
        .Field("pivot", &Entry::pivot)
        .Field("border", &Entry::border)
        .Field("pixelsPerUnit", &Entry::pixelsPerUnit);
}

void Atlas::Describe(TypeBuilder<Atlas>& type) {
    type.Name("Atlas").Base<Asset>().Field("image", &Atlas::image).Field("sprites", &Atlas::sprites);
}

void Atlas::OnFilled() {
    for (const Entry& entry : sprites) {
        Sprite& sprite = AddPart<Sprite>(entry.name);
        sprite.texture = image;
        sprite.source = entry.rect;
        // The trim rectangle mixes two things: its position is the offset of the kept pixels, but
        // its size is that of the whole untrimmed image.
        sprite.trim = entry.trim.position;
        sprite.size = entry.trim.size;
        sprite.pivot = entry.pivot;
        const auto& [left, bottom, right, top] = entry.border;
        sprite.border = {left, bottom, right, top};
        sprite.pixelsPerUnit = entry.pixelsPerUnit;
    }
    Sortable::SortAnew();
}

}  // namespace Engine
