/*
 * Writes small content files into a temporary folder and checks what the engine makes of them:
 * templates and books that refer to each other, mistakes reported with file and place, and
 * fragments merged into one asset. A test first makes a Town or a bare TestContent, which
 * registers the types and sets the content folder, and then asks Assets for what it needs. A
 * loaded asset is kept, so the test of mistakes damages a file before the first request for it.
 */
#include "engine/assets/Assets.h"

#include <cstring>

#include "engine/assets/TestContent.h"
#include "engine/assets/TextAsset.h"

namespace Engine {
namespace {

// The keys in "set" are looked up inside the door template, but the values in the file that holds
// them: "#plate.next" is the door's own plate, while "#door/handle" starts from the bakery's key
// "door".
constexpr const char* Bakery = R"({
    "id": "views/bakery",
    "object": {
        "name": "Bakery",
        "position": [1, 2, 3],
        "components": [
            { "type": "Sign", "text": "bread", "next": "#door/plate", "post": "#door", "book": "books/baking#rolls" }
        ],
        "children": [
            { "name": "oven", "active": false },
            { "template": "views/door", "key": "door", "name": "Shop door", "position": [0, 0, -1],
              "set": { "#plate.text": "open", "#plate.next": "#door/handle", "#hinge.active": false } }
        ]
    }
})";
// The plate refers back to views/bakery, which contains this door, so the two files can only load
// if a reference may be made before its target is finished.
constexpr const char* Door = R"({
    "id": "views/door",
    "object": {
        "name": "Door",
        "components": [ { "type": "Sign", "key": "plate", "text": "closed", "size": 0.5, "copies": "views/bakery" } ],
        "children": [
            { "key": "hinge" },
            { "key": "handle", "components": [ { "type": "Sign", "key": "grip", "post": "#hinge" } ] }
        ]
    }
})";
// The book itself gives no pages and so keeps the default of 100. The part "bread" names no type
// and gets the one from Book::PartType, and its sequel stands further down in the file.
constexpr const char* Baking = R"({
    "id": "books/baking",
    "type": "Book",
    "sequel": "books/baking",
    "parts": {
        "bread": { "pages": 20, "sequel": "#rolls" },
        "rolls": { "type": "Book", "pages": 5 }
    }
})";

struct Town : TestContent {
    Town() {
        Write("views/bakery.json", Bakery);
        Write("views/door.json", Door);
        Write("books/baking.json", Baking);
        Write("books/note.txt", "two eggs");
    }
};

TEST(Assets, LoadsFilesThatReferToEachOther) {
    Town town;
    const Ref<Template> bakery = Assets::Get<Template>("views/bakery");
    ASSERT_TRUE(bakery);
    EXPECT_EQ(town.engine.TakeLog(), "");
    EXPECT_EQ(Assets::Get<Template>("views/bakery"), bakery);

    const SceneObject& root = bakery->Root();
    EXPECT_EQ(root.Name(), "Bakery");
    EXPECT_EQ(root.LocalPosition(), (Vec3{1, 2, 3}));
    EXPECT_FALSE(root.Child("oven")->IsActive());
    const Ref<SceneObject> door = root.Child("Shop door");
    const Ref<Sign> sign = root.Find<Sign>(), plate = door->Find<Sign>();
    EXPECT_EQ(sign->next, plate);
    EXPECT_EQ(sign->post, door);
    EXPECT_EQ(plate->text, "open");
    EXPECT_EQ(plate->size, 0.5f);
    EXPECT_EQ(plate->copies, bakery);
    // The reference "#door/handle" names an object, but the field takes a Sign, so it gets the one
    // on that object.
    const SceneObject& handle = plate->next->GetObject();
    EXPECT_EQ(handle.Parent(), door.Get());
    // "#hinge" in the door's file means the hinge of this copy of the door, not the one in the
    // template it came from.
    EXPECT_EQ(handle.Find<Sign>()->post, door->Children()[0]);
    EXPECT_FALSE(door->Children()[0]->IsActive());
    EXPECT_TRUE(Assets::Get<Template>("views/door")->Root().Children()[0]->IsActive());

    EXPECT_EQ(sign->book->pages, 5);
    EXPECT_EQ(sign->book->AssetId(), "books/baking#rolls");
    const Ref<Book> baking = Assets::Get<Book>("books/baking");
    EXPECT_EQ(baking->sequel, baking);
    EXPECT_EQ(Assets::Get<Book>("books/baking#bread")->sequel, sign->book);
    EXPECT_TRUE(baking->isLoaded && sign->book->isLoaded);
}

