/*
 * Runs a small web server that serves one offered book and checks that downloads and the catalogue
 * recover from bad answers, a cut file and a server that refuses. The server looks at the spoilers
 * for each request, so a test sets one before the request it means to spoil and clears it to let a
 * retry succeed. Load steps the engine until the delivery is over, whether it succeeded or not.
 */
#include "engine/assets/FileTransfer.h"

#include "engine/assets/Delivery.h"
#include "engine/assets/TestContent.h"
#include "engine/assets/TestOffer.h"

namespace Engine {
namespace {

/// A game that gets one book from a web server, whose answers a test can spoil.
struct WebDelivery : TestContent {
    using Spoiler = void (*)(LoopbackServer::Answer&);

    WebDelivery() { offer.Offer("cave.json", R"({"type": "Book", "parts": {"deep": {"pages": 3}}})", "coast"); }

    void Open() const { Catalogue::Open(server.Url(), offer.folder / "downloaded"); }
    static Shared<Delivery> Load(const std::string& key) {
        const Shared<Delivery> load = Delivery::Load({key});
        EXPECT_TRUE(StepUntil([&] { return load->IsOver(); }));
        return load;
    }

    TestOffer offer;
    // Atomic, as the server may read them on another thread while the test sets them. Null leaves
    // an answer as it is.
    std::atomic<Spoiler> spoilFile = nullptr, spoilCatalogue = nullptr;
    // Declared after all that its handler uses, so that it is made last and destroyed first.
    LoopbackServer server{[this](const LoopbackServer::Request& request) {
        LoopbackServer::Answer answer = ServeFile(offer.folder / "offered", request);
        if (const Spoiler spoil = request.path == "/catalogue.json" ? spoilCatalogue : spoilFile) spoil(answer);
        return answer;
    }};
};

struct Spoiling {
    const char *name, *error;
    WebDelivery::Spoiler spoil;
};

TEST(FileTransfer, DiscardsABadDownloadAndCanRetryIt) {
    // One byte less is told by the transfer when the answer announces more, and by the catalogue
    // when it doesn't. Putting '[' for the first '{' keeps the size, so only the digest can tell.
    for (const Spoiling& c : {
             Spoiling{"cut off", "cave.json: ", [](auto& answer) { answer.body.pop_back(), answer.missingBytes = 1; }},
             Spoiling{"too short", "isn't what the catalogue says", [](auto& answer) { answer.body.pop_back(); }},
             Spoiling{"too long", "longer than", [](auto& answer) { answer.body += ' '; }},
             Spoiling{"wrong digest", "isn't what the catalogue says", [](auto& answer) { answer.body[0] = '['; }},
             Spoiling{"refused", "HTTP 503", [](auto& answer) { answer.status = 503; }},
         }) {
        SCOPED_TRACE(c.name);
        WebDelivery game;
        game.spoilFile = c.spoil;
        game.Open();
        EXPECT_THAT(game.Load("coast")->Error(), testing::HasSubstr(c.error));
        EXPECT_THAT(Files::List(game.offer.folder / "downloaded"), testing::ElementsAre("catalogue.json"));
        EXPECT_FALSE(Assets::Get<Book>("cave"));

        game.spoilFile = nullptr;
        const Shared<Delivery> retry = game.Load("coast");
        EXPECT_EQ(retry->GetStatus(), Delivery::Status::Succeeded);
        EXPECT_TRUE(Assets::Get<Book>("cave"));
    }
}

TEST(FileTransfer, FetchesAFileAgainThatWasCutOnTheDisk) {
    WebDelivery game;
    game.Open();
    game.Load("coast");
    // The handle from Load is already dropped; two frames let the book go, so that the next load
    // has to read the file.
    game.engine.Step(2);
    Files::Write(Catalogue::PathOf("cave"), "{");
    EXPECT_EQ(game.Load("coast")->GetStatus(), Delivery::Status::Succeeded);
    // The catalogue, the book and the book again.
    EXPECT_EQ(game.server.Requests().size(), 3u);
}

TEST(Catalogue, IsRequestedAgainAfterAFailure) {
    for (const Spoiling& c : {
             Spoiling{"refused", "HTTP 404", [](auto& answer) { answer.status = 404; }},
             Spoiling{"not JSON", "catalogue.json: ", [](auto& answer) { answer.body = "<html>"; }},
             Spoiling{"not a list", "a list of files", [](auto& answer) { answer.body = "{}"; }},
             Spoiling{"a path", "an id without", [](auto& answer) { answer.body = R"([{"id": "../save"}])"; }},
         }) {
        SCOPED_TRACE(c.name);
        WebDelivery game;
        game.spoilCatalogue = c.spoil;
        game.Open();
        // Content may refer to deliverable parts before the catalogue is known.
        game.offer.Ship("guide.json", R"({"type": "Book", "sequel": "cave#deep"})");
        const Ref<Book> guide = Assets::Get<Book>("guide");
        EXPECT_THAT(game.Load("coast")->Error(), testing::HasSubstr(c.error));

        game.spoilCatalogue = nullptr;
        // The failed catalogue is requested again without another Open. The reference made before
        // it was known is filled too.
        const Shared<Delivery> retry = game.Load("coast");
        EXPECT_EQ(guide->sequel->pages, 3);
    }
}

TEST(Catalogue, WorksOfflineWithWhatWasDownloaded) {
    WebDelivery game;
    game.Open();
    game.Load("coast");
    game.engine.Step(2);
    game.spoilCatalogue = game.spoilFile = [](LoopbackServer::Answer& answer) { answer.status = 503; };
    // The server now refuses everything, so the catalogue and the book come from the download
    // folder.
    game.Open();
    EXPECT_EQ(game.Load("coast")->GetStatus(), Delivery::Status::Succeeded);
}

TEST(Catalogue, DoesNotHoldUpShippedAssets) {
    WebDelivery game;
    game.spoilCatalogue = [](LoopbackServer::Answer& answer) { answer.hangs = true; };
    game.Open();
    game.offer.Ship("guide.json", R"({"type": "Book"})");
    EXPECT_EQ(game.Load("guide")->GetStatus(), Delivery::Status::Succeeded);
    // The guide is shipped, so its load is over while the catalogue's request still hangs.
    EXPECT_TRUE(Catalogue::IsFetching());
}

}  // namespace
}  // namespace Engine
