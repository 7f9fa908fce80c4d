/*
 * Builds small trees of objects from JSON and checks where components put them: a path read from
 * nodes, an object stretched to a target, a random shift, a return to the first transform and a
 * move below another parent. Positions are mostly compared in world space, so the parents' offsets
 * are part of the expected numbers. Components that follow something get a step before they are
 * read, while the resetter and the random offset are tested by turning their object off and on.
 */
#include "engine/scene/SceneObject.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/behaviours/LookAtRealtime.h"
#include "presentation/behaviours/RandomOffset.h"
#include "presentation/behaviours/TransformReparent.h"
#include "presentation/behaviours/TransformResetter.h"
#include "presentation/BuiltObjects.h"

namespace Tolvar::SDK {
namespace {

using PlacedObjects = BuiltObjects;

TEST_F(PlacedObjects, LeadPathsThroughTheirChildrenOrTheNodesGiven) {
    const std::string children =
        R"("position": [1, 0, 0], "children": [{"position": [1, 0, 0]}, {"key": "end", "position": [2, 0, 0]}])";
    const Ref<BezierPath> whole =
        Build(R"({"components": [{"type": "BezierPath"}], )" + children + "}").Find<BezierPath>();
    // Without Nodes the children are the path, in their order. Items are world positions: the
    // parent's 1 and the child's 2 make 3.
    ASSERT_EQ(whole->Count(), 2);
    EXPECT_EQ(whole->Item(1), (Vec3{3, 0, 0}));
    EXPECT_EQ(whole->ReverseNodes()[0]->Position(), whole->Item(1));
    const Ref<BezierPath> part =
        Build(R"({"components": [{"type": "BezierPath", "Nodes": ["#end"]}], )" + children + "}").Find<BezierPath>();
    // Nodes that are given replace the children, so the first child is no longer part of the path.
    ASSERT_EQ(part->Count(), 1);
    EXPECT_EQ(part->Item(0), (Vec3{3, 0, 0}));
}

TEST_F(PlacedObjects, ReachToTheirTargets) {
    SceneObject& scene = Build(R"({"children": [{"key": "ship", "position": [3, 0, 4]},
        {"name": "rope", "scale": [2, 2, 2], "components": [{"type": "LookAtRealtime", "Target": "#ship"}]}]})");
    Step();
    const Ref<SceneObject> rope = scene.Child("rope");
    // The ship is 5 away, from 3 and 4 at a right angle. The rope's z axis is turned to it and its
    // z scale set to 5, so the local point one unit ahead lands on the ship. Width and height keep
    // their scale of 2.
    EXPECT_EQ(rope->ToWorld().Point({0, 0, 1}), (Vec3{3, 0, 4}));
    EXPECT_EQ(rope->LocalScale(), (Vec3{2, 2, 5}));
}

TEST_F(PlacedObjects, StandNearTheirPlaces) {
    SceneObject& flower =
        Build(R"({"position": [5, 5, 5], "components": [{"type": "RandomOffset", "MaxOffset": [1, 0, 2]}]})");
    const Vec3 place = flower.Position();
    EXPECT_NE(place, (Vec3{5, 5, 5}));
    // The box is twice MaxOffset in x and z, as the shift may go either way. The 0.1 in y is only
    // slack for rounding, since no shift is allowed there.
    EXPECT_TRUE((Bounds{{5, 5, 5}, {2, 0.1f, 4}}).Contains(place));
    Step();
    // Being enabled again must not add a second shift to the first.
    flower.SetActive(false);
    flower.SetActive(true);
    EXPECT_EQ(flower.Position(), place);
}

TEST_F(PlacedObjects, ComeBackAsTheyWereMade) {
    SceneObject& card = Build(R"({"position": [1, 2, 3], "rotation": [0, 90, 0],
        "components": [{"type": "TransformResetter", "ResetPosition": true, "ResetScale": true}]})");
    // All three parts are changed, but only position and scale are marked for reset. The rotation
    // therefore stays as it was set here and does not go back to 90 degrees.
    card.SetLocalPosition({});
    card.SetLocalRotation({});
    card.SetLocalScale({});
    card.SetActive(false);
    card.SetActive(true);
    EXPECT_EQ(card.LocalPosition(), (Vec3{1, 2, 3}));
    EXPECT_EQ(card.LocalScale(), (Vec3{1, 1, 1}));
    EXPECT_EQ(card.LocalRotation(), Quaternion());
}

TEST_F(PlacedObjects, MoveBelowAnotherParent) {
    struct Case {
        const char *fields, *parent;
        float placeAfterMove;
        bool outlivesHouse;
    };
    // The label starts at 1 + 2 = 3. Below the labels and without tracking it stays at 3 and
    // outlives the house. With tracking it follows the house to 11 + 2 = 13 and goes when the
    // house goes, though it has another parent. Without a new parent it remains the house's child,
    // with the same result.
    for (const Case& c : {Case{R"("NewParent": "#labels")", "labels", 3, true},
                          Case{R"("NewParent": "#labels", "TrackPosition": true)", "labels", 13, false},
                          Case{R"("TrackPosition": true)", "house", 13, false}}) {
        SCOPED_TRACE(c.fields);
        SceneObject& town = Build(fmt::format(R"({{"children": [{{"key": "labels", "name": "labels"}},
            {{"name": "house", "position": [1, 0, 0], "children": [
                {{"name": "label", "position": [2, 0, 0],
                  "components": [{{"type": "TransformReparent", {}}}]}}]}}]}})",
                                              c.fields));
        // The lookup goes through the expected parent, so it also proves that the move was made
        // while the scene was built, before any step.
        const Ref<SceneObject> label = town.Child(c.parent)->Child("label");
        ASSERT_TRUE(label);
        EXPECT_EQ(label->Position(), (Vec3{3, 0, 0}));
        town.Child("house")->SetPosition({11, 0, 0});
        Step();
        EXPECT_EQ(label->Position(), (Vec3{c.placeAfterMove, 0, 0}));
        town.Child("house")->DestroyNow();
        // A label below another parent is not destroyed along with the house; it needs steps to
        // notice the loss.
        Step(2);
        EXPECT_EQ(static_cast<bool>(label), c.outlivesHouse);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
