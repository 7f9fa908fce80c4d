/*
 * Covers the way of an event from Statistics through the dispatcher to the handles, and then the
 * handle that collects events for a server of its own. The routing tests use a handle that notes
 * its calls, which shows who gets an event and when a flush comes. The collection tests read the
 * web requests and the stored "stat" text, which show batching, retries and what survives a
 * restart.
 */
#include "services/statistics/StatisticsHandleTolvar.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

class NotingHandle final : public StatisticsHandle {
public:
    static void Describe(TypeBuilder<NotingHandle>& type) {
        type.Name("NotingHandle").Base<StatisticsHandle>().Field("id", &NotingHandle::id);
    }
    // The handles share this text, so it shows the order of calls across them. It outlives a test,
    // so take the notes after the setup, which can leave a flush in them.
    static inline std::string notes;

    std::string_view GetKey() const override { return id; }
    void SetEvent(const std::string& event, int level, const StatParameters& parameters) override {
        // The failing handle is listed before "a", so a note from "a" proves that one handle's
        // exception does not stop the next.
        if (id == "broken") throw std::runtime_error("out of order");
        notes += fmt::format("{}:{}@{}/{} ", id, event, level, parameters.size());
    }
    void SetEventPayment(const std::string& event, int, const std::string&, float) override {
        notes += fmt::format("{}:${} ", id, event);
    }
    void SendEvents() override { notes += id + ":flush "; }

private:
    std::string id;
};

class StatisticsRouting : public testing::Test, public TestServices {
protected:
    StatisticsRouting() { Type::Register<NotingHandle>(); }
    static std::string TakeNotes() { return std::exchange(NotingHandle::notes, {}); }
    void Pass(int seconds) {
        PassTime(seconds);
        Step(4, 0.1);
    }
};

void AddExtraParameter(std::string_view, StatParameters& parameters) { parameters.emplace_back("extra"); }

TEST_F(StatisticsRouting, PassesEventsToTheHandlesThatListThem) {
    CreateDispatcher(R"({"type": "NotingHandle", "id": "broken", "supportedTags": ["GEM"]},
        {"type": "NotingHandle", "id": "a", "supportedTags": ["GEM", "AD"], "supportedPurchaseTags": ["AD"]})");
    TakeNotes();

    Statistics::AddParametersModifier("GEM", Bind<&AddExtraParameter>());
    Statistics::SetEvent(StatEvent::GEM, {"hurry"});
    EXPECT_EQ(TakeNotes(), "a:GEM@7/2 ");
    EXPECT_THAT(TakeLog(), testing::HasSubstr("out of order"));

    // The handle lists AD under both supportedTags and supportedPurchaseTags, and POST under
    // neither. The two calls together leave two AD notes and none that names POST.
    Statistics::SetEvent(StatEvent::AD);
    Statistics::SetEvent(StatEvent::POST);
    EXPECT_EQ(TakeNotes(), "a:AD@7/0 a:AD@7/0 ");
    // A payment reaches both handles although neither lists its name, but one with an empty name
    // reaches neither.
    Statistics::SetEventPayment("unlisted", "USD", 1);
    Statistics::SetEventPayment("", "USD", 1);
    EXPECT_EQ(TakeNotes(), "broken:$unlisted a:$unlisted ");
}

TEST_F(StatisticsRouting, FlushesAfterTheLatestEventOrAtOnceOnLogin) {
    CreateDispatcher(R"({"type": "NotingHandle", "id": "a"})");
    TakeNotes();
    // Each event restarts the wait. More than 600 seconds pass in the loop without a flush,
    // because no gap is much longer than 200. The further 101 seconds make the last gap about 301,
    // which is enough.
    for (int i = 0; i < 3; ++i) {
        Statistics::SetEvent(StatEvent::GEM);
        Pass(200);
    }
    EXPECT_EQ(TakeNotes(), "");
    Pass(101);
    EXPECT_EQ(TakeNotes(), "a:flush ");

    Statistics::SetEvent(StatEvent::GEM);
    Statistics::SetEvent(StatEvent::LOGIN);
    EXPECT_EQ(TakeNotes(), "a:flush ");
    // A blank name must not start the wait, and the flush on LOGIN has already settled the GEM
    // event, so even 400 seconds bring no flush.
    Statistics::SetEvent("  ");
    Pass(400);
    EXPECT_EQ(TakeNotes(), "");
}

class EarlyReporter final : public Component {
public:
    static void Describe(TypeBuilder<EarlyReporter>& type) { type.Name("EarlyReporter").Base<Component>(); }
    void OnCreate() override { Statistics::SetEvent("E"); }
};

TEST_F(StatisticsRouting, IsReadyForTheCreateHooksOfItsScene) {
    Type::Register<EarlyReporter>();
    Create(R"({"type": "EarlyReporter"}, {"type": "Statistics"},
              {"type": "NotingHandle", "id": "a", "supportedTags": ["E"]})");
    EXPECT_THAT(TakeNotes(), testing::EndsWith("a:flush a:E@7/0 "));
}

