/*
 * Checks the items that lists are made of: icons with a caption, icons that appear in turn, and
 * tabs. Items get their content through Init or SetDataContext, and the tests read the result from
 * the image, label, outline or animator wired into their fields. The delayed icons and the tabs
 * are copied from inactive templates by a GUIList, so the references inside a template have to
 * lead to the parts of each copy.
 */
#include "core/extensions/Materials.h"
#include "core/runtime/Messages.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Outline.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/Texture.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIItemAnimDelay.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/lists/TabItem.h"
#include "gui/lists/TestLists.h"

namespace Tolvar::SDK {
namespace {

// The smallest labelled icon: a fixed caption and a sprite that it refers to but doesn't own.
class Bread final : public ILabeledIcon {
public:
    explicit Bread(Ref<Sprite> sprite) : icon(sprite) {}
    Ref<Sprite> Icon() const override { return icon; }
    std::string Label() const override { return "Bread"; }

private:
    Ref<Sprite> icon;
};

class GUIItemTest : public GUITest {
protected:
    // The sprite is made from the texture, so the texture must be declared first; it is then also
    // destroyed last.
    Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(1, 1));
    Owned<Sprite> sprite = Sprite::Make(*texture);
};

TEST_F(GUIItemTest, AnIconShowsWhateverItIsGiven) {
    auto& image = Add<Image>("image", root);
    auto& text = Add<Label>("text", root);
    auto& outline = text.GetObject().Add<Outline>();
    auto& icon =
        Fill(Add<IconPrefab>("icon", root), {{"Image", Ref(&image)}, {"Text", Ref(&text)}, {"SoundOnAppear", "pop"}});
    icon.SetDataContext(MakeShared<Bread>(Ref<Sprite>(sprite)));
    EXPECT_EQ(image.GetSprite(), sprite);
    EXPECT_EQ(text.Text(), "Bread");
    // A bare sprite has no caption, so the whole text object is hidden. The next Init has to show
    // it again.
    icon.SetDataContext(Ref<Sprite>(sprite));
    EXPECT_FALSE(text.GetObject().IsActive());
    icon.Init(Shared<ILabeledIcon>());
    EXPECT_TRUE(text.GetObject().IsActive());
    EXPECT_EQ(text.Text(), "?");
    EXPECT_EQ(image.GetSprite(), nullptr);
    // A value that is no icon at all is treated like a missing one and leaves the question mark.
    // Four changes of content have made only one appearing sound.
    icon.SetDataContext(7);
    EXPECT_EQ(text.Text(), "?");
    EXPECT_EQ(sounds, "pop ");

    // The outline follows the text colour: BadColor has an outline of its own, and a colour
    // without one gets the standard outline.
    icon.Init(sprite, "3/5", FontColorSettings::BadColor());
    EXPECT_EQ(outline.GetColor(), FontColorSettings::BadOutlineColor());
    icon.Init(sprite, "3/5", Color{1, 0.5f, 0.25f});
    EXPECT_EQ(outline.GetColor(), FontColorSettings::StandartOutlineColor());
}

TEST_F(GUIItemTest, ItemsOfAListAppearOneAfterTheOther) {
    auto& animator = Add<StateAnimator>("animator", templates);
    auto& prefab = Fill(AddTemplate<IconPrefab>("icon"), {{"UseAnimDelay", true}, {"SoundOnAppear", "pop"}});
    // The animator must be below the prefab before the list copies it, so that each item gets its
    // own.
    animator.GetObject().SetParent(&prefab.GetObject());
    Fill(prefab, {{"ItemAnim", Ref(&animator)}});
    auto& list = Fill(Add<GUIList>("list", root), {{"prefab", Ref<GUIItem>(&prefab)}});
    for (int i = 0; i < 3; ++i) list.GetItem<IconPrefab>(i)->Init(Ref<Sprite>(), "");
    // With a delay in use, Init alone makes no sound; the sound waits for the item's turn.
    EXPECT_EQ(sounds, "");
    engine.Step(2);
    EXPECT_EQ(sounds, "pop ");
    // A waiting item is held by an animator speed of 0, and its turn sets the speed to 1.
    const auto speed = [&](int item) { return list[item]->GetObject().FindBelow<StateAnimator>()->Speed(); };
    EXPECT_TRUE(speed(0) == 1 && speed(1) == 0);
    engine.Step(20);
    EXPECT_TRUE(speed(1) == 1 && speed(2) == 1);
    EXPECT_EQ(sounds, "pop pop pop ");
    EXPECT_LT(GUIItemAnimDelay::GetDelayForIndex(20), 0) << "the long ones don't wait";
}

// As every window with tabs does it.
TEST_F(GUIItemTest, ATabAsksToBeSelected) {
    auto& prefab = AddTemplate<TabItem>("tab");
    // The label sits inside a separate badge object, because a tab with nothing new hides the
    // whole badge and not just the number.
    auto& badge = Add<Label>("text", Add("badge", prefab.GetObject()).GetObject());
    Fill(prefab, {{"myButton", Ref(&prefab.GetObject().Add<Button>())}, {"CountOfNew", Ref(&badge)}});
    auto& tabs = Fill(Add<GUIList>("tabs", root), {{"prefab", Ref<GUIItem>(&prefab)}});
    int selected = 0;
    // Declared before it is filled in, as the two need each other: a selection calls fill, and
    // fill hands select to each tab.
    std::function<void()> fill;
    const Action<int> select(&root, [&](int category) {
        selected = category;
        fill();
    });
    fill = [&] {
        // This also runs from inside a tab's click, so the list clears and sets up again the very
        // tab that is still handling it.
        tabs.Clear();
        // The number of new things is i * 6: tab 0 has none and shows no badge, and tab 2 shows
        // 12.
        for (int i = 0; i < 3; ++i) tabs.GetItem<TabItem>(i)->Init(sprite, "", i == selected, i, select, i * 6);
    };
    fill();
    tabs[2]->Find<Button>()->Click();
    EXPECT_EQ(selected, 2);
    EXPECT_EQ(tabs.Count(), 3);
    EXPECT_EQ(sounds, "tap ");
    const auto badgeOf = [&](int tab) -> const SceneObject& { return *tabs[tab]->GetObject().Child("badge"); };
    EXPECT_FALSE(badgeOf(0).IsActive());
    EXPECT_EQ(badgeOf(2).Child("text")->Find<Label>()->Text(), "12");
    // This tab has been set up twice by now. If Init added a second click listener, this click
    // would sound twice.
    tabs[2]->Find<Button>()->Click();
    EXPECT_EQ(sounds, "tap tap ") << "it hears each click once";
}

}  // namespace
}  // namespace Tolvar::SDK
