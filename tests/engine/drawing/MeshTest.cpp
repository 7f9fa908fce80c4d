/*
 * Loads a sound mesh and a broken one from JSON and checks their contents and the logged
 * complaint.
 */
#include "engine/drawing/Mesh.h"

#include "engine/assets/TestContent.h"

namespace Engine {

TEST(Mesh, ComesFromAFile) {
    TestContent content;
    content.Write("square.json", R"({"type": "Mesh", "corners": [[0, 0, 0], [2, 0, 0], [2, 0, 4], [0, 0, 4]],
        "uvs": [[0, 0], [1, 0], [1, 1]], "triangles": [0, 1, 2, 0, 2, 3]})");
    content.Write("torn.json", R"({"type": "Mesh", "corners": [[0, 0, 0]], "triangles": [0, 0, 1]})");
    const Ref<Mesh> square = Assets::Get<Mesh>("square");
    // Bounds hold centre and size: x from 0 to 2 and z from 0 to 4 give the centre (1, 0, 2).
    EXPECT_EQ(square->GetBounds(), (Bounds{{1, 0, 2}, {2, 0, 4}}));
    EXPECT_EQ(square->Vertices()[2].uv, (Vec2{1, 1}));
    EXPECT_EQ(square->Parts(), (std::vector<std::vector<uint32_t>>{{0, 1, 2, 0, 2, 3}}));

    // One index out of range empties the whole mesh.
    EXPECT_TRUE(Assets::Get<Mesh>("torn")->Vertices().empty());
    EXPECT_EQ(content.engine.TakeLog(), "torn: a triangle has corner 1 of 1");
}

}  // namespace Engine
