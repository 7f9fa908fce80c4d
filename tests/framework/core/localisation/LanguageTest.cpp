/*
 * Runs the language system on small JSON tables written to a temporary folder. A test first adds
 * its tables and settings and then calls Language::Init, which reads them and picks a language
 * from the stored choice, the device and the settings. From there the tests look up texts
 * directly, or switch the language and watch labels follow through their locale components.
 * Durations, hours and language codes are checked too, and finally a drawer that shows the time
 * left on a trigger.
 */
#include "core/localisation/Language.h"

#include "core/data/PlayerPrefs.h"
#include "core/localisation/LocalizationSettings.h"
#include "core/localisation/LocalizationTable.h"
#include "core/localisation/StringLocale.h"
#include "core/localisation/TextMeshLocale.h"
#include "core/localisation/UILocale.h"
#include "core/runtime/UiActionTriggerDrawer.h"
#include "core/TestCore.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/PreferenceStore.h"
#include "engine/types/Fields.h"

namespace Tolvar::SDK {
namespace {

/// A game with tables of its own, a store, and a device of some language.
class TestLanguages {
public:
    // Only the surroundings are set up here. Tables can be added afterwards, as long as that
    // happens before Language::Init or LoadAvailableLanguages reads them.
    explicit TestLanguages(const std::string& deviceLanguage = "en") {
        device.language = deviceLanguage;
        Files::MakeFolder(folder / "Languages");
        PlayerPrefs::Use(&store);
        Assets::SetFolders(folder.path);
    }
    TestLanguages(const TestLanguages&) = delete;
    TestLanguages& operator=(const TestLanguages&) = delete;
    // This body runs before the members are destroyed, so PlayerPrefs lets go of the store while
    // it still exists.
    ~TestLanguages() { PlayerPrefs::Use(nullptr); }

    // The texts are the inside of a JSON object, without its braces, and may be empty.
    void AddTable(const std::string& code, const std::string& texts) {
        Files::Write(folder / "Languages/" + code + ".json",
                     R"({"type": "Tolvar.SDK.LocalizationTable", "languageCode": ")" + code + R"(", "tableList": {)" +
                         texts + "}}");
    }

    void AddSettings(const std::string& fields) {
        Files::Write(folder / "Languages/_LocalizationSettings.json",
                     R"({"type": "LocalizationSettings", )" + fields + "}");
    }

