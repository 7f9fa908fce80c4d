/*
 * Tests how GUI views follow the data they are bound to. Most tests spawn a model component from
 * JSON with a child whose components name a value by its path, then set values on the model and
 * check what the label, button, image or rows show. A change reaches its view within the setter,
 * so tests look at once and step the engine only where an animation or typing has to run. The
 * fixture registers the model and row types first, because the JSON refers to them by name.
 */
#include <climits>

#include "engine/Allocations.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/TextureImage.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BindableGUIItem.h"
#include "gui/binding/BindGUIList.h"
#include "gui/binding/BindingConverterKinds.h"
#include "gui/binding/BindTextAnimated.h"
#include "gui/binding/BindViews.h"
#include "gui/TestWidgets.h"

namespace Tolvar::SDK {
namespace {

// Both names and order matter: a text view shows Rain by its name, while a mode switcher takes it
// as index 1.
enum class Weather { Sun, Rain };

// Holds one bindable value of each kind under test. Views reach a value only through its property
// name, so the tests keep a reference to the model and set the members directly.
class WeatherModel final : public Component {
public:
    // These names are what the JSON uses in "type" and "path". They are case-sensitive: "Number"
    // finds the value and "number" does not.
    static void Describe(TypeBuilder<WeatherModel>& type) {
        type.Name("WeatherModel")
            .Base<Component>()
            .Property("Number", &WeatherModel::number)
            .Property("Text", &WeatherModel::text)
            .Property("Flag", &WeatherModel::flag)
            .Property("Weather", &WeatherModel::weather)
            .Property("Price", &WeatherModel::price)
            .Property("Icon", &WeatherModel::icon)
            .Property("Photo", &WeatherModel::photo)
            .Property("Today", &WeatherModel::today)
            .Property("Click", &WeatherModel::click)
            .Property("Days", &WeatherModel::days);
    }
    // Target of the click action; the counter shows whether the action ran, and whether it ran
    // more than once.
    void Count() { ++clicks; }

    BDNumber number;
    BDString text;
    BDBool flag;
    BDEnum<Weather> weather;
    BDItem price;
    BDSprite icon;
    BDTexture2D photo;
    BindingDataType<int> today;
    BDAction click;
    BDList<int> days;
    int clicks = 0;
};

// A list row whose animation ends only when a test sets its flag, which gives the test full
// control over what a waiting view sees.
class DayRow : public BindableGUIItem<int>, public IBindingAnimated {
public:
    static void Describe(TypeBuilder<DayRow>& type) { type.Name("DayRow").Base<GUIItem>(); }
    BDBool& AnimationFinished() override { return finished; }
    // Ignores the value and counts the call, so that a test can tell a row that was filled again
    // from one that was left alone.
    void ApplyData(const int&) override { ++fills; }

    BDBool finished;
    int fills = 0;
};

// A row that takes half a second to hide, so that it is still in the scene for a while after its
// element has left the list.
class FadingDayRow final : public DayRow, public IGUIItemAnimation {
public:
    static void Describe(TypeBuilder<FadingDayRow>& type) { type.Name("FadingDayRow").Base<DayRow>(); }
    std::optional<Routine<>> GetHideAnimation() override { return Fade(); }
    Routine<> Fade() { co_await Seconds(0.5); }
};

class Binding : public WidgetTest {
protected:
    // Building from JSON looks types up by name, so they must be known before the first Show().
    Binding() {
        Type::Register<WeatherModel>();
        Type::Register<DayRow>();
        Type::Register<FadingDayRow>();
    }

