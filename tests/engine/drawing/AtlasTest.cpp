/*
 * Writes small content files, loads them through `Assets` and compares the objects with the
 * numbers in the files. The atlas test goes the whole way from a template over the sprite's name
 * to the view in the scene; the material test reads blending, numbers and a texture. An empty log
 * after loading shows that nothing was reported on the way.
 */
#include "engine/drawing/Atlas.h"

#include "engine/assets/TestContent.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "engine/gpu/Pixels.h"

namespace Engine {
namespace {

TEST(Atlas, GivesItsSpritesToWhoeverNamesThem) {
    TestContent content;
    content.Write("atlas/town.json", R"({
        "id": "atlas/town", "type": "Atlas", "image": "atlas/town.png",
        "sprites": [
            { "name": "house", "rect": [8, 4, 16, 8], "trim": [2, 1, 20, 10], "pivot": [0.5, 0],
              "border": [1, 2, 3, 4], "pixelsPerUnit": 10 },
            { "name": "tree", "rect": [0, 0, 4, 4], "trim": [0, 0, 4, 4] }
        ] })");
    // The pixels do not matter, but the size does: texture coordinates are fractions of 32 × 16.
    Gpu::Pixels(32, 16).SavePng(content.folder / "atlas/town.png");
    content.Write("views/house.json", R"({ "id": "views/house", "object": { "components": [
        { "type": "SpriteView", "sprite": "atlas/town#house", "sortingLayer": "Fog", "order": 3 } ] } })");

    const SceneObject& house = Assets::Get<Template>("views/house")->Spawn();
    EXPECT_EQ(content.engine.TakeLog(), "");
    const SpriteView& view = *house.Find<SpriteView>();
    EXPECT_EQ(view.GetSortingLayer(), SortingLayer::Fog);
    EXPECT_EQ(view.SortingOrder(), 3);
    const Sprite& sprite = *view.GetSprite();
    EXPECT_EQ(sprite.Picture()->Width(), 32);
    // 8 / 32 and 4 / 16 give the corner, 16 / 32 and 8 / 16 the size.
    EXPECT_EQ(sprite.Uv(), (Rectangle{{0.25f, 0.25f}, {0.5f, 0.5f}}));
    // The size here is that of the packed part, 16 × 8, and not the 20 × 10 of the file, which is
    // the size before trimming.
    EXPECT_EQ(sprite.Trim(), (Rectangle{{2, 1}, {16, 8}}));
    EXPECT_EQ(sprite.Border(), (SpriteBorder{1, 2, 3, 4}));
    // The untrimmed 20 × 10 pixels count, at 10 pixels per unit. The pivot is at the middle of the
    // lower edge, so the centre of the bounds lies half a unit above the object.
    EXPECT_EQ(view.Size(), (Vec2{2, 1}));
    EXPECT_EQ(view.WorldBounds(), (Bounds{{0, 0.5f, 0}, {2, 1, 0}}));
}

TEST(Material, TakesItsValuesFromItsFile) {
    TestContent content;
    Gpu::Pixels(2, 2).SavePng(content.folder / "wave.png");
    content.Write("water.json", R"({ "id": "water", "type": "Material", "shader": "water", "queue": 2,
        "sourceBlend": "One", "destinationBlend": "One",
        "numbers": { "speed": [0.5], "tone": [1, 0, 0, 1] }, "textures": { "wave": "wave.png" } })");
    const Ref<Material> water = Assets::Get<Material>("water");
    EXPECT_EQ(content.engine.TakeLog(), "");
    EXPECT_EQ(water->Queue(), 2);
    EXPECT_EQ(water->Blend(), Gpu::AdditiveBlend);
    const auto value = [&](const char* name) { return water->Values().Find(Gpu::ShaderValue::Name(name)); };
    // The count of numbers decides the type: one makes a float, four make a colour.
    EXPECT_EQ(*value("speed"), Gpu::ShaderValue(value("speed")->name, 0.5f));
    EXPECT_EQ(*value("tone"), Gpu::ShaderValue(value("tone")->name, Color{1, 0, 0, 1}));
    EXPECT_EQ(value("wave")->texture->Width(), 2);
    EXPECT_EQ(value("depth"), nullptr);
}

}  // namespace
}  // namespace Engine