    TestCore core;

private:
    TemporaryFolder folder;
    DeviceStandIn device;
    // Declared after the folder because its path is built from it; members are initialised in the
    // order of their declaration.
    PreferenceStore store{folder / "store"};
};

TEST(Language, StartsInTheOneThatSuitsBest) {
    struct Case {
        const char* name;
        std::vector<std::string> tables;
        const char* stored;
        const char* device;
        LanguageCode chosen;
        const char* log = "";
    };
    // A stored choice wins if it has a table, in either case of letters. Next comes the language
    // of the device, where "pt" may be met by PT_BR but "fr" is not by FR_BE, and then English,
    // British before the other regions. A stored code that cannot be read leads to English even
    // though the device's Russian has a table. Without any English, FR is taken and the log says
    // so.
    for (const Case& c : {
             Case{"last choice", {"EN", "FR", "RU"}, "fr", "ru", LanguageCode::FR},
             Case{"last choice without a table", {"EN", "RU"}, "FR", "ru", LanguageCode::RU},
             Case{"language of the device", {"EN", "RU"}, "", "ru", LanguageCode::RU},
             Case{"that of a region", {"EN", "PT_BR"}, "", "pt", LanguageCode::PT_BR},
             Case{"unknown on the device", {"DE", "EN"}, "", "ja", LanguageCode::EN},
             Case{"none on the device", {"DE", "EN_GB", "EN"}, "", "", LanguageCode::EN},
             Case{"British first", {"EN_US", "EN_AU", "EN_GB"}, "", "en", LanguageCode::EN_GB},
             Case{"no other regions", {"EN", "FR_BE"}, "", "fr", LanguageCode::EN},
             Case{"damaged choice", {"EN", "RU"}, "xx", "ru", LanguageCode::EN, "ERORR: There is no language: [XX]"},
             Case{"no English either",
                  {"RU", "FR"},
                  "",
                  "ja",
                  LanguageCode::FR,
                  "Could not switch from language N to EN\nSwitched to FR instead"},
         }) {
        SCOPED_TRACE(c.name);
        TestLanguages languages(c.device);
        for (const std::string& code : c.tables) languages.AddTable(code, R"("lang": "x")");
        // A table without texts is not offered: it is missing from the count below, and a device
        // set to "ja" does not get it.
        languages.AddTable("JA", "");  // not translated yet
        PlayerPrefs::SetString("Language", c.stored);
        Language::Init();
        EXPECT_EQ(NameOf(Language::CurrentLanguage()), NameOf(c.chosen));
        // Init stores what it chose under the full upper-case name, so "fr" becomes "FR" and an
        // unusable choice is replaced.
        EXPECT_EQ(PlayerPrefs::GetString("Language"), NameOf(c.chosen));
        EXPECT_EQ(Language::AvailableLanguages().size(), c.tables.size());
        EXPECT_EQ(languages.core.TakeLog(), c.log);
    }
}

TEST(Language, FollowsItsSettings) {
    TestLanguages languages("en");
    languages.AddTable("EN", R"("lang": "English")");
    languages.AddTable("ru", R"("lang": "Русский")");
    // With the system language turned off, the default RU wins over the device's "en". SheetName
    // is the pattern for table names, with {0} standing for the language code.
    languages.AddSettings(R"("UseSystemLanguageByDefault": false, "DefaultLanguage": "RU", "SheetName": "{0}")");
    Language::Init();
    EXPECT_THAT(Language::CurrentEntries(), testing::ElementsAre(testing::Pair("lang", "Русский")));
    EXPECT_THAT(Language::AvailableLanguageCodes(), testing::ElementsAre(LanguageCode::EN, LanguageCode::RU));
    // The new pattern asks for names such as lang_EN, which no table has, so loading again finds
    // no English.
    Language::Settings()->SheetName = "lang_{0}";
    Language::LoadAvailableLanguages();
    EXPECT_FALSE(Language::HasLanguage(LanguageCode::EN));
}

TEST(Language, FillsItsTexts) {
    TestLanguages languages;
    languages.AddTable("EN", R"("shop_title": "Shop", "of": "{0} of {1}", "pair": "{0}-{1}{0}")");
    Language::Init();
    struct Case {
        const char* key;
        std::vector<std::string> values;
        const char* text;
    };
    // Keys ignore case. Placeholders without a value stay as they are and surplus values are
    // dropped. Inserted text is not searched again: "{0}-{1}{0}" with "{1}" and "x" gives
    // "{1}-x{1}", not "x-xx". An unknown key comes back in lower case between marks, followed by
    // its values, so that the gap shows on screen.
    for (const Case& c : {
             Case{"", {}, ""},
             Case{"Shop_TITLE", {}, "Shop"},
             Case{"of", {}, "{0} of {1}"},
             Case{"of", {"5"}, "5 of {1}"},
             Case{"of", {"5", "7", "9"}, "5 of 7"},
             Case{"pair", {"{1}", "x"}, "{1}-x{1}"},
             Case{"pair", {"{0}", ""}, "{0}-{0}"},
             Case{"Foo", {}, "#!#foo#!#"},
             Case{"Foo", {"1", "2"}, "#!#foo#!#, 1, 2"},
         }) {
        SCOPED_TRACE(c.key);
        EXPECT_EQ(Language::Get(c.key, c.values), c.text);
        // The overload without values has to agree with an empty list of them.
        if (c.values.empty()) EXPECT_EQ(Language::Get(c.key), c.text);
    }
    EXPECT_TRUE(Language::Has("OF"));
    EXPECT_FALSE(Language::Has("foo"));
}

TEST(Language, SwitchesWhileTheGameRuns) {
    TestLanguages languages;
    languages.AddTable("EN", R"("name": "meadow", "rain": "rain for {0}")");
    languages.AddTable("RU", R"("name": "луг", "rain": "дождь {0}")");
    Language::Init();

    SceneObject& sign = SceneObject::Create("sign");
    // The label sits on a child, while the locale is added to the parent and finds it there.
    auto& label = SceneObject::Create("label", &sign).Add<Label>();
    auto& locale = sign.Add<UILocale>();
    locale.SetLocaleTag("name");
    EXPECT_EQ(label.Text(), "meadow");
    EXPECT_TRUE(Language::SwitchLanguage(LanguageCode::RU));
    EXPECT_EQ(label.Text(), "луг");
    FieldContext context;
    // Reading the field alone is not relied on to redraw the label; setting the tag again applies
    // it. The capital letter has to work for Cyrillic as well.
    ReadFields(locale, {{"capital", true}}, context);
    locale.SetLocaleTag("name");
    EXPECT_EQ(label.Text(), "Луг");
    // Localize replaces the tag and remembers its values. Its text keeps the small first letter
    // although capital is set.
    locale.Localize("rain", {"2"});
    EXPECT_EQ(label.Text(), "дождь 2");

    // A disabled locale misses the switch and keeps its old text. Enabling it catches up, using
    // the remembered key and the value "2".
    locale.SetEnabled(false);
    Language::SwitchLanguage(LanguageCode::EN);
    EXPECT_EQ(label.Text(), "дождь 2");
    locale.SetEnabled(true);
    EXPECT_EQ(label.Text(), "rain for 2");

    // A failed switch changes nothing: English stays current, as the last lookup shows.
    EXPECT_FALSE(Language::SwitchLanguage(LanguageCode::FR));
    EXPECT_EQ(languages.core.TakeLog(), "Could not switch from language EN to FR");
    EXPECT_EQ(StringLocale("name").Text(), "meadow");
}

TEST(TextMeshLocale, FormatsItsArguments) {
    TestLanguages languages;
    // N0 writes the number with separated thousands, so 12000 has to reach the formatter as a
    // number and not as text.
    languages.AddTable("EN", R"("sign": "{0}: {1:N0}")");
    // Doubled braces stand for literal ones, so {{{1}}} is a brace, the second argument and a
    // brace.
    languages.AddTable("RU", R"("sign": "{{{1}}}")");
    Language::Init();
    auto& label = SceneObject::Create("sign").Add<WorldLabel>();
    label.GetObject().Add<TextMeshLocale>().Localize("sign", {"Oakham", 12000});
    EXPECT_EQ(label.Text(), "Oakham: 12,000");
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(label.Text(), "{12000}");
}

// One receiver throws during the switch. The exception must end in the log and not in the caller,
// and the label on the same object must still get its new text.
TEST(Language, TellsTheOthersWhenAReceiverFails) {
    struct Broken : LanguageReciever {
        void ChangedLanguage(LanguageCode) override { throw std::runtime_error("broken"); }
    };
    TestLanguages languages;
    languages.AddTable("EN", R"("name": "meadow")");
    languages.AddTable("RU", R"("name": "луг")");
    Language::Init();
    SceneObject& sign = SceneObject::Create("sign");
    sign.Add<Broken>();
    auto& label = sign.Add<Label>();
    sign.Add<UILocale>().SetLocaleTag("name");
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(label.Text(), "луг");
    EXPECT_THAT(languages.core.TakeLog(), testing::HasSubstr("broken"));
}

TEST(Language, TellsDurations) {
    TestLanguages languages;
    languages.AddTable("EN", R"("time_d1": "{0}d1", "time_d2": "{0}d2", "time_d5": "{0}d5", "time_h1": "{0}h1",
        "time_h2": "{0}h2", "time_h5": "{0}h5", "time_hm": "{0}h{1}m", "time_ms": "{0}m{1}s", "time_m": "{0}m",
        "time_s": "{0}s")");
    Language::Init();
    constexpr double Hour = 3600, Day = 24 * Hour;
    // The endings 1, 2 and 5 are plural forms picked by the last digits: 21 and 121 take the
    // first, 22 the second, while 11, 12 and 111 take the third. Seconds are rounded before they
    // are split, so 59.9996 becomes "1m". A negative time carries its sign in each part. Parts
    // that are zero are left out, and from an hour upwards the seconds are too: 5 hours and 59
    // seconds are "5h5".
    const std::pair<double, const char*> cases[] = {
        {0, "0s"},
        {59.4, "59s"},
        {59.9996, "1m"},
        {-65, "-1m-5s"},
        {Hour, "1h1"},
        {Hour + 60, "1h1m"},
        {2 * Hour, "2h2"},
        {5 * Hour + 59, "5h5"},
        {11 * Hour, "11h5"},
        {21 * Hour, "21h1"},
        {Day, "1d1"},
        {Day + Hour, "1d1 1h1"},
        {12.5 * Day, "12d5 12h5"},
        {22 * Day, "22d2"},
        {111 * Day, "111d5"},
        {121 * Day, "121d1"},
    };
    for (const auto& [seconds, text] : cases) EXPECT_EQ(Language::SecToTime(seconds), text);
}

TEST(Language, TellsHours) {
    TestLanguages languages;
    languages.AddTable("EN", R"("lang": "English")");
    languages.AddTable("RU", R"("lang": "Русский")");
    Language::Init();
    // Hours outside the day are moved to its nearest end: -3 counts as 0 and 30 as 23.
    const std::pair<int, const char*> cases[] = {{-3, "12 am"}, {0, "12 am"}, {11, "11 am"},
                                                 {12, "12 pm"}, {13, "1 pm"}, {30, "11 pm"}};
    for (const auto& [hour, text] : cases) EXPECT_EQ(Language::HourToString(hour), text);
    Language::SwitchLanguage(LanguageCode::RU);
    // Russian uses the 24-hour form. Neither table has a text for hours, so the form depends on
    // the language itself.
    EXPECT_EQ(Language::HourToString(0), "0:00");
    EXPECT_EQ(Language::HourToString(30), "23:00");
}

TEST(LanguageCode, KeepsItsNumbersAndNames) {
    // The numbers must stay the same whatever is added to the enum. Names are read in either case,
    // and value() throws if one is not known.
    for (const auto& [name, number] :
         {std::pair("N", 0), {"EN", 44}, {"EN_GB", 51}, {"pt_br", 148}, {"ru", 154}, {"TW", 187}, {"ZU", 204}}) {
        SCOPED_TRACE(name);
        EXPECT_EQ(static_cast<int>(ParseLanguageCode(name).value()), number);
    }
    EXPECT_EQ(NameOf(LanguageCode::PT_BR), "PT_BR");
    // Regions are joined by an underscore; a hyphen is not accepted.
    EXPECT_EQ(ParseLanguageCode("pt-BR"), std::nullopt);
    EXPECT_EQ(ParseLanguageCode(""), std::nullopt);
}

TEST(UiTimePeriodActionTriggerDrawer, ShowsTheTimeLeft) {
    TestLanguages languages;
    languages.AddTable("EN", R"("time_s": "{0}s", "time_m": "{0}m")");
    Language::Init();
    SceneObject& object = SceneObject::Create("timer");
    auto& label = object.Add<Label>();
    auto& drawer = object.Add<UiTimePeriodActionTriggerDrawer>();
    // Answers any reference found while reading fields with the one label, so "#label" needs no
    // lookup by name.
    struct : FieldContext {
        Object* Find(std::string_view, const Type&) override { return label; }
        Object* label = nullptr;
    } context;
    context.label = &label;
    ReadFields(drawer, {{"timerText", "#label"}}, context);
    const auto trigger = MakeShared<ActionTriggerTimePeriod>();
    ReadFields(*trigger, {{"triggerEverySeconds", 60}}, context);
    // The trigger is started before the drawer gets it, so its period is already running and the
    // label can show the full minute without a step.
    trigger->Init();

    drawer.Init(trigger);
    EXPECT_EQ(label.Text(), "1m");
    languages.core.PassTime(20);
    languages.core.Step();
    EXPECT_EQ(label.Text(), "40s");
    // After DeInit the drawer no longer writes to the label, so the text stays at 40 seconds.
    drawer.DeInit();
    languages.core.PassTime(20);
    languages.core.Step();
    EXPECT_EQ(label.Text(), "40s");
    // A plain ActionTrigger has no period to count down, so it is refused.
    EXPECT_THROW(drawer.Init(MakeShared<ActionTrigger>()), std::invalid_argument);
}

}  // namespace
}  // namespace Tolvar::SDK