    /// Builds a model with a child "view" that has these components.
    WeatherModel& Show(const std::string& components, const std::string& children = "") {
        // The label starts as "old", so a test can tell a view that wrote nothing from one that
        // did. The given components follow a comma inside the array, so there must be at least
        // one; the children may be empty.
        return Build<WeatherModel>(R"({"components": [{"type": "WeatherModel"}], "children": [
            {"name": "view", "components": [{"type": "Rect"}, {"type": "Label", "text": "old"}, )" +
                                   components + R"(], "children": [)" + children + "]}]}");
    }
    WeatherModel& ShowDays(const std::string& rowType) {
        // The prefab row is inactive, so Days() does not count it: that search leaves out
        // Search::All, which Part() uses to find inactive objects too.
        return Show(
            R"({"type": "GUIList", "prefab": "#row", "grid": "#rows"}, {"type": "BindGUIList", "path": "Days"})",
            R"({"key": "rows"}, {"key": "row", "active": false, "components": [{"type": ")" + rowType + "\"}]}");
    }
    // Returns the data in the order of the rows in the scene, including rows that are still fading
    // out, so it can differ from the list in the model.
    std::vector<int> Days() const {
        std::vector<int> days;
        for (const Ref<DayRow>& row : screen->FindAllBelow<DayRow>()) days.push_back(row->Data());
        return days;
    }
};

using testing::ElementsAre;

TEST_F(Binding, OnlyFlagsAndActionsIgnoreARepeatedValue) {
    WeatherModel& model = Build<WeatherModel>(R"({"components": [{"type": "WeatherModel"}]})");
    std::string raised;
    model.number.OnChanged.Add(&model, [&] { raised += 'n'; });
    model.flag.OnChanged.Add(&model, [&] { raised += 'f'; });
    model.click.OnChanged.Add(&model, [&] { raised += 'c'; });
    model.days.OnChanged.Add(&model, [&] { raised += 'd'; });
    for (int i = 0; i < 2; ++i) {
        // The second round sets the same values again, and only the number reports that.
        model.number.SetValue(5);
        model.flag.SetValue(true);
        model.click.SetValue(Bind<&WeatherModel::Count>(&model));
        model.days.Add(1);
    }
    // Round one gives "nfc" and round two adds "n". Adding to the list raises no "d" in either
    // round. The exchange also empties the string for the next check.
    EXPECT_EQ(std::exchange(raised, {}), "nfcn");
    // Refresh reports a change even though the value is the same. For the list, Refresh and
    // Replace together account for the four "d".
    model.flag.Refresh();
    model.days.Refresh();
    model.days.Replace({1, 2});
    EXPECT_EQ(raised, "fdddd");
}

TEST_F(Binding, ANumberReadAsIntIsTruncatedAndClamped) {
    // Fractions are cut towards zero, so -2.9 gives -2 and not -3. Values beyond the range of int
    // stop at its limits and NaN gives 0; a plain C++ cast would be undefined for these.
    for (const auto& [number, whole] : {std::pair{2.9, 2}, {-2.9, -2}, {1e30, INT_MAX}, {-1e30, INT_MIN}, {NAN, 0}}) {
        const BDNumber data(number);
        EXPECT_EQ(ReadAs<int>(&data), whole);
    }
}

TEST_F(Binding, ViewsShowConvertedValues) {
    // The view is the rest of a JSON object after its "type" key: the quoted type name, then its
    // settings without the closing brace.
    struct Case {
        const char *view, *shown;
    };
    // Number is 1, so F2 prints 1.00, x * 40 gives 40, and hideOne leaves a single space. A slash
    // steps into a value: Price/Count is the 7 of the item. The defined converter gives 0 for the
    // empty Days and 1 for the Price that was set. Text is never set, so the last three cases show
    // what their default store holds.
    for (const auto& [view, shown] : {
             Case{R"("BindNumber", "path": "Number", "pattern": "x{0:F2}", "isShortened": false)", "x1.00"},
             {R"("BindNumber", "path": "Price/Count")", "7"},
             {R"("BindText", "path": "Weather", "isLocaleTag": "Disabled", "pattern": "[{0}]")", "[Rain]"},
             {R"("BindText", "path": "Price/Name")", "#!#wood#!#"},
             {R"("BindText", "path": "Number", "isLocaleTag": 0,
                 "converter": {"type": "BindingNumberToString", "hideOne": true})",
              " "},
             {R"("BindNumber", "path": "Number",
                 "converter": {"type": "BindingExpressionConverter", "Expression": "x * 40"})",
              "40"},
             {R"("BindText", "path": "Today", "isLocaleTag": 0, "converter": {"type": "BindingCastConverter"})", "0"},
             {R"("BindNumber", "path": "Days", "converter": {"type": "BindingDefinedConverter"})", "0"},
             {R"("BindNumber", "path": "Price", "converter": {"type": "BindingDefinedConverter"})", "1"},
             {R"("BindText", "path": "Text", "isLocaleTag": 0,
                 "converter": {"type": "BindingDefaultValue", "store": {"type": "StringStore", "value": "-"}})",
              "-"},
             {R"("BindNumber", "path": "Text",
                 "converter": {"type": "BindingDefaultValue", "store": {"type": "NumberStore", "value": 5}})",
              "5"},
             {R"("BindText", "path": "Text", "isLocaleTag": 0,
                 "converter": {"type": "BindingDefaultValue", "store": {"type": "CustomStore", "value": "?"}})",
              "?"},
         }) {
        SCOPED_TRACE(view);
        WeatherModel& model = Show(std::string(R"({"type": )") + view + "}");
        model.number.SetValue(1);
        model.weather.SetValue(Weather::Rain);
        model.price.SetValue(Some("wood", 7));
        EXPECT_EQ(Part("view").Text(), shown);
        // Part() returns the first match on the whole screen, so a model left from this case would
        // hide the "view" of the next one.
        model.GetObject().DestroyNow();
    }
}

