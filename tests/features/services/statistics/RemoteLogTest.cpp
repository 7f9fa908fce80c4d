/*
 * Checks the upload of log lines to a server and the texture report that goes with it. The
 * dispatcher first asks the log server for an upload address; lines said meanwhile are queued and
 * then sent one by one, each waiting for its answer. The upload tests play the server by answering
 * the latest web request, and check what ends the upload: the line limit or a "Stop" reply. The
 * atlas tests build a small scene and compare the logged report.
 */
#include "engine/canvas/Image.h"
#include "engine/drawing/SpriteView.h"
#include "services/statistics/GDC.h"
#include "services/statistics/RemoteLog.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

class RemoteLogUpload : public testing::Test, public TestServices {
protected:
    void Begin() {
        Create(R"({"type": "Statistics", "logServer": "https://logs"})");
        Step();
    }
    /// The fixture's filter swallows real messages, so this passes one to the listeners directly.
    static void Say(const std::string& text) { Log::OnMessage.Raise({LogMessage::Kind::Warning, text, {}}); }
    // Answers the opening request with the upload address. It is given as http, but the uploads
    // are expected at https.
    void Accept() {
        web->AnswerLast(200, "http://logs/up");
        Step(3);
    }
    /// Answers the uploads as they come, more slowly than lines are queued, and returns their lines.
    std::vector<std::string> AnswerUploads(int status = 200, const std::string& body = {}) {
        std::vector<std::string> lines;
        // Ends after about 20 quarter-second steps in a row without an open request; each answer
        // restarts the count. It looks at the latest request, so one must have been made before.
        for (int idle = 0; idle < 20; ++idle) {
            Step(1, 0.25);
            if (web->all.back()->isComplete) continue;
            lines.push_back(web->LastField("data"));
            web->AnswerLast(status, body);
            idle = 0;
        }
        return lines;
    }
};

TEST_F(RemoteLogUpload, SendsTheFirstLinesInOrderAndNothingAfterThem) {
    Begin();
    ASSERT_EQ(web->all.size(), 1u);
    EXPECT_EQ(web->all[0]->request.url, "https://logs/syslog/index.php");
    for (int i = 1; i <= 300; ++i) Say(std::to_string(i));
    Accept();
    Say("can't reach https://logs/up");

    const std::vector<std::string> lines = AnswerUploads();
    // Of the 300 lines queued before the server answered, the first 255 are sent, from "1" to
    // "255"; the rest are dropped.
    ASSERT_EQ(lines.size(), 255u);
    EXPECT_EQ(lines.front(), "level: Warning\r\nMessage: 1\r\nTrace: \r\n");
    EXPECT_THAT(lines.back(), testing::HasSubstr(": 255\r"));
    EXPECT_EQ(web->all.back()->request.url, "https://logs/up");

    Say("late");
    EXPECT_THAT(AnswerUploads(), testing::IsEmpty());
    TakeInfo();
    // A parameter without a value prints its name alone, and one with a blank value is left out.
    Statistics::SetEvent("E", {StatParameter("a"), StatParameter("b", "2"), StatParameter("c", " ")});
    EXPECT_EQ(TakeInfo(), "Statistics Event [E] with params: a; b:2; ");
}

TEST_F(RemoteLogUpload, TriesALineFiveTimes) {
    Begin();
    Say("one");
    Accept();
    // A line refused with status 500 is sent again until five attempts are used up, then
    // abandoned.
    EXPECT_EQ(AnswerUploads(500).size(), 5u);
}

TEST_F(RemoteLogUpload, EndsWhenTheServerSaysStop) {
    Begin();
    for (int i = 0; i < 9; ++i) Say("line");
    Accept();
    // Nine lines are queued, but the reply to the first one ends the upload and the first wave
    // with it.
    EXPECT_EQ(AnswerUploads(200, "Stop it").size(), 1u);
    EXPECT_FALSE(Statistics::isFirstWaveLog);
}

TEST_F(RemoteLogUpload, NarrowsTheLogToErrorsWhenRefused) {
    RemoteLog::controlsLogFilter = true;
    Begin();
    std::string heard;
    Log::OnMessage.Add(&Get(), [&](const LogMessage& message) { heard += message.text; });
    Log::Warning("a");
    // Refusing the opening request also raises the filter: the warning "a" was heard before it,
    // "b" no longer is, and the error "c" still gets through.
    web->AnswerLast(200, "Stop");
    Step(2);
    Log::Warning("b");
    Log::Error("c");
    EXPECT_EQ(heard, "ac");
    EXPECT_FALSE(Statistics::isFirstWaveLog);
    // The listener refers to the local string and its owner outlives this function, so it has to
    // be removed here.
    Log::OnMessage.Clear();
}

TEST_F(RemoteLogUpload, LooksForWastedTexturesUntilItEnds) {
    Begin();
    EXPECT_FALSE(Scenes::FindFirst<GDC>());
    // The texture check begins only once the server has accepted the upload, and goes away within
    // 4 seconds of its end.
    Accept();
    EXPECT_TRUE(Scenes::FindFirst<GDC>());
    RemoteLog::UnsubscribeSysLog();
    Step(4, 1);
    EXPECT_FALSE(Scenes::FindFirst<GDC>());
}

TEST_F(RemoteLogUpload, IsNotDisturbedByASecondDispatcher) {
    Begin();
    Accept();
    Create(R"({"type": "Statistics", "logServer": "https://other"})");
    Step(2);
    // The second dispatcher removes itself without contacting its own server or disturbing the
    // first: one request in total, and the first wave still on.
    EXPECT_EQ(Scenes::FindAll<StatisticsDispatcher>().size(), 1u);
    EXPECT_TRUE(Statistics::IsInstalled());
    EXPECT_TRUE(Statistics::isFirstWaveLog);
    EXPECT_EQ(web->all.size(), 1u);
}

class AtlasDiagnostics : public testing::Test, public TestServices {
protected:
    template<class View>
    void Show(const std::string& id, const std::string& textureName, int size) {
        // The asset id and the texture name are set separately, since the report has to deal with
        // both.
        Texture& texture = Assets::Add(id, MakeOwned<Texture>(Gpu::Texture(size, size)));
        texture.SetName(textureName);
        SceneObject& object = SceneObject::Create(id, &SceneObject::Create("root"));
        object.Add<View>().SetSprite(&Assets::Add(id + " sprite", Sprite::Make(texture)));
    }
};

// The two "farm" textures differ in their atlas number, so that atlas counts as split into 2.
// "town", with an asset id under "atlas/", and the 1600-wide "sky" are listed but not reported as
// loose; only "icon" is, with its path in the scene.
TEST_F(AtlasDiagnostics, ReportsSplitAtlasesAndLooseTexturesOnce) {
    Show<Image>("icon", "loose", 8);
    Show<SpriteView>("a", "atlas-0-farm-x", 8);
    Show<SpriteView>("b", "atlas-1-farm-y", 8);
    Show<SpriteView>("atlas/town", "town", 8);
    Show<SpriteView>("c", "sky", 1600);
    // No dispatcher runs in this test, so the flag and the check object are set up by hand.
    Statistics::isFirstWaveLog = true;
    GDC::CreateCheckObject();
    // 7.5 seconds pass, and comparing the entire log shows that the report isn't repeated in that
    // time.
    Step(30, 0.25);
    EXPECT_EQ(TakeLog(),
              "textures: 5 .. loose; atlas-0-farm-x; atlas-1-farm-y; town; sky; "
              "\r\nAtlas farm: 2\r\n\r\nloose: \r\nroot.icon\r\n");
}

}  // namespace

}  // namespace Tolvar::SDK
