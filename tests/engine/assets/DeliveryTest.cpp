/*
 * Offers files in a folder beside the shipped content and checks how they come, stay and go. Coast
 * writes the files and a catalogue with their sizes and digests, then opens it; Delivery looks up,
 * downloads or loads by id or label, and results arrive while the engine steps. Loaded content
 * lives as long as a delivery handle, an object in a scene or other used content needs it. A Ref
 * held by a test doesn't count and turns empty when its asset goes.
 */
#include "engine/assets/Delivery.h"

#include <thread>

#include "engine/assets/AssetReference.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/TestContent.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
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

    // The last argument goes into the entry as it is, behind a comma, so it needs at least one
    // JSON member. Entries only gather here; Open has to follow before the catalogue lists them.
    void Offer(const std::string& id, const std::string& text, const std::string& more) {
        Write("offered/" + id + ".json", text);
        files += fmt::format(R"({}{{ "id": "{}", "size": {}, "digest": "{}", {} }})", files.empty() ? "" : ", ", id,
                             text.size(), Sha256(text), more);
    }
    // Writes the whole list each time, so it can be called again after further offers. The content
    // folder becomes a subfolder, so that offered files aren't found as shipped ones.
    void Open() const {
        Write("offered/catalogue.json", "[" + files + "]");
        Assets::SetFolders(folder / "content");
        ASSERT_TRUE(Catalogue::Open(folder / "offered", folder / "downloaded"));
    }

    // Steps up to 1000 frames with a pause of a millisecond each, which gives work in the
    // background time to finish. The result refers into the delivery, so the caller's handle must
    // outlive its use; a temporary one lasts to the end of the statement.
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
    // A label stands for its files, and Locations lists each file once, in the order of the keys:
    // cave before beach when the cave is asked for first. The size also counts what a file needs,
    // so the beach alone weighs as much as both. The shipped town costs nothing.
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
    // Changes the file after its size and digest went into the catalogue. The beach itself is
    // intact but needs the cave, so it can't be had either.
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
    EXPECT_EQ(coast.engine.TakeInfo(), "beach");
    const Ref<Book> beach = reference.Get(), cave = Assets::Get<Book>("books/cave");
    EXPECT_EQ(second->Loaded().at(0), beach);

    // The handles go first and the sign alone keeps the beach, which keeps the cave through its
    // sequel. Once the sign is destroyed, both go.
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

TEST(Delivery, KeepsWhatIsJustBeingLoaded) {
    // Drops the cave's handle after 0 to 9 frames, to hit different stages of loading the beach,
    // when nothing but that load still needs the cave.
    for (int frames = 0; frames < 10; ++frames) {
        SCOPED_TRACE(frames);
        Coast coast;
        coast.Wait(Delivery::Download({"coast"}));
        Shared<Delivery> cave = Delivery::Load({"books/cave"});
        coast.Wait(cave);
        // With no time to spend per frame, the loading is spread over more frames and the drop can
        // fall in its middle.
        BackgroundLoad::SetSecondsPerFrame(0);
        const Shared<Delivery> beach = Delivery::Load({"books/beach"});
        coast.engine.Step(frames);
        cave = {};
        const Ref<Book> loaded = Cast<Book>(coast.Wait(beach).Loaded().at(0));
        coast.engine.Step(2);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(loaded->sequel->pages, 3);
        EXPECT_TRUE(Assets::Get<Book>("books/cave"));
    }
}

/// Ways to show a texture, by an object and what else is made for it.
struct Showing {
    const char* name;
    void (*show)(SceneObject& object, Material& material, Owned<Sprite>& sprite, Texture& texture);
};

