/*
 * Checks a condition that turns true once certain content has been downloaded. The fixture offers
 * one small file through a catalogue, and the tests name it by label or by id. After Init the
 * condition looks for the content and, if it is absent or the catalogue cannot be fetched, looks
 * again 30 seconds later. The tests move the clock and step the core, since both are needed for
 * the next look.
 */
#include "core/runtime/ConditionDeliverable.h"

#include <thread>

#include "core/TestCore.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/Delivery.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/http/LoopbackServer.h"
#include "engine/text/Digest.h"
#include "engine/Types.h"
#include "engine/types/Fields.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {
namespace {

/// A game with a beach to download.
class ConditionDeliverableTest : public testing::Test {
protected:
    ConditionDeliverableTest() {
        RegisterEngineTypes();
        const std::string sand = "fine and warm";
        Files::MakeFolder(folder / "offered");
        Files::Write(folder / "offered/sand.txt", sand);
        // Size and digest are computed from the very text written above, so the catalogue always
        // matches the file it describes.
        Files::Write(folder / "offered/catalogue.json",
                     fmt::format(R"([{{ "id": "sand.txt", "size": {}, "digest": "{}", "labels": ["beach"] }}])",
                                 sand.size(), Sha256(sand)));
        EXPECT_TRUE(Catalogue::Open(folder / "offered", folder / "downloaded"));
    }

    // The field chooses between labels and ids; both are lists, here with a single key.
    static Shared<ConditionDeliverable> Make(const char* field, const char* key) {
        auto condition = MakeShared<ConditionDeliverable>();
        FieldContext context;
        ReadFields(*condition, {{field, MakeShared<ValueList>(std::initializer_list<Value>{key})}}, context);
        return condition;
    }
    void Download() {
        const Shared<Delivery> beach = Delivery::Download({"beach"});
        // Steps with short real pauses, because the transfer needs the core to run and time to
        // pass. The limit of 1000 rounds keeps a stuck download from hanging the test; the status
        // check then fails.
        for (int i = 0; i < 1000 && !beach->IsOver(); ++i) {
            core.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(beach->GetStatus(), Delivery::Status::Succeeded);
    }
    // Several steps follow the change of time, so that a look that has come due can also finish.
    void PassTime(int seconds) {
        core.PassTime(seconds);
        core.Step(10);
    }

    TemporaryFolder folder;
    TestCore core;
};

TEST_F(ConditionDeliverableTest, LooksAgainUntilTheContentIsThere) {
    const Shared<ConditionDeliverable> byLabel = Make("assetLabels", "beach");
    const Shared<ConditionDeliverable> byId = Make("assetReferences", "sand.txt");
    byLabel->Init();
    byId->Init();
    PassTime(0);
    EXPECT_FALSE(byLabel->IsTrue() || byId->IsTrue());

    Download();
    // The content is there, but at 29 seconds the next look is not due. One second later it is,
    // and by then byId has been stopped and must not turn.
    PassTime(29);
    EXPECT_FALSE(byLabel->IsTrue());
    byId->DeInit();
    PassTime(1);
    EXPECT_TRUE(byLabel->IsTrue());
    EXPECT_FALSE(byId->IsTrue());

    // Starting again looks at once and does not wait for another 30 seconds.
    byId->Init();
    core.Step(3);
    EXPECT_TRUE(byId->IsTrue());
}

TEST_F(ConditionDeliverableTest, LooksAgainWhenTheCatalogueCouldNotBeFetched) {
    // Declared before the server, whose handler refers to it, so that it outlives the server.
    std::atomic<bool> isOnline = false;
    const LoopbackServer server([&](const LoopbackServer::Request& request) {
        if (!isOnline) return LoopbackServer::Answer{.status = 503};
        return LoopbackServer::Answer{.body = Files::ReadText(folder / "offered" + request.path)};
    });
    // Replaces the catalogue opened by the fixture, with a folder of its own so that nothing
    // downloaded earlier is found.
    Catalogue::Open(server.Url(), folder / "cache");
    const Shared<ConditionDeliverable> condition = Make("assetLabels", "beach");
    condition->Init();
    // Being in the delay queue shows that the failed look has planned another one.
    EXPECT_TRUE(StepUntil([&] { return Delay::Queue()->IsQueued(condition.Get()); }));
    EXPECT_THAT(core.TakeLog(), testing::HasSubstr("503"));

    isOnline = true;
    Download();
    core.PassTime(30);
    EXPECT_TRUE(StepUntil([&] { return condition->IsTrue(); }));
}

TEST_F(ConditionDeliverableTest, TellsOfAKeyThatMeansNothing) {
    const Shared<ConditionDeliverable> condition = Make("assetLabels", "desert");
    condition->Init();
    // A key that the catalogue does not know leaves the condition false and is named in the log.
    core.Step(3);
    EXPECT_FALSE(condition->IsTrue());
    EXPECT_THAT(core.TakeLog(), testing::HasSubstr("desert"));
}

}  // namespace
}  // namespace Tolvar::SDK
