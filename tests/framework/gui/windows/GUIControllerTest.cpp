/*
 * Checks the static requests for dialogs, hints, tutorials and tasks, which reach their listeners
 * through events. Listeners are added with an owner, usually the object that plays the window, and
 * the tests compare what arrives there. The rest covers the numbers computed for progress bars and
 * the running of tasks when no window is there to show them.
 */
#include "gui/windows/GUIController.h"

#include "core/TestCore.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "gui/windows/ShowHintController.h"

namespace Tolvar::SDK {
namespace {

template<class T>
const T& As(const GUIController::Element& element) {
    // The cast to a reference throws std::bad_cast on an element of another kind, so a wrong kind
    // fails the test instead of being read as something else.
    return dynamic_cast<const T&>(*element);
}

TEST(GUIController, HandsRequestsToWhoeverAnswers) {
    TestCore core;
    SceneObject& window = SceneObject::Create("window");
    // Nobody listens yet, so this request must simply pass, and the listener added below must not
    // receive it later.
    GUIController::ShowDialog("nobody", {GUIController::AddTextLabel("hears this")});
    std::string shown;
    GUIController::CallDialog.Add(&window, [&](const GUIController::DialogRequest& dialog) {
        shown = dialog.title + ": " + As<GUIController::TextLabel>(dialog.elements.at(0)).Text;
    });
    GUIController::ShowDialog("Shop", {GUIController::AddTextLabel("Closed")});
    EXPECT_EQ(shown, "Shop: Closed");

    GUIController::Target host;
    GUIController::OnUITutorialNext.Add(&window, [&](const GUIController::Target& asked) { host = asked; });
    GUIController::ShowTutorial({}, &window);
    // The host given to ShowTutorial() is handed out once. The second call passes an empty target,
    // which overwrites the window kept in the variable.
    GUIController::UITutorialNext();
    EXPECT_EQ(host, &window);
    GUIController::UITutorialNext();
    EXPECT_FALSE(host);
}

TEST(GUIController, AButtonShowsItsHint) {
    TestCore core;
    SceneObject& object = SceneObject::Create("button");
    object.SetActive(false);
    auto& button = object.Add<Button>();
    FieldContext context;
    // Read in two parts, as JSON text cannot carry the reference to the button. The second reading
    // leaves the data of the first in place, and both come before the object is activated.
    ReadFields(object.Add<ShowHintController>(),
               *Json::Read(R"({"data": {"title": "oven", "flags": ["Bonus"]}})").Map(), context);
    ReadFields(*object.Find<ShowHintController>(), {{"button", Ref(&button)}}, context);
    object.SetActive(true);
    std::string title;
    GUIController::CallHint.Add(&object, [&](const Ref<SceneObject>& target, const HintData& data) {
        if (target == &object && data.flags == std::vector{HintFlags::Bonus}) title = data.title.Tag();
    });
    button.Click();
    EXPECT_EQ(title, "oven");
}

TEST(GUIController, CountsForBars) {
    TestCore core;
    const auto storage = GUIController::AddStorageProgressbar(30, 50, nullptr);
    EXPECT_EQ(As<GUIController::StorageProgressbar>(storage).Max, 50);
    // Addition is the room left in the storage: 50 - 30 = 20.
    EXPECT_EQ(As<GUIController::StorageProgressbar>(storage).Addition, 20);
    const auto timer = GUIController::AddTimerProgressbar(Deadline::In(100), 300, {}, {}, nullptr);
    EXPECT_EQ(As<GUIController::TimerProgressbar>(timer).Max, 300);
    // The timer counts the time that has passed: 300 - 100 = 200.
    EXPECT_EQ(As<GUIController::TimerProgressbar>(timer).Current, 200);
}

// Takes a pointer because the body goes on after the caller has returned: the coroutine keeps its
// own copy of the pointer, and the counter it points to must live until the last step.
Routine<> Work(int* steps) {
    co_await Frame();
    ++*steps;
}
Routine<> Fail() {
    co_await Frame();
    throw std::runtime_error("no connection");
}

TEST(GUIController, TasksRunWithoutAWindowToo) {
    TestCore core;
    int steps = 0, done = 0;
    const SceneObject& shop = SceneObject::Create("shop");
    const Action<> onDone(&shop, [&] { ++done; });
    // With no task to wait for, the callback runs before the call returns.
    GUIController::ShowAwaitUI({}, onDone);
    EXPECT_EQ(done, 1);
    GUIController::ShowAwaitUI(GUIController::Task(&shop, [&] { return Work(&steps); }), onDone);
    // The task waits for a frame first, so its callback cannot have run yet.
    EXPECT_EQ(done, 1);
    core.Step(2);
    EXPECT_TRUE(steps == 1 && done == 2);
    GUIController::ShowAwaitUI(GUIController::Task(&shop, [] { return Fail(); }), onDone);
    core.Step(2);
    // A task that throws does not count as done: the callback is left out, and the message of the
    // exception goes to the log.
    EXPECT_EQ(done, 2);
    EXPECT_THAT(core.TakeLog(), testing::HasSubstr("no connection"));
}

}  // namespace
}  // namespace Tolvar::SDK
