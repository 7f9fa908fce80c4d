/*
 * Writes small scene files that each carry one SceneData component, loads and unloads them, and
 * checks which scene's data answers when no scene is named. A listener turns the static events
 * into text, so that their order can be compared as well as their number. The fixture registers
 * the types first, because reading a scene needs them to build its components.
 */
#include "core/config/SceneData.h"

#include "core/Types.h"
#include "engine/assets/TestContent.h"
#include "engine/values/ValueList.h"

namespace Tolvar::SDK {
namespace {

class CameraPlace final : public Counted {
public:
    static void Describe(TypeBuilder<CameraPlace>& type) {
        type.Name("CameraPlace").Field("zoom", &CameraPlace::zoom).Field("book", &CameraPlace::book);
    }
    int zoom = 1;
    Ref<Book> book;
};

class Listener final : public Object {
public:
    Listener() {
        SceneData::OnInstanceMainChanged.Add<&Listener::NoteMain>(this);
        SceneData::OnInstanceEnabled.Add<&Listener::NoteEnabled>(this);
        SceneData::OnInstanceDisabled.Add<&Listener::NoteDisabled>(this);
    }
    // Hands the notes over and leaves them empty, so each expectation sees just the events since
    // the previous one.
    std::string Take() { return std::exchange(notes, {}); }

private:
    void NoteMain(const Ref<SceneData>& data) { notes += "main:" + SceneData::GetKey(data) + ' '; }
    void NoteEnabled(const Ref<SceneData>& data) { notes += "on:" + SceneData::GetKey(data) + ' '; }
    void NoteDisabled(const Ref<SceneData>& data) { notes += "off:" + SceneData::GetKey(data) + ' '; }

    std::string notes;
};

class SceneDataTest : public testing::Test {
protected:
    SceneDataTest() {
        RegisterCoreTypes();
        Type::Register<CameraPlace>();
    }

    // One name serves as file name and as key, which is why the listener's notes show scene names.
    // Doubled braces are fmt's way to write a single one.
    Ref<Scene> Load(const std::string& name, const std::string& data) {
        content.Write("scenes/" + name + ".json", fmt::format(R"({{"object": {{"children": [{{"components": [
                          {{"type": "Tolvar.SDK.SceneData", "key": "{}", "data": {}}}]}}]}}}})",
                                                              name, data));
        return Scenes::Load(name);
    }

    TestContent content;
};

TEST_F(SceneDataTest, TheFirstSceneIsTheMainOneUntilItGoes) {
    const Owned<Listener> listener = MakeOwned<Listener>();
    const Ref<Scene> town = Load("town", R"({"price": 5})");
    // The change of main scene is told before the data reports itself enabled.
    EXPECT_EQ(listener->Take(), "main:town on:town ");
    const Ref<Scene> island = Load("island", R"({"price": 8})");
    EXPECT_EQ(listener->Take(), "on:island ");
    EXPECT_EQ(SceneData::GetMainScene(), town);
    EXPECT_EQ(SceneData::Get<int>("price"), 5);
    // Town stays the main scene, so island's price of 8 is reached only through island's own
    // instance.
    EXPECT_EQ(SceneData::Get<int>(SceneData::InstanceGet(island), "price"), 8);

    Scenes::Unload(*town);
    content.engine.Step();
    // Island takes over before town reports that it is off, so a handler of the second event
    // already finds a new main scene.
    EXPECT_EQ(listener->Take(), "main:island off:town ");
    EXPECT_EQ(SceneData::Get<int>("price"), 8);
    Scenes::Unload(*island);
    content.engine.Step();
    // With no scene left, the main scene changes to an empty reference, and its key is empty text.
    EXPECT_EQ(listener->Take(), "main: off:island ");
    EXPECT_FALSE(SceneData::GetMainScene());
    // Without a main scene there is nowhere to store a value: Set answers false and Get returns
    // the given fallback.
    EXPECT_FALSE(SceneData::Set("price", 1));
    EXPECT_EQ(SceneData::Get("price", 3), 3);
}

TEST_F(SceneDataTest, HoldsValuesOfAnyClass) {
    // The camera's "book" names this asset, so the file has to exist by the time the reference is
    // resolved.
    content.Write("guide.json", R"({"type": "Book", "pages": 7})");
    Load("town", R"({"cam": {"type": "CameraPlace", "zoom": 4, "book": "guide"}, "names": ["a"], "word": "x"})");
    const auto camera = SceneData::Get<Shared<CameraPlace>>("cam");
    ASSERT_TRUE(camera);
    EXPECT_EQ(camera->zoom, 4);
    EXPECT_EQ(camera->book->pages, 7);
    EXPECT_EQ(SceneData::Get<Value>("names").List()->size(), 1);
    // The text "x" can't become an int, so the fallback 3 comes back and the log tells of it.
    EXPECT_EQ(SceneData::Get("word", 3), 3);
    EXPECT_THAT(content.engine.TakeLog(), testing::HasSubstr("x"));  // no number
    // A stored value may change its kind: text before, a number from here on.
    EXPECT_TRUE(SceneData::Set("word", 12));
    EXPECT_EQ(SceneData::Get("word", 3), 12);
}

TEST_F(SceneDataTest, ASecondOneInASceneCountsForNothing) {
    const Ref<Scene> town = Load("town", R"({"price": 5})");
    SceneObject& second = SceneObject::Create("second");
    second.Add<SceneData>();
    EXPECT_THAT(content.engine.TakeLog(), testing::HasSubstr("other scene data"));
    second.DestroyNow();
    // Neither adding nor destroying the second component may disturb the first one's registration,
    // both as town's data and as the main data.
    EXPECT_EQ(SceneData::InstanceGet(town), SceneData::InstanceMain());
    EXPECT_EQ(SceneData::Get<int>("price"), 5);
}

}  // namespace
}  // namespace Tolvar::SDK
