/*
 * Builds the small world that the camera tests share and plays the player's hand in it. Load
 * writes a map as JSON, loads it and waits until the camera rests; Eye() and Button() work only
 * after that, as they go through the camera's instance. Press, MoveTo and Release move the first
 * finger and run a frame for each change, so results can be checked right after them.
 */
#pragma once

#include "engine/assets/TestContent.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"
#include "world/Types.h"

namespace Tolvar::SDK {

/// A camera over a wide ground, on a screen of 1280 × 720 pixels, with a button in its lower left corner.
class CameraTest : public testing::Test {
protected:
    CameraTest() { RegisterWorldTypes(); }

    /// `settings` and `border` are extra JSON fields for the camera and its border, each with a leading comma.
    void Load(const std::string& settings = "", const std::string& border = "") {
        // From (-20, 28.28, -20), tilted and turned by 45 degrees, the camera looks at the origin.
        // The border is turned by 45 degrees as well, so its sides run along those of the screen.
        content.Write("scenes/map.json", R"({"object": {"children": [
            {"components": [{"type": "SceneData", "key": "map", "data":
                {"cam": {"type": "Tolvar.SDK.GameCamera.SerializeData", "Border": "#border", "StartingPoint": [1, 0, 2]}}}]},
            {"rotation": [0, 45, 0], "components": [{"type": "GameCameraBorder", "key": "border", "Size": [100, 100])" +
                                             border + R"(}]},
            {"name": "camera", "tag": "MainCamera", "position": [-20, 28.28, -20], "rotation": [45, 45, 0],
             "components": [{"type": "Camera"}, {"type": "GameCamera")" +
                                             settings + R"(}]},
            {"name": "interface", "layer": 1, "components": [{"type": "Canvas", "camera": "#eye"}, {"type": "Rect"}],
             "children": [
                 {"tag": "GUICamera", "components": [{"type": "Camera", "key": "eye", "overlay": true, "layerMask": 2}]},
                 {"name": "button", "components": [{"type": "Image"}, {"type": "Rect", "size": [100, 100],
                     "lowerAnchor": [0, 0], "upperAnchor": [0, 0], "pivot": [0, 0]}]}]}]}})");
        Scenes::Load("map");
        // A mistake in the extra fields would show up in the log. A failure leaves Load, but not
        // the test that called it.
        ASSERT_EQ(content.engine.TakeLog(), "");
        Step(2 * 64);  // wait for the opening zoom
    }
    GameCamera& Eye() { return *GameCamera::Instance(); }
    // Index 3 counts the scene's root objects in the order of the JSON above, so another root
    // before the interface would break this.
    SceneObject& Button() { return *Eye().GetObject().GetScene()->Roots()[3]->Child("button"); }
    void Step(int frames = 1) { content.engine.Step(frames); }
    std::string TakeLog() { return content.engine.TakeLog(); }

    static constexpr Vec2 Middle{640, 360}, OnButton{50, 50};
    void Press(Vec2 point) {
        hand.Press(0, point);
        Step();
    }
    void MoveTo(Vec2 point, int frames = 1) {
        const Vec2 start = Input::Position();
        for (int i = 1; i <= frames; ++i) {
            // The last share is exactly 1, so the finger ends on the point itself. From 640 to 900
            // in 5 frames it moves 52 pixels a frame.
            hand.Move(0, Lerp(start, point, static_cast<float>(i) / static_cast<float>(frames)));
            Step();
        }
    }
    void Release() {
        hand.Release(0);
        Step();
    }

    TestContent content;
    InputSource hand;
};

}  // namespace Tolvar::SDK

namespace Engine {
// GoogleTest finds this by the namespace of its argument, so it has to stay in Engine to make
// failed comparisons readable.
inline void PrintTo(Vec3 point, std::ostream* out) {
    *out << '(' << point.x << ", " << point.y << ", " << point.z << ')';
}
}  // namespace Engine