TEST(Delivery, KeepsATextureAsLongAsItIsShown) {
    // Static, so the lambdas can use it without a capture; one that captures doesn't convert to a
    // function pointer.
    static const int Mask = Gpu::ShaderValue::Name("mask");
    for (const Showing& c : {
             Showing{"by a material", [](SceneObject&, Material& material, Owned<Sprite>&,
                                         Texture& texture) { material.SetTexture(&texture); }},
             Showing{"by a value of a material", [](SceneObject&, Material& material, Owned<Sprite>&,
                                                    Texture& texture) { material.Values().Set(Mask, Ref(&texture)); }},
             Showing{"by a value of a drawable",
                     [](SceneObject& object, Material&, Owned<Sprite>&, Texture& texture) {
                         object.Find<SpriteView>()->Values().Set(Mask, Ref(&texture));
                     }},
             Showing{"by a sprite made of it",
                     [](SceneObject& object, Material&, Owned<Sprite>& sprite, Texture& texture) {
                         sprite = Sprite::Make(texture);
                         object.Find<SpriteView>()->SetSprite(sprite);
                     }},
         }) {
        SCOPED_TRACE(c.name);
        Coast coast;
        coast.Offer("paints", R"({ "type": "Book", "parts": { "blue": { "type": "Texture" } } })", R"("labels": [])");
        coast.Open();
        Shared<Delivery> paints = Delivery::Load({"paints"});
        coast.Wait(paints);
        const Ref<Asset> book = paints->Loaded().at(0);
        const Owned<Material> material = MakeOwned<Material>();
        Owned<Sprite> sprite;
        SceneObject& object = SceneObject::Create("wall");
        object.Add<SpriteView>().SetMaterial(material);
        c.show(object, *material, sprite, *Assets::Get<Texture>("paints#blue"));
        paints = {};
        coast.engine.Step(100);
        // Only the texture, a part of the book, is shown, yet the whole book stays.
        EXPECT_TRUE(book);
        object.DestroyNow();
        coast.engine.Step();
        // The material and the sprite still exist here; what counts is that no object shows the
        // texture any more.
        EXPECT_FALSE(book);
    }
}

TEST(Delivery, LetsGoOfWhatAnObjectShowsNoMore) {
    Coast coast;
    Shared<Delivery> cave = Delivery::Load({"books/cave"});
    const Ref<Asset> book = coast.Wait(cave).Loaded().at(0);
    Sign& sign = SceneObject::Create("sign").Add<Sign>();
    sign.book = Cast<Book>(book);
    cave = {};
    coast.engine.Step(100);
    EXPECT_TRUE(book);
    sign.book = nullptr;
    coast.engine.Step(100);
    EXPECT_FALSE(book);
}

TEST(Delivery, AsksAgainForWhatIsShownAfterItWent) {
    Coast coast;
    coast.Offer("atlas/shore", R"({ "type": "Atlas", "sprites": [ { "name": "shell" } ] })", R"("labels": [])");
    coast.Open();
    coast.Write("content/views/shell.json",
                R"({ "object": { "components": [ { "type": "Image", "sprite": "atlas/shore#shell" } ] } })");
    SceneObject& canvas = SceneObject::Create("canvas").Add<Canvas>().GetObject();
    std::string asked;
    Assets::OnMissing.Add(&SceneObject::Create("game"), [&](const std::string& id) { asked += id + ' '; });
    const Ref<Template> shell = Assets::Get<Template>("views/shell");
    coast.engine.Step();
    EXPECT_EQ(std::exchange(asked, {}), "atlas/shore ");
    // The handle is dropped at the end of the statement. The template alone doesn't keep the
    // atlas, so it is gone after two frames, and nobody asks for it until a spawned copy shows it.
    coast.Wait(Delivery::Load({"atlas/shore"}));
    coast.engine.Step(2);
    EXPECT_FALSE(Assets::Get<Atlas>("atlas/shore"));
    EXPECT_EQ(asked, "");
    shell->Spawn({.parent = &canvas});
    coast.engine.Step(3);
    EXPECT_EQ(asked, "atlas/shore ");
}

TEST(Delivery, FillsWhatOthersReferToWhenItComes) {
    Coast coast;
    coast.Write("content/views/hut.json",
                R"({ "object": { "components": [ { "type": "Sign", "book": "books/cave#deep" } ] } })");
    std::string asked;
    Assets::OnMissing.Add(&SceneObject::Create("game"), [&](const std::string& id) { asked += id; });
    // The book isn't there yet, so the reference leads to one with default values, which is later
    // filled in place: the same object goes from 100 pages to 3.
    const Ref<Book> deep = Assets::Get<Template>("views/hut")->Root().Find<Sign>()->book;
    ASSERT_TRUE(deep);
    EXPECT_EQ(deep->pages, 100);
    coast.engine.Step();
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
    // Scenes::Load gives the scene at once, so its files are brought to the disk first.
    EXPECT_EQ(coast.Wait(Delivery::Download({"scenes/cove"})).GetStatus(), Delivery::Status::Succeeded);
    Scenes::Create("home");
    const Ref<Scene> cove = Scenes::Load("cove");
    ASSERT_TRUE(cove);
    // No delivery handle is held here: the loaded scene keeps the beach until it is unloaded.
    const Ref<Book> beach = Scenes::FindFirst<Sign>()->book;
    EXPECT_EQ(beach->pages, 9);
    Scenes::Unload(*cove);
    coast.engine.Step(2);
    EXPECT_FALSE(beach);
    EXPECT_EQ(coast.engine.TakeLog(), "");
}

}  // namespace
}  // namespace Engine
