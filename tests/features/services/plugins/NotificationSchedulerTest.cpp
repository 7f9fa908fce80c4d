#include "services/plugins/NotificationScheduler.h"

#include <gmock/gmock.h>

#include "entities/building/CCBuildingData.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/production/TestProduction.h"
#include "services/sdk/DesktopNotifications.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

constexpr int64_t Hour = 3600, Day = 24 * Hour;

// Pauses the game, reads the delays in scheduled order, and resumes. Ids must run 1, 2, 3: the
// delay is pushed first, so the size of the list is the expected id. The list is read before
// resuming because that empties it.
std::vector<int64_t> DelaysOnPause(const NotificationsStandIn& platform) {
    Application::TellPause(true);
    std::vector<int64_t> delays;
    for (const auto& notification : platform.scheduled) {
        delays.push_back(notification.delay);
        EXPECT_EQ(notification.id, std::ssize(delays));
    }
    Application::TellPause(false);
    EXPECT_TRUE(platform.scheduled.empty());
    return delays;
}

void OfferMessages(const Tracked& owner, PushNotifications::Messages messages) {
    // The lambda owns a copy of the messages, so the same offer can be given at each pause.
    PushNotifications::GetNotifications.Add(&owner, [messages] { return messages; });
}

// Writes texts and closed ids into one string, which shows their order. It holds the string by
// reference, so the string must outlive the bus.
struct RecordedBus final : NotificationBus {
    explicit RecordedBus(std::string& target) : journal(target) {}
    std::optional<uint32_t> Notify(const std::string&, const std::string& text) override {
        journal += text;
        return ++lastId;
    }
    void Close(uint32_t id) override { journal += std::to_string(id); }

    std::string& journal;
    uint32_t lastId = 0;
};

}  // namespace

TEST(Notifications, AreMergedMovedAndThinned) {
    struct Case {
        const char *name, *fields;
        int64_t now;
        PushNotifications::Messages messages;
        std::vector<int64_t> delays;
    };
    // A zero interval switches thinning off, so these cases show merging and silent hours alone.
    const char* all = R"(, "minPushInterval": 0)";
    const char* night = R"(, "minPushInterval": 0, "useSilentHours": true)";
    const char* daily =
        R"(, "useSilentHours": true, "dailyPushes": [{"dayStart": 1, "repeatCount": 2, "repeatDivide": 3}])";
    for (const Case& c : {
             // The first four cases keep the default spacing. In "three" the input is unsorted:
             // the result is ordered by delay, and the message at 1800, only 1200 after its
             // neighbour, is dropped. In "merged" the latest of three messages with the same key
             // survives; a critical one is exempt from that.
             Case{"too soon", "", 0, {{"a", Hour, "t"}}, {}},
             Case{"late enough", "", 0, {{"a", 5 * Hour, "t"}}, {5 * Hour}},
             Case{"three", "", 0, {{"c", 18000, "t"}, {"a", 600, "t"}, {"b", 1800, "t"}}, {600, 18000}},
             Case{"measured against itself", "", 0, {{"a", 900, "t"}, {"b", 16200, "t"}}, {900}},
             Case{"merged", all, 0, {{"a", 100, "t"}, {"a", 5000, "t"}, {"a", 200, "t"}}, {5000}},
             Case{"critical", all, 0, {{"a", 100, "t", {}, true}, {"a", 5000, "t"}}, {100, 5000}},
             Case{"before midnight", night, 12 * Hour, {{"a", 11 * Hour, "t"}, {"b", 60, "t"}}, {60, 21 * Hour}},
             Case{"after midnight", night, 12 * Hour, {{"a", 14 * Hour + 1800, "t"}}, {21 * Hour}},
             Case{"daily, at noon", daily, 12 * Hour, {}, {Day, 4 * Day}},
             Case{"daily, at 23:00", daily, 23 * Hour, {}, {Day + 18 * Hour, 4 * Day + 18 * Hour}},
             Case{"daily, at 3:00", daily, 3 * Hour, {}, {Day + 14 * Hour, 4 * Day + 14 * Hour}},
         }) {
        SCOPED_TRACE(c.name);
        TestServices game;
        const auto& platform = NotificationsSdk::Install();
        // Whole days are added to c.now, so it is the time of day. At noon, delays of 11 and 14.5
        // hours fall at 23:00 and 2:30, and both move to 21 hours, which is 9:00. Daily pushes
        // start on day 1 and repeat 3 days later; those due at 23:00 or 3:00 move to 17:00
        // instead.
        game.SetTime(20 * Day + c.now);
        OfferMessages(game.Create(fmt::format(R"({{"type": "PushNotifications"{}}})", c.fields)), c.messages);
        EXPECT_EQ(DelaysOnPause(platform), c.delays);
    }
}

