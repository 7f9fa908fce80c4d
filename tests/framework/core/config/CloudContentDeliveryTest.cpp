/*
 * Checks that assets missing from the shipped content are fetched from the address named in it,
 * and that a cloud service that fails to start is only logged. The download test points the
 * address at a local folder, opens the catalogue there and loads one shipped and one delivered
 * file through the same kind of reference.
 */
#include "core/config/CloudContentDelivery.h"

#include <thread>

#include "core/config/ExDeliverables.h"
#include "engine/assets/TestContent.h"
#include "engine/assets/TextAsset.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/text/Digest.h"

namespace Tolvar::SDK {
namespace {

TEST(CloudContentDelivery, DownloadsFromTheAddressInTheContent) {
    TestContent content;
    const DeviceStandIn device({.dataFolder = content.folder / "data"});
    // The address ends in a line break, which must not become part of the path.
    content.Write("ccdAddress.txt", content.folder / "data/offered\n");
    // Nothing is offered at the address yet. This failure must not prevent the later attempt from
    // succeeding.
    EXPECT_FALSE(CloudContentDelivery::OpenCatalogue());
    content.Write("near.txt", "shipped");
    content.Write("data/offered/far.txt", "delivered");
    // The size is that of "delivered", nine bytes, and the digest is taken from the same text.
    content.Write("data/offered/catalogue.json",
                  fmt::format(R"([{{"id": "far.txt", "size": 9, "digest": "{}"}}])", Sha256("delivered")));
    ASSERT_TRUE(CloudContentDelivery::OpenCatalogue());

    std::vector references{AssetReference<Asset>("near.txt"), AssetReference<Asset>("far.txt"),
                           AssetReference<Asset>("unused.txt")};
    references[0].Load();
    references[1].Load();
    // Loading needs real time as well as frames, so each step sleeps for a millisecond. The limit
    // of 5000 steps keeps a stuck load from hanging the test.
    for (int i = 0; i < 5000 && (references[0].IsLoading() || references[1].IsLoading()); ++i) {
        content.engine.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(ExDeliverables::GetAsset<TextAsset>(references)->Text(), "delivered");
    EXPECT_FALSE(ExDeliverables::GetAsset<Book>(references));
    ExDeliverables::Release(references);
    EXPECT_FALSE(ExDeliverables::GetAsset<TextAsset>(references));
}

TEST(CloudServices, LogsAFailedStart) {
    struct Unreachable final : CloudServices {
        Routine<> Initialize(std::string_view environment) override {
            // Waiting a frame makes the exception arise after Start has returned, inside the
            // running routine, so the engine has to step before the log holds it.
            co_await Frame();
            throw std::runtime_error(std::string(environment) + " is down");
        }
    };
    TestEngine engine;
    CloudServices::Start(MakeShared<Unreachable>());
    engine.Step(2);
    EXPECT_EQ(engine.TakeLog(), "production is down");
}

}  // namespace
}  // namespace Tolvar::SDK