TEST_F(Binding, APathThatLeadsNowhereIsReportedAndLeavesTheTarget) {
    // In turn: no path, wrong case, nothing after the slash, an empty step in the middle, and a
    // member that the item does not have.
    for (const std::string path : {"", "number", "Number/", "Price//Count", "Price/Weight"}) {
        SCOPED_TRACE(path);
        WeatherModel& model = Show(R"({"type": "BindNumber", "path": ")" + path + "\"}");
        EXPECT_EQ(TakeLog(), "[BindNumber: view] got missing bindings.");
        // The label keeps its text, so a broken path does not blank what the layout shows.
        EXPECT_EQ(Part("view").Text(), "old");
        EXPECT_THAT(BoundView::FindMistakes(model.GetObject(), true), testing::SizeIs(1));
        model.GetObject().DestroyNow();
    }
    // This path does exist, but a number cannot drive an active status by itself, so the mistake
    // found is about the converter.
    const WeatherModel& model = Show(R"({"type": "BindActiveStatus", "path": "Number"})");
    EXPECT_THAT(BoundView::FindMistakes(model.GetObject(), false), ElementsAre(testing::HasSubstr("converter")));
}

TEST_F(Binding, ADisabledViewStopsListeningAndCatchesUp) {
    WeatherModel& model = Show(R"({"type": "BindNumber", "path": "Number"})");
    // The first update stays outside the count below, so only a repeated update has to do without
    // allocations.
    model.number.SetValue(3);
#ifdef TOWN_SANITIZED
    EXPECT_EQ(CountAllocations([&] { model.number.SetValue(4); }), 0);
#endif
    model.GetObject().SetActive(false);
    EXPECT_FALSE(model.number.IsBound());
    // Nobody listens now, so this value is not delivered. The view reads the current value when it
    // is activated, which is why 5 appears without another change.
    model.number.SetValue(5);
    model.GetObject().SetActive(true);
    EXPECT_EQ(Part("view").Text(), "5");
}