TEST(Notifications, NeedPermission) {
    using enum INotificationsSdk::Permission;
    for (const auto answer : {Granted, Denied}) {
        TestServices game;
        auto& platform = NotificationsSdk::Install();
        platform.permission = RequestPending;
        OfferMessages(game.Create(R"({"type": "PushNotifications"})"), {{"a", Day, "t"}});
        // An unanswered request schedules nothing but must not lose the offer: the same component
        // delivers it on a later pause once permission is granted.
        EXPECT_TRUE(DelaysOnPause(platform).empty());
        platform.permission = answer;
        game.Step();
        EXPECT_EQ(DelaysOnPause(platform).size(), answer == Granted ? 1 : 0);
    }
}

TEST(Notifications, AFolderOfEntitiesNotifiesOfItsLastJob) {
    TestProduction game(RegisterServicesTypes);
    const auto& platform = NotificationsSdk::Install();
    game.Fill(SceneObject::Create("plugins").Add<NotificationScheduler>(), R"({"minPushInterval": 0})");
    // The two jobs begin three seconds apart, so they end at different times and only the later
    // end, 10 seconds away, may be reported.
    for (int i = 0; i < 2; ++i) {
        game.Wait(3);
        auto& jobs = game.BuildJobs("oven");
        jobs.AddJob(game.Kind("bread"));
    }
    // Without a notification text in the category settings, running jobs stay silent.
    EXPECT_TRUE(DelaysOnPause(platform).empty());
    const_cast<EntityCategorySettings&>(game.Record("oven")->Settings()).Notification = "ready";
    EXPECT_THAT(DelaysOnPause(platform), testing::ElementsAre(10));

    EntityBase& oven = *PlayerEntities::Current()->GetEntity("oven");
    CustomComponentsController::AddComponent(oven, MakeShared<CCBuildingData>(20, ItemList(), ItemList()));
    EXPECT_THAT(DelaysOnPause(platform), testing::ElementsAre(10, 20)) << "a building site adds its own";
}

TEST(Notifications, TheDesktopShowsThemWhenDueAndClosesThemOnReturn) {
    std::string journal;
    TestServices game;
    auto& desktop = NotificationsSdk::Install<DesktopNotifications>();
    desktop.bus = std::make_unique<RecordedBus>(journal);
    // The negative delay is already overdue and must be shown on the next steps, not skipped.
    for (const auto& [text, delay] : {std::pair{"a", -5}, {"b", 60}, {"c", 120}})
        desktop.Schedule({1, "", text, delay});
    game.Step(2, 1);
    EXPECT_EQ(journal, "a");
    game.PassTime(60);
    game.Step(2, 1);
    // Closes "a" and "b" by the ids the bus returned, 1 and 2, not by the id passed to Schedule,
    // which is 1 for all three. "c" is dropped before it is due, so the last minute adds nothing.
    desktop.CancelAll();
    game.PassTime(60);
    game.Step(2, 1);
    EXPECT_EQ(journal, "ab12");
}

TEST(Notifications, WithoutASessionBusNothingHappens) {
    TestServices game;
    // Points to a socket that doesn't exist, replacing any real session's address. It is set
    // before the bus is created, and both calls must then return quietly.
    setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + std::string(game.content / "no-bus")).c_str(), 1);
    NotificationBus bus;
    EXPECT_FALSE(bus.Notify("title", "text"));
    bus.Close(1);
}

}  // namespace Tolvar::SDK
