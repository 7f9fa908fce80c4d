/*
 * Checks the life of a window: vetoes, the order of its callbacks, windows that replace or follow
 * one another, animated closing and the queue. The `Panel` windows append each callback to one
 * shared string, so the order is visible across windows, and tests compare that string after each
 * step. Without an animator a close runs through at once; with one, the object stays active until
 * the way out has ended.
 */
#include "gui/windows/WindowBase.h"

#include "engine/animation/StateAnimator.h"
#include "gui/windows/TestWindows.h"

namespace Tolvar::SDK {
namespace {

/// Writes down what happens to it.
class Panel : public WindowBase {
public:
    static void Describe(TypeBuilder<Panel>& type) { type.Name("Panel").Base<WindowBase>(); }

    bool TryOpen() override { return mayOpen; }
    bool TryClose() override { return mayClose; }
    void OnOpen() override { Note("open"); }
    void OnClose() override { Note("close"); }
    void OnAfterClose() override { Note("after"); }
    void OnAnimatorFinish() override {
        Note("finish");
        // This runs in the middle of the close, while the closing window is still active. The
        // qualified name calls the base version of `Open` directly, without virtual dispatch.
        if (next) next->WindowBase::Open();
    }

    bool mayOpen = true, mayClose = true;
    Ref<WindowBase> next;  // follows when it has gone
    // Static, so it outlives a test; the fixture's constructor empties it.
    static inline std::string notes;

private:
    // The mark " (off)" records that the object was already inactive when the callback came.
    void Note(const char* what) {
        notes += GetType().ShortName();
        notes += fmt::format(".{}{} ", what, GetObject().IsActive() ? "" : " (off)");
    }
};
// Two types of their own, because the notes, the type veto and the question whether a window is
// queued go by type.
class VetoShop final : public Panel {
public:
    static void Describe(TypeBuilder<VetoShop>& type) { type.Name("VetoShop").Base<Panel>(); }
};
class Barn final : public Panel {
public:
    static void Describe(TypeBuilder<Barn>& type) { type.Name("Barn").Base<Panel>(); }
};

class WindowBaseTest : public testing::Test {
protected:
    WindowBaseTest() { Panel::notes.clear(); }
    // Takes the notes and leaves them empty, so each check sees just what happened since the last
    // one.
    static std::string Notes() { return std::exchange(Panel::notes, {}); }