TEST_F(Binding, ButtonsModesAndBarsFollowTheModel) {
    // Two binders drive the same ModeSwitcher, one by enum and one by text, and the latest change
    // that names a mode wins.
    WeatherModel& model = Show(R"({"type": "Button"}, {"type": "BindButton", "path": "Click"},
        {"type": "ModeSwitcher", "ModeObjects": [{"ModeName": "dry"}, {"ModeName": "wet"}]},
        {"type": "BindModeSwitcher", "path": "Weather"}, {"type": "BindModeSwitcher", "path": "Text"},
        {"type": "UIValueSlider"}, {"type": "BindSlider", "value": {"path": "Number"}})");
    // Without an action in the model the button cannot be used.
    EXPECT_FALSE(Part<Button>("view").IsUsable());
    model.click.SetValue(Bind<&WeatherModel::Count>(&model));
    // Reports the same action a second time. The click must still count once, so the binder has to
    // replace its earlier action and not add to it.
    model.click.Refresh();
    Part<Button>("view").Click();
    EXPECT_EQ(model.clicks, 1);

    model.weather.SetValue(Weather::Rain);
    // No mode has this name, so the switcher stays at 1, where Rain put it. "dry" then selects 0
    // by name.
    model.text.SetValue("unknown");
    EXPECT_EQ(Part<ModeSwitcher>("view").Mode(), 1);
    model.text.SetValue("dry");
    EXPECT_EQ(Part<ModeSwitcher>("view").Mode(), 0);

    model.number.SetValue(12);
    EXPECT_EQ(Part<UIValueSlider>("view").Value(), 12);
    // An unknown mode name is not worth a message, so the log stays empty.
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(Binding, AppendingToAListTouchesOnlyTheNewItems) {
    WeatherModel& model = ShowDays("DayRow");
    model.days.Replace({1, 2});
    model.days.Add(3);
    // One fill means that adding the third element left the first row alone.
    EXPECT_EQ(Part<GUIList>("view").GetItem<DayRow>(0)->fills, 1);
    // Insert takes an index first, while Remove takes a value: 1, 2, 3 becomes 9, 1, 2, 3 and then
    // 9, 1, 3.
    model.days.Value()->Insert(0, 9);
    model.days.Remove(2);
    EXPECT_THAT(Days(), ElementsAre(9, 1, 3));
}

TEST_F(Binding, AnElementThatReturnsWhileItsItemLeavesGetsANewItem) {
    WeatherModel& model = ShowDays("FadingDayRow");
    model.days.Replace({1, 2, 3});
    model.days.Remove(2);
    model.days.Add(2);
    // The first 2 is the old row, still fading; the element that came back got its own row at the
    // end.
    EXPECT_THAT(Days(), ElementsAre(1, 2, 3, 2));
    // These steps outlast the fade, so the old row is gone. The list is 1, 3, 2, and moving index
    // 2 to the front gives 2, 1, 3.
    Step(40);
    model.days.Value()->Move(2, 0);
    EXPECT_THAT(Days(), ElementsAre(2, 1, 3));
    model.days.Remove(1);
    // The row of element 1 has just begun to fade. Disabling the view removes it at once, with no
    // step in between.
    Part<BindGUIList>("view").SetEnabled(false);
    EXPECT_THAT(Days(), ElementsAre(2, 3));
}

TEST_F(Binding, AnActionWaitsForAllAnimatedItems) {
    WeatherModel& model = ShowDays("DayRow");
    model.days.Replace({1, 2});
    // The component is added without a path, so what it logs is dropped. It is filled while
    // disabled, because enabling is when it binds and looks for the rows' animations.
    auto& waiter = Part("view").GetObject().Add<BindAnimationsComplete>();
    TakeLog();
    waiter.SetEnabled(false);
    TestItems::Fill(waiter, R"({"path": "Click"})");
    waiter.SetEnabled(true);
    model.click.SetValue(Bind<&WeatherModel::Count>(&model));
    for (const Ref<DayRow>& row : screen->FindAllBelow<DayRow>()) {
        // Checked before each row finishes, so neither setting the action nor the end of the first
        // animation may run it; only the second one does.
        EXPECT_EQ(model.clicks, 0);
        row->finished.SetValue(true);
        Step(2);
    }
    EXPECT_EQ(model.clicks, 1);
}

TEST_F(Binding, TypingCountsCharactersAndBalancesTags) {
    WeatherModel& model = Show(R"({"type": "BindTextAnimated", "path": "Text", "tickDelay": 1})");
    auto& typing = Part<BindTextAnimated>("view");
    // Three characters are typed here. Tags take no typing time, and each Cyrillic letter counts
    // once although it has two bytes in UTF-8.
    model.text.SetValue("<b>Да</b>!");
    Step(1, 0.5);
    Step(1, 1.25);
    // Alpha 80 is a letter about half faded in. Alpha 00 keeps letters to come in the text, so the
    // layout does not shift while typing. The bold tag is closed and reopened around the colour,
    // so that tags nest correctly.
    EXPECT_EQ(Part("view").Text(), "<b>Д</b><b><color=#FFFFFF80>а</color></b><color=#FFFFFF00>!</color>");
    EXPECT_FALSE(typing.AnimationFinished.Value());
    typing.Skip();
    Step(1, 1);
    // Once typing ends, the helper tags are gone and the label holds exactly the bound text.
    EXPECT_EQ(Part("view").Text(), "<b>Да</b>!");
    EXPECT_TRUE(typing.AnimationFinished.Value());
}

TEST_F(Binding, ADefaultSpriteStandsInWhileTheBoundOneIsMissing) {
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(2, 2));
    const Owned<Sprite> sun = Sprite::Make(*texture);
    Assets::Add("blank", Sprite::Make(*texture));
    const Ref<Sprite> blank = Assets::Get<Sprite>("blank");
    // The sprite converter and the general default with an object store must behave alike.
    for (const std::string converter :
         {R"("BindingDefaultSprite", "sprite": "blank")",
          R"("BindingDefaultValue", "store": {"type": "ObjectStore", "value": "blank"})"}) {
        SCOPED_TRACE(converter);
        auto& model = Build<WeatherModel>(R"({"components": [{"type": "WeatherModel"}], "children": [{"components": [
            {"type": "Rect"}, {"type": "Image"}, {"type": "BindImage", "path": "Icon", "converter": {"type": )" +
                                          converter + "}}]}]}");
        // Searched below this model and not by name on the screen, since the model of the first
        // round still exists.
        const Image& image = *model.GetObject().FindBelow<Image>();
        EXPECT_EQ(image.GetSprite(), blank);
        model.icon.SetValue(sun.Get());
        EXPECT_EQ(image.GetSprite(), sun.Get());
        // A missing sprite brings the default back, also after a real one was shown.
        model.icon.SetValue(nullptr);
        EXPECT_EQ(image.GetSprite(), blank);
    }
}

TEST_F(Binding, ATextureImageIsHiddenWhileItHasNoTexture) {
    auto& model = Build<WeatherModel>(R"({"components": [{"type": "WeatherModel"}], "children": [{"name": "photo",
        "components": [{"type": "Rect"}, {"type": "TextureImage"}, {"type": "BindRawImage", "path": "Photo"}]}]})");
    const auto& image = Part<TextureImage>("photo");
    // The photo starts as null, so the view has already disabled the image. Only the component is
    // switched off, not its object.
    EXPECT_FALSE(image.IsEnabled());
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(2, 2));
    model.photo.SetValue(texture.Get());
    EXPECT_TRUE(image.IsEnabled());
    EXPECT_EQ(image.GetTexture(), texture.Get());
    model.photo.SetValue(nullptr);
    EXPECT_FALSE(image.IsEnabled());
}

TEST_F(Binding, ANestedViewModelFollowsTheBoundValue) {
    WeatherModel& model = Show(R"({"type": "DayRow"}, {"type": "BindViewModel", "path": "Today"})");
    model.today.SetValue(3);
    EXPECT_THAT(Days(), ElementsAre(3));
    model.today.SetValue(4);
    // A single row with the new value: the second change refills the row and adds none.
    EXPECT_THAT(Days(), ElementsAre(4));
}

}  // namespace
}  // namespace Tolvar::SDK
