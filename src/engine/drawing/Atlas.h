#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine {

/// A texture with many sprites, which are its parts. Consecutive sprites from one atlas share a draw call.
class Atlas final : public Asset {
public:
    static void Describe(TypeBuilder<Atlas>& type);

    Ref<Sprite> Find(std::string_view name) const { return Cast<Sprite>(FindPart(name)); }

    void OnFilled() override;

private:
    /// A sprite as the content build writes it. All values are pixels from the lower left.
    struct Entry {
        static void Describe(TypeBuilder<Entry>& type);

        std::string name;
        Rectangle rect;  // in the texture
        Rectangle trim;  // the offset in the untrimmed image, and that image's size
        Vec2 pivot{0.5f, 0.5f};
        std::array<float, 4> border{};  // left, bottom, right, top
        float pixelsPerUnit = 100;
    };

    Ref<Texture> image;
    std::vector<Entry> sprites;
};

}  // namespace Engine
