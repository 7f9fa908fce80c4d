/*
 * Sends vehicles along their ways and checks where they end and what they report.
 * VehicleController starts a VehiclePath on a view controller, which moves the car either from
 * point to point or by playing a timeline. Vehicle instead follows a BezierPath in and out when
 * summoned and sent. The events of VehicleController and AudioController are shared by all
 * vehicles, so listeners are added before the route starts and are tied to the car.
 */
#include "core/runtime/AudioController.h"
#include "units/TestYard.h"
#include "units/vehicles/Vehicle.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {
namespace {

/// Spawns an object with `components` next to the points "#near" and "#far", which lie straight ahead.
SceneObject& SpawnVehicle(const TestYard& yard, const std::string& components) {
    // The track is a sibling of the car, so its points stay put while the car drives. Its far
    // point is listed first: the way in runs from z = 2 to z = 1.
    yard.Write("vehicle.json", R"({"object": {"children": [{"name": "car", "components": [)" + components + R"(]},
        {"key": "track", "components": [{"type": "BezierPath"}], "children": [
            {"key": "far", "position": [0, 0, 2]}, {"key": "near", "position": [0, 0, 1]}]}]}})");
    return *Assets::Get<Template>("vehicle")->Spawn().Child("car");
}

TEST(Vehicles, ARouteReportsItsPointsAndFinishesOnce) {
    struct Case {
        const char *points, *events;
    };
    // A point without a target is passed over and not reported. One with speed 0 could never be
    // reached by driving, yet its limit lets the route go on. Even a route with no points
    // finishes, and each one does so exactly once, hence the single dot.
    for (const Case& c :
         {Case{R"({"name": "a", "target": "#near"}, {"name": "b", "target": "#far"})", "ab."},
          Case{R"({}, {"name": "b", "target": "#far"}, {})", "b."},
          Case{R"({"name": "a", "target": "#far", "speed": 0, "limit": 1})", "a."}, Case{"{}", "."}, Case{"", "."}}) {
        SCOPED_TRACE(c.points);
        TestYard yard;
        SceneObject& car = SpawnVehicle(
            yard,
            fmt::format(R"({{"type": "VehicleViewController"}}, {{"type": "VehiclePath", "points": [{}]}})", c.points));
        std::string events;
        VehicleController::OnPoint.Add(
            &car, [&](VehicleViewController&, const VehiclePathPoint& point) { events += point.Name(); });
        VehicleController::OnFinished.Add(&car, [&] { events += '.'; });
        VehicleController::StartPath(*car.Find<VehicleViewController>(), *car.Find<VehiclePath>());
        yard.engine.Step(2, 4);
        EXPECT_EQ(events, c.events);
        EXPECT_FALSE(car.Find<VehicleViewController>()->IsMove());
    }
}

TEST(Vehicles, ComesBackByItselfAndCanBeSummonedAtOnce) {
    TestYard yard;
    SceneObject& car = SpawnVehicle(yard, R"({"type": "Vehicle", "PathIn": "#track", "SpeedNormal": 1})");
    Vehicle& vehicle = *car.Find<Vehicle>();
    int returns = 0;
    vehicle.OnReturnEvent.Add(&car, [&] { ++returns; });
    vehicle.Summon();
    yard.StepSeconds(1);
    // The instant call comes on top of an ordinary one and has to win, leaving the car at the near
    // end.
    vehicle.SummonInstant();
    yard.StepSeconds(0.1);
    EXPECT_FLOAT_EQ(car.Position().z, 1);

    vehicle.Send();
    // The way out is 1 long at a speed of 1, so 1.8 seconds leave some to spare.
    yard.StepSeconds(1.8);
    EXPECT_NEAR(car.Position().z, 2, 0.01f);
    yard.StepSeconds(2);
    EXPECT_TRUE(vehicle.Available());
    // Nothing was asked of the vehicle after Send. The count covers the whole test, so the two
    // summonings didn't raise the event either.
    EXPECT_EQ(returns, 1);
}

TEST(Vehicles, ATimelineRoutePlaysOnceWithItsSounds) {
    TestYard yard;
    yard.Write("drive.json",
               R"({"type": "AnimationClip", "tracks": [{"field": "position.x", "curve": [[0, 1], [1, 5]]}]})");
    // The sequence is marked as looping, but as a route it has to play just once; otherwise the
    // car would jump from 5 back to 1.
    yard.Write("trip.json", R"({"type": "Sequence", "loops": true, "tracks": [
        {"type": "ClipTrack", "blocks": [{"length": 1, "clip": "drive"}]}]})");
    SceneObject& car = SpawnVehicle(yard, R"({"type": "SequencePlayer", "key": "director"},
        {"type": "TimelineVehicleViewController", "director": "#director"},
        {"type": "VehiclePath", "timelineAnimation": "trip"},
        {"type": "VehicleSounds", "startSound": "vroom", "finishSound": "toot"})");
    VehicleViewController& view = *car.Find<VehicleViewController>();
    std::string heard;
    AudioController::OnAudioRequested3D.Add(
        &car, [&](const AudioController::Request3D& request) { heard += std::string(request.sound) + " "; });

    // Warp takes the first position of the clip, x = 1, and stays there. It makes no sound either,
    // as the notes at the end show.
    VehicleController::Warp(view, *car.Find<VehiclePath>());
    yard.StepSeconds(2);
    EXPECT_FLOAT_EQ(car.Position().x, 1);
    VehicleController::StartPath(view, *car.Find<VehiclePath>());
    yard.StepSeconds(0.5);
    EXPECT_TRUE(view.IsMove());
    yard.StepSeconds(2);
    EXPECT_FALSE(view.IsMove());
    EXPECT_FLOAT_EQ(car.Position().x, 5);
    EXPECT_EQ(heard, "vroom toot ");
}

}  // namespace
}  // namespace Tolvar::SDK