TEST(Assets, NamesTheFileAndThePlaceOfEveryMistakeAndGoesOn) {
    struct Case {
        const char *file, *good, *damaged, *mistake;
    };
    // Each case makes one mistake. One of them takes two files to see: with views/bakery in place
    // of the hinge, the bakery would contain a door that contains a bakery, without end.
    for (const Case& c : {
             Case{"views/bakery", R"("object": {)", R"("object" {)", "line 3: expected ':'"},
             Case{"views/bakery", R"("id": "views/bakery")", R"("id": "views/barn")", "id: expected views/bakery"},
             Case{"views/bakery", R"("position": [1, 2, 3])", R"("position": [1, 2])",
                  "object.position: expected a list of 3 numbers"},
             Case{"views/bakery", R"("position": [1, 2, 3])", R"("layer": 32)", "object.layer: expected a layer"},
             Case{"views/bakery", R"("type": "Sign")", R"("type": "Sing")",
                  "object.components[0].type: expected a kind of Component"},
             Case{"views/bakery", R"("text": "bread")", R"("txt": "bread")",
                  "object.components[0].txt: expected a known field"},
             Case{"views/bakery", "#door/plate", "#door/plaet", "object.components[0].next: expected a Sign"},
             Case{"views/bakery", "books/baking#rolls", "books/baking#cake",
                  "object.components[0].book: expected a Book"},
             Case{"views/bakery", R"("template": "views/door")", R"("template": "views/gate")",
                  "object.children[1].template: expected a template"},
             Case{"views/bakery", "#plate.text", "#plate.txt",
                  "object.children[1].set.#plate.txt: expected an inner key and a field that is there"},
             Case{"views/door", R"("key": "hinge")", R"("template": "views/bakery")",
                  "object.children[0].template: expected one that doesn't contain this one"},
             Case{"views/door", R"("size": 0.5)", R"("size": "small")", "object.components[0].size: expected a number"},
             Case{"views/door", R"("key": "handle")", R"("key": "hinge")",
                  "object.children[1].key: expected a key of its own"},
             Case{"books/baking", R"("pages": 5)", R"("pages": 5.5)", "parts.rolls.pages: expected a whole number"},
         }) {
        SCOPED_TRACE(c.mistake);
        // A new town for each case, so that neither the damage nor the loaded assets of the last
        // one remain.
        Town town;
        const std::string file = town.folder / c.file + ".json";
        std::string text = Files::ReadText(file);
        const size_t place = text.find(c.good);
        // Without this stop, a text that isn't found would make replace throw for a position past
        // the end.
        ASSERT_NE(place, std::string::npos);
        Files::Write(file, text.replace(place, std::strlen(c.good), c.damaged));
        EXPECT_THAT(Assets::CheckContent(), testing::Contains(file + ": " + c.mistake));
        EXPECT_THAT(town.engine.TakeLog(), testing::HasSubstr(c.mistake));
        // The mistake costs no more than its own place: even the damaged book keeps both parts,
        // and the door can still be had.
        EXPECT_EQ(Assets::Get<Book>("books/baking")->Parts().size(), 2u);
        EXPECT_TRUE(Assets::Get<Template>("views/door"));
    }
}

TEST(Assets, ATemplateIsBuiltSwitchedOffAndSpawnedInItsPlace) {
    Town town;
    SceneObject& map = SceneObject::Create("map");
    map.SetLocalPosition({10, 0, 0});
    const Ref<Template> bakery = Assets::Get<Template>("views/bakery");
    SceneObject& built = bakery->Build(&map);
    EXPECT_FALSE(built.IsActive());
    EXPECT_EQ(built.Position(), (Vec3{11, 2, 3}));
    const SceneObject& spawned = bakery->Spawn({.parent = &map, .position = Vec3{4, 5, 6}});
    EXPECT_TRUE(spawned.IsActiveInScene());
    // A position given to Spawn is one in the scene; counted from the map, x would be 14.
    EXPECT_EQ(spawned.Position(), (Vec3{4, 5, 6}));
    // References within the template lead to the spawned copy's own objects, while the one to
    // another asset stays as it is.
    EXPECT_EQ(spawned.Find<Sign>()->post, spawned.Child("Shop door"));
    EXPECT_EQ(spawned.Child("Shop door")->Find<Sign>()->copies, bakery);
}