class StatisticsCollection : public testing::Test, public TestServices {
protected:
    SceneObject& Begin(const std::string& server = "https://host/content/") {
        return CreateDispatcher(R"({"type": "StatisticsHandleTolvar", "supportedTags": ["E"], "serverURL": ")" +
                                server + "\"}");
    }
    static void Report(int first, int last) {
        for (int i = first; i <= last; ++i) Statistics::SetEvent("E", {std::to_string(i)});
    }
    /// Flushes, and returns the events of the latest request.
    std::string Flush() {
        Statistics::SendEvents();
        Step(2);
        const std::string events = web->LastField("events");
        // The field is padded with spaces, so the text is cut after its last bracket.
        return events.substr(0, events.rfind(']') + 1);
    }
};

TEST_F(StatisticsCollection, PostsEscapedEventsWithTheBuildsDetails) {
    Begin();
    Statistics::SetEvent("E", {StatParameter("дом"), StatParameter("count", R"(2"],["\)")});
    Statistics::PlayerLevel = 0;
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 1.5f);
    Flush();

    ASSERT_EQ(web->all.size(), 1u);
    EXPECT_THAT(web->all[0]->request.url, testing::StartsWith("https://host/content/ANDROID//stat.php?r=0."));
    EXPECT_EQ(web->LastField("events"),
              R"([["E","дом","count:2\"],[\"\\"],["inapp_valid","USD","1.5"]])" + std::string(99, ' '));
    EXPECT_EQ(web->LastField("ver") + ' ' + web->LastField("rev") + ' ' + web->LastField("lev"), "1.5 12 7");
}

TEST_F(StatisticsCollection, SendsOneBatchAtATimeAndPutsAFailedOneLast) {
    Begin();
    // A batch holds 20 events. The first request ends with event 20, and a successful answer alone
    // does not send the other two: they wait for the next flush.
    Report(1, 22);
    EXPECT_THAT(Flush(), testing::EndsWith(R"(["E","20"]])"));
    web->AnswerLast(200);
    Step(2);
    EXPECT_EQ(web->all.size(), 1u);

    EXPECT_EQ(Flush(), R"([["E","21"],["E","22"]])");
    // The batch with 21 and 22 is still unanswered, so this flush sends nothing. After the error
    // 500 that batch goes behind event 23 and is sent again without another flush.
    Report(23, 23);
    Flush();
    EXPECT_EQ(web->all.size(), 2u);
    web->AnswerLast(500);
    Step(4, 1);
    EXPECT_THAT(web->LastField("events"), testing::StartsWith(R"([["E","23"],["E","21"],["E","22"]])"));
}

TEST_F(StatisticsCollection, KeepsPendingEventsForTheNextRun) {
    SceneObject& first = Begin();
    Report(1, 1);
    Application::TellPause(true);
    EXPECT_EQ(PlayerPrefs::GetString("stat"), R"({"h":[{"p":["[\"E\",\"1\"]"],"__k":"vqz"}]})");
    first.DestroyNow();
    // The second run has to get its event from PlayerPrefs, so state kept in memory must be gone
    // by now.
    StatisticsHandleTolvar::Reset();

    Begin();
    Step();
    ASSERT_EQ(web->all.size(), 1u);
    EXPECT_THAT(web->LastField("events"), testing::StartsWith(R"([["E","1"]])"));
}

TEST_F(StatisticsCollection, IgnoresDamagedStoredState) {
    // The damage is of three kinds: entries with another key or of the wrong type, text that
    // breaks off, and a number in place of the list.
    for (const char* stored : {R"({"h":[{"p":["x"],"__k":"other"}, 5]})", R"({"h":[{"p)", R"({"h":1})"}) {
        PlayerPrefs::SetString("stat", stored);
        SceneObject& object = Begin();
        Step(2);
        EXPECT_TRUE(web->all.empty()) << stored;
        object.DestroyNow();
    }
}

TEST_F(StatisticsCollection, KeepsOnlyTheNewestEvents) {
    StatisticsHandle& handle = *Begin().Find<StatisticsHandle>();
    // Calling the handle directly bypasses the dispatcher. Of 10,002 events the first two are
    // dropped, so 10,000 are kept and the batch starts at 3.
    for (int i = 1; i <= 10'002; ++i) handle.SetEvent("E", 1, {std::to_string(i)});
    EXPECT_THAT(Flush(), testing::StartsWith(R"([["E","3"],)"));
}

TEST_F(StatisticsCollection, KeepsAndSendsNothingWithoutAServer) {
    Begin("");
    Report(1, 1);
    Application::TellPause(true);
    Step(3);
    EXPECT_TRUE(web->all.empty());
    EXPECT_EQ(PlayerPrefs::GetString("stat"), R"({"h":[]})");
}

}  // namespace

}  // namespace Tolvar::SDK
