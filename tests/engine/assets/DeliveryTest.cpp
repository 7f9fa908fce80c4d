#include "engine/assets/Delivery.h"

#include <thread>

#include "engine/assets/AssetReference.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/TestContent.h"
#include "engine/text/Digest.h"

namespace Engine {
namespace {

/// A game whose beach and cave are delivered.
struct Coast : TestContent {
    Coast() {
        Offer("books/beach", R"({ "type": "Book", "pages": 9, "sequel": "books/cave#deep", "parts": { "sand": {} } })",
              R"("labels": ["coast"], "needs": ["books/cave"])");
        Offer("books/cave", R"({ "type": "Book", "parts": { "deep": { "pages": 3 } } })", R"("labels": ["coast"])");
        Open();
    }

    void Offer(const std::string& id, const std::string& text, const std::string& more) {
        Write("offered/" + id + ".json", text);
        files += fmt::format(R"({}{{ "id": "{}", "size": {}, "digest": "{}", {} }})", files.empty() ? "" : ", ", id,
                             text.size(), Sha256(text), more);
    }
    void Open() const {
        Write("offered/catalogue.json", "[" + files + "]");
        Assets::SetFolders(folder / "content");
        ASSERT_TRUE(Catalogue::Open(folder / "offered", folder / "downloaded"));
    }

    const Delivery& Wait(const Shared<Delivery>& asked) {
        for (int i = 0; i < 1000 && !asked->IsOver(); ++i) {
            engine.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(asked->IsOver());
        return *asked;
    }

    std::string files;
};

TEST(Delivery, TellsWhatIsUnderAKeyAndWhatIsStillToCome) {
    Coast coast;
    coast.Write("content/books/town.json", R"({ "type": "Book" })");
    const uint64_t both =
        Files::Size(coast.folder / "offered/books/beach.json") + Files::Size(coast.folder / "offered/books/cave.json");
    struct Case {
        Delivery::Keys keys;
        std::vector<std::string> locations;
        uint64_t size;
    };
    for (const Case& c :
         {Case{{"coast"}, {"books/beach", "books/cave"}, both}, Case{{"books/beach"}, {"books/beach"}, both},
          Case{{"books/cave", "coast"}, {"books/cave", "books/beach"}, both}, Case{{"books/town"}, {"books/town"}, 0},
          Case{{""}, {}, 0}}) {
        const Shared<Delivery> asked = Delivery::LookUp(c.keys);
        EXPECT_FALSE(asked->IsOver());
        coast.engine.Step();
        EXPECT_EQ(asked->GetStatus(), Delivery::Status::Succeeded);
        EXPECT_EQ(asked->Locations(), c.locations);
        EXPECT_EQ(asked->DownloadSize(), c.size);
    }
    EXPECT_EQ(coast.Wait(Delivery::Download({"coast"})).GetStatus(), Delivery::Status::Succeeded);
    EXPECT_EQ(coast.Wait(Delivery::LookUp({"coast"})).DownloadSize(), 0u);
}

TEST(Delivery, SaysWhyItFailed) {
    Coast coast;
    EXPECT_THAT(coast.Wait(Delivery::Load({"desert"})).Error(), testing::HasSubstr("desert"));
    coast.Write("offered/books/cave.json", "something else");
    const Shared<Delivery> asked = Delivery::Load({"coast"});
    EXPECT_THAT(coast.Wait(asked).Error(), testing::HasSubstr("cave.json isn't what the catalogue says"));
    EXPECT_EQ(asked->GetStatus(), Delivery::Status::Failed);
    EXPECT_FALSE(Assets::Get<Book>("books/beach"));
}

TEST(Delivery, KeepsContentAsLongAsSomebodyUsesIt) {
    Coast coast;
    AssetReference<Book> reference("books/beach");
    const Shared<Delivery> first = reference.Load();
    EXPECT_EQ(reference.Load(), first);
    Shared<Delivery> second = Delivery::Load({"books/beach"}, [](Asset& asset) { Log::Info("{}", asset.Name()); });
    EXPECT_FALSE(reference.Get());
    coast.Wait(first);
    coast.Wait(second);
    EXPECT_EQ(coast.engine.TakeLog(), "beach");
    const Ref<Book> beach = reference.Get(), cave = Assets::Get<Book>("books/cave");
    EXPECT_EQ(second->Loaded().at(0), beach);

    Sign& sign = SceneObject::Create("sign").Add<Sign>();
    sign.book = beach;
    first->Release();
    second = {};
    coast.engine.Step(3);
    EXPECT_TRUE(beach && cave);
    sign.GetObject().Destroy();
    coast.engine.Step(2);
    EXPECT_FALSE(beach || cave);
    reference.Release();
    EXPECT_TRUE(Cast<Book>(coast.Wait(reference.Load()).Loaded().at(0)));
}

TEST(Delivery, FillsWhatOthersReferToWhenItComes) {
    Coast coast;
    coast.Write("content/views/hut.json",
                R"({ "object": { "components": [ { "type": "Sign", "book": "books/cave#deep" } ] } })");
    std::string asked;
    Assets::OnMissing.Add(&SceneObject::Create("game"), [&](const std::string& id) { asked += id; });
    const Ref<Book> deep = Assets::Get<Template>("views/hut")->Root().Find<Sign>()->book;
    ASSERT_TRUE(deep);
    EXPECT_EQ(deep->pages, 100);
    EXPECT_EQ(asked, "books/cave");

    Shared<Delivery> cave = Delivery::Load({"books/cave"});
    coast.Wait(cave);
    EXPECT_EQ(deep->pages, 3);
    EXPECT_EQ(deep, Assets::Get<Book>("books/cave#deep"));
    cave = {};
    coast.engine.Step(2);
    EXPECT_FALSE(Assets::Get<Book>("books/cave"));
    EXPECT_TRUE(deep);
    EXPECT_EQ(coast.engine.TakeLog(), "");
}

TEST(Delivery, AScenesContentGoesWithTheScene) {
    Coast coast;
    coast.Offer("scenes/cove",
                R"({ "object": { "children": [ { "components": [ { "type": "Sign", "book": "books/beach" } ] } ] } })",
                R"("needs": ["books/beach"])");
    coast.Open();
    EXPECT_EQ(coast.Wait(Delivery::Download({"scenes/cove"})).GetStatus(), Delivery::Status::Succeeded);
    Scenes::Create("home");
    const Ref<Scene> cove = Scenes::Load("cove");
    ASSERT_TRUE(cove);
    const Ref<Book> beach = Scenes::FindFirst<Sign>()->book;
    EXPECT_EQ(beach->pages, 9);
    Scenes::Unload(*cove);
    coast.engine.Step(2);
    EXPECT_FALSE(beach);
    EXPECT_EQ(coast.engine.TakeLog(), "");
}

}  // namespace
}  // namespace Engine