    TestWindows game;
};

TEST_F(WindowBaseTest, OpensInPlaceOfTheOthers) {
    auto& shop = game.Add<VetoShop>();
    auto& barn = game.Add<Barn>();
    game.Begin();
    EXPECT_FALSE(shop.GetObject().IsActive());
    EXPECT_EQ(barn.WindowIndex(), 1);

    EXPECT_TRUE(shop.Open());
    // Opening an open window is refused and leaves no second note.
    EXPECT_FALSE(shop.Open());
    EXPECT_EQ(Notes(), "VetoShop.open ");
    EXPECT_TRUE(barn.Open());
    EXPECT_EQ(Notes(), "VetoShop.finish VetoShop.close (off) VetoShop.after (off) Barn.open ");
    EXPECT_THAT(WindowBase::Opened(), testing::ElementsAre(Ref<WindowBase>(&barn)));

    // ManualCloseOnly keeps the barn open when another window opens, so both are in the list.
    barn.SetSettings(WindowSettings::ManualCloseOnly);
    shop.Open();
    EXPECT_THAT(WindowBase::Opened(), testing::ElementsAre(Ref<WindowBase>(&barn), Ref<WindowBase>(&shop)));
    shop.Close();
    barn.mayClose = false;
    barn.Close();
    EXPECT_TRUE(barn.IsOpened());
    // Goes past the veto of `TryClose` that has just stopped the plain `Close`.
    barn.CloseForced();
    EXPECT_FALSE(barn.IsOpened() || barn.GetObject().IsActive());
}

TEST_F(WindowBaseTest, OneMayFollowAnother) {
    auto& shop = game.Add<VetoShop>();
    auto& barn = game.Add<Barn>();
    game.Begin();
    shop.next = &barn;
    shop.Open();
    shop.Close();
    EXPECT_EQ(Notes(), "VetoShop.open VetoShop.finish Barn.open VetoShop.close (off) VetoShop.after (off) ");
    EXPECT_THAT(WindowBase::Opened(), testing::ElementsAre(Ref<WindowBase>(&barn)));
    // The barn reopens itself during its own close. The rest of that close must not switch off the
    // window that has just been opened again.
    barn.next = &barn;
    barn.Close();
    EXPECT_TRUE(barn.IsOpened() && barn.GetObject().IsActive());
}

TEST_F(WindowBaseTest, EveryVetoIsAsked) {
    auto& shop = game.Add<VetoShop>();
    game.Begin();
    int asked = 0;
    // The comma operator counts the question first and then returns the answer.
    const auto answer = [&](bool yes) { return [&asked, yes] { return ++asked, yes; }; };
    shop.CanOpen.Add(&shop, answer(false));
    shop.CanOpen.Add(&shop, answer(true));
    EXPECT_FALSE(shop.Open());
    // Both are asked although the first has already refused, so a handler can rely on being
    // called.
    EXPECT_EQ(asked, 2);
    shop.CanOpen.Clear();
    WindowBase::CanOpenGlobal.Add(&shop, [](WindowBase& window) { return !window.GetType().Is(Type::Of<VetoShop>()); });
    EXPECT_FALSE(shop.CanBeOpened());
    // `Own` leaves out the global veto, which is the one that refuses here.
    EXPECT_TRUE(shop.CanBeOpened(WindowBase::OpenChecks::Own));
    shop.mayOpen = false;
    EXPECT_TRUE(shop.OpenForced());
}

TEST_F(WindowBaseTest, TurnsRoundHalfWay) {
    auto& shop = game.Add<VetoShop>();
    Owned<StateMachine> machine(new StateMachine);
    TestWindows::Fill(*machine, R"({"layers": [{"states": [{"name": "Show", "length": 1},
                                                            {"name": "Hide", "length": 1}]}]})");
    auto& animator = shop.GetObject().Add<StateAnimator>();
    animator.SetMachine(&*machine);
    game.Begin();

    shop.Open();
    // 2 * 0.125 s is a quarter of the one-second "Show". Closing then enters "Hide" at 1 - 0.25 =
    // 0.75, so that the window turns round where it stands instead of jumping.
    game.Step(2, 0.125);
    EXPECT_EQ(animator.Current().name, "Show");
    EXPECT_NEAR(animator.Current().share, 0.25f, 0.01f);
    shop.Close();
    EXPECT_EQ(animator.Current().name, "Hide");
    EXPECT_NEAR(animator.Current().share, 0.75f, 0.01f);
    EXPECT_EQ(Notes(), "VetoShop.open VetoShop.close VetoShop.after ") << "it is still to be seen";
    EXPECT_TRUE(shop.IsClosing());

    shop.Open();
    // Reports an end that belongs to the abandoned close. Acting on it would hide a window that is
    // open again.
    shop.AnimatorFinish();
    EXPECT_TRUE(shop.GetObject().IsActive()) << "the end of a way out that was broken off";
    shop.CloseNow();
    EXPECT_FALSE(shop.GetObject().IsActive());
}

TEST_F(WindowBaseTest, QueuedOnesWaitForEachOther) {
    auto& shop = game.Add<VetoShop>();
    auto& barn = game.Add<Barn>();
    game.Begin();
    bool isFree = false;
    // Holds a reference, so a single flag frees both requests. It subscribes to nothing and thus
    // gives no signal, which leaves it to the queue to ask `IsValid` again.
    struct Gate final : Delay::Condition {
        explicit Gate(bool& open) : isOpen(open) {}
        bool IsValid() const override { return isOpen; }
        void Subscribe() override {}
        void Unsubscribe() override {}
        bool& isOpen;
    };
    shop.OpenWindowQueued({MakeShared<Gate>(isFree)}, Delay::Priority::High);
    shop.OpenWindowQueued({MakeShared<Gate>(isFree)}, Delay::Priority::High);
    game.Step(10);
    EXPECT_TRUE(GUIManager::IsWindowQueued(Type::Of<VetoShop>()));
    isFree = true;
    barn.OpenWindowQueued();
    game.Step(10);
    // Two requests for the shop lead to one opening, and the barn then takes its place.
    EXPECT_EQ(Notes(), "VetoShop.open VetoShop.finish VetoShop.close (off) VetoShop.after (off) Barn.open ");
    EXPECT_TRUE(Delay::Queue()->IsEmpty());
}

}  // namespace
}  // namespace Tolvar::SDK