TEST(Assets, GivesNoneForWhatIsMissingOrOfAnotherClass) {
    Town town;
    EXPECT_FALSE(Assets::Get<Template>("views/castle"));
    EXPECT_FALSE(Assets::Get<Template>("books/baking"));
    EXPECT_FALSE(Assets::Get<Book>("books/baking#cake"));
    EXPECT_EQ(town.engine.TakeLog(), "");
}

TEST(Assets, MergesFragmentsAndNamesTheFileOfEachMistake) {
    TestContent content;
    // Part "one" refers to a part that only book.d/a.json brings, so the reference can't be
    // resolved from this file alone.
    content.Write("book.json", R"({"type": "Book", "pages": 3, "parts": {"one": {"sequel": "#two"}}})");
    content.Write("book.d/a.json", R"({"parts": {"two": {"pages": 2}}})");
    // Sets pages a second time, which is reported against this file, and the 3 of book.json stays.
    content.Write("book.d/b.json", R"({"pages": 4, "parts": {"three": {"pages": "many"}}})");
    content.Write("street.json", R"({"object": {"children": [{"name": "first"}]}})");
    // "into" adds to an object that is named elsewhere. Here "inner" comes from b.json, a later
    // file by name, and is found all the same.
    content.Write("street.d/a.json", R"({"object": {"children": [
        {"name": "second", "components": [{"type": "No"}]},
        {"into": "inner", "children": [{"name": "innermost", "layer": 32}]}]}})");
    content.Write("street.d/b.json", R"({"object": {"children": [
        {"into": "first", "children": [{"name": "inner", "components": [{"type": "No"}]}]}, {"into": "third"}]}})");

    using testing::HasSubstr;
    // Exactly these six mistakes, in any order. The numbers count within the fragment: "second" is
    // children[0] of a.json although it joins a list that already has "first".
    EXPECT_THAT(Assets::CheckContent(),
                testing::UnorderedElementsAre(HasSubstr("street.d/b.json: object.children[1]: nothing here"),
                                              HasSubstr("street.d/b.json: object.children[0].children[0].components"),
                                              HasSubstr("book.d/b.json: pages: another file"),
                                              HasSubstr("book.d/b.json: parts.three.pages: expected"),
                                              HasSubstr("street.d/a.json: object.children[0].components"),
                                              HasSubstr("street.d/a.json: object.children[1].children[0].layer")));
    content.engine.TakeLog();
    EXPECT_EQ(Assets::Get<Book>("book")->pages, 3);
    EXPECT_EQ(Assets::Get<Book>("book#one")->sequel->pages, 2);
    EXPECT_TRUE(Assets::Get<Template>("street")->Root().Child("second"));
    EXPECT_TRUE(Assets::Get<Template>("street")->Root().Child("first")->Child("inner")->Child("innermost"));
}

TEST(Assets, KeepsOneOfEachUntilItIsUnloaded) {
    Town town;
    const std::vector<Ref<Book>> books = Assets::GetAll<Book>("books");
    ASSERT_EQ(books.size(), 1u);
    EXPECT_EQ(Assets::Get<TextAsset>("books/note.txt")->Text(), "two eggs");
    Assets::Unload("books/baking");
    // A Ref doesn't keep its asset alive but turns empty when it goes.
    EXPECT_FALSE(books[0]);
    EXPECT_EQ(Assets::Get<Book>("books/baking")->pages, 100);

    auto made = MakeOwned<Book>();
    made->pages = 7;
    Assets::Add("books/made", std::move(made));
    EXPECT_EQ(Assets::Get<Book>("books/made")->pages, 7);
}

}  // namespace
}  // namespace Engine
