/*
 * Checks what rays, closest points and contacts report about shapes, in small scenes that each
 * test builds in a TestEngine of its own. The engine is declared first, because the objects from
 * Place live in it. Ray queries answer at once, while contacts speak up during fixed steps, so the
 * last test has to run frames between its changes.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/Contacts.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

template<class T>
T& Place(const char* name, Vec3 position) {
    SceneObject& object = SceneObject::Create(name);
    object.SetPosition(position);
    return object.Add<T>();
}

std::string Names(const std::vector<RayHit>& hits) {
    std::string names;
    for (const RayHit& hit : hits) names += (names.empty() ? "" : " ") + hit.shape->Name();
    return names;
}

// The direction is 2 long, yet distances count in units of the world: a reach of 6.9 misses the
// tree at 8.5, which a reach of 6.9 directions (13.8) would include.
constexpr Ray North{{0, 0, 0}, {0, 0, 2}};

TEST(Physics, TheFrontOneIsMetFirstWhereItIsNow) {
    TestEngine engine;
    SceneObject& house = Place<BoxShape>("house", {0, 0, 5}).GetObject();
    Shape& tree = Place<CapsuleShape>("tree", {0, 0, 9});
    Place<SphereShape>("bush", {0.4f, 0, 7}).GetObject().SetLayer(2);
    Place<BoxShape>("behind", {0, 0, -5});
    struct Case {
        const char* name;
        std::function<void()> change;
        uint32_t mask;
        float reach;
        const char* met;
    };
    // The cases share one scene and run in order, so a change stays for those after it: from the
    // fourth on the house stands at 11. No frame runs in between, hence the queries have to see
    // moves, layers and switches at once. At first the shapes are entered at 4.5 (house), 6.7
    // (bush, met 0.4 beside its centre) and 8.5 (tree).
    for (const Case& c : {
             Case{"by distance", [] {}, Physics::AllLayers, Physics::AnyDistance, "house bush tree"},
             Case{"within reach", [] {}, Physics::AllLayers, 6.9f, "house bush"},
             Case{"one layer", [] {}, 1u << 2, Physics::AnyDistance, "bush"},
             Case{"moved in this frame", [&] { house.SetPosition({0, 0, 11}); }, Physics::AllLayers,
                  Physics::AnyDistance, "bush tree house"},
             Case{"on another layer in this frame", [&] { house.SetLayer(2); }, 1u << 2, Physics::AnyDistance,
                  "bush house"},
             Case{"turned away", [&] { tree.GetObject().SetRotation(Quaternion::Euler({0, 0, 90})); },
                  Physics::AllLayers, Physics::AnyDistance, "bush tree house"},
             Case{"off", [&] { tree.SetEnabled(false); }, Physics::AllLayers, Physics::AnyDistance, "bush house"},
         }) {
        SCOPED_TRACE(c.name);
        c.change();
        EXPECT_EQ(Names(Physics::RaycastAll(North, c.mask, c.reach)), c.met);
        const std::optional<RayHit> first = Physics::Raycast(North, c.mask, c.reach);
        EXPECT_EQ(first->shape->Name(), std::string(c.met).substr(0, std::string(c.met).find(' ')));
    }
    EXPECT_FALSE(Physics::Raycast({{}, Up}));
}

TEST(Physics, RaysEnterShapesWhereTheirSurfaceIs) {
    TestEngine engine;
    Place<BoxShape>("box", {0, 0, 0}).GetObject().SetLayer(1);
    Place<SphereShape>("sphere", {0, 0, 0}).GetObject().SetLayer(2);
    Place<CapsuleShape>("capsule", {0, 0, 0}).GetObject().SetLayer(3);
    // Stretched to 2 along x and then turned by 90 degrees, its long side lies along z. Seen from
    // the south it begins at -1, so the distance is 5 - 1 = 4.
    SceneObject& ramp = Place<BoxShape>("turned and stretched", {0, 0, 0}).GetObject();
    ramp.SetLayer(4);
    ramp.SetLocalScale({2, 1, 1});
    ramp.SetRotation(Quaternion::Euler({0, 90, 0}));
    constexpr float None = -1;
    struct Case {
        const char* name;
        Ray ray;
        float box, sphere, capsule, turned;
    };
    // The capsule reaches up to 1 with a radius of 0.5. At a height of 0.9 the ray is 0.4 above
    // the centre of its upper cap and enters 0.3 before the middle: 5 - 0.3 = 4.7. Past the corner
    // the ray runs 0.64 from the axis, outside the round shapes but within the box.
    for (const Case& c : {
             Case{"from the south", {{0, 0, -5}, Forward}, 4.5f, 4.5f, 4.5f, 4},
             Case{"from above", {{0, 5, 0}, -Up}, 4.5f, 4.5f, 4, 4.5f},
             Case{"past a corner", {{0.45f, 5, 0.45f}, -Up}, 4.5f, None, None, 4.5f},
             Case{"over the box", {{0, 0.9f, -5}, Forward}, None, None, 4.7f, None},
             Case{"from inside", {{0, 0, 0}, Forward}, 0, 0, 0, 0},
             Case{"away from it", {{0, 0, -5}, -Forward}, None, None, None, None},
         }) {
        SCOPED_TRACE(c.name);
        const float expected[] = {c.box, c.sphere, c.capsule, c.turned};
        for (int i = 0; i < 4; ++i) {
            // The shape with index i is on layer i + 1, whose bit is 2u << i, so shapes in one
            // place are met one at a time.
            const std::optional<RayHit> hit = Physics::Raycast(c.ray, 2u << i);
            EXPECT_NEAR(hit ? hit->distance : None, expected[i], 1e-4f) << "shape " << i;
        }
    }
}

TEST(Physics, ClosestPointsLieOnTheSurface) {
    TestEngine engine;
    Shape& box = Place<BoxShape>("box", {10, 0, 0});
    EXPECT_EQ(box.ClosestPoint({13, 0.2f, 0}), (Vec3{10.5f, 0.2f, 0}));
    EXPECT_TRUE(box.Contains({10.4f, 0.4f, -0.4f}));
    EXPECT_FALSE(box.Contains({10.6f, 0, 0}));
    EXPECT_EQ(Place<SphereShape>("sphere", {0, 0, 0}).ClosestPoint({0, 3, 0}), (Vec3{0, 0.5f, 0}));
    EXPECT_EQ(Place<CapsuleShape>("capsule", {0, 0, 0}).ClosestPoint({3, 0.5f, 0}), (Vec3{0.5f, 0.5f, 0}));
}

TEST(Contacts, LastThroughEachFixedStepAndAlwaysEnd) {
    TestEngine engine;
    Place<BoxShape>("wall", {0, 0, 0});
    Shape& area = Place<BoxShape>("area", {0, 0, 0});
    area.SetTrigger(true);
    SceneObject& walker = Place<BoxShape>("walker", {5, 0, 0}).GetObject();
    Contacts& contacts = walker.Add<Contacts>();
    std::string log;
    contacts.OnTouch.Add(&contacts, [&](Shape& shape) { log += "+" + shape.Name(); });
    contacts.OnLeave.Add(&contacts, [&](Ref<Shape> shape) { log += "-" + (shape ? shape->Name() : "dead"); });
    // Runs one frame that holds the given number of fixed steps of 0.02 s. The small extra keeps
    // rounding from losing a step, and over ten frames it adds up to 0.001 s, too little for
    // another one.
    const auto frame = [&](double steps) {
        engine.Step(1, steps * 0.02 + 0.0001);
        return std::exchange(log, {});
    };
    EXPECT_EQ(frame(1), "");
    walker.SetPosition({0.5f, 0, 0});
    EXPECT_EQ(frame(0), "");
    // A touch is reported again in each fixed step, a leave once. The wall overlaps too but is no
    // trigger, and stays out of the log.
    EXPECT_EQ(frame(4), "+area+area+area+area");
    walker.SetPosition({5, 0, 0});
    EXPECT_EQ(frame(4), "-area");
    walker.SetPosition({0, 0, 0});
    EXPECT_EQ(frame(1), "+area");
    area.SetEnabled(false);
    EXPECT_EQ(frame(1), "-area");
    area.SetEnabled(true);
    EXPECT_EQ(frame(1), "+area");
    walker.SetActive(false);
    EXPECT_EQ(frame(1), "-area");
    walker.SetActive(true);
    EXPECT_EQ(frame(1), "+area");
    // The shape is gone by the time the leave is told, so OnLeave hands over a Ref that can be
    // empty.
    area.GetObject().DestroyNow();
    EXPECT_EQ(frame(1), "-dead");
}

}  // namespace
}  // namespace Engine
