/*
 * Checks the life of a player's profile: loading, saving, the change of days, scenes, visits,
 * clocks and failures. Small components stand for the parts of a real player and note their
 * activation in a journal, while a store in memory shows exactly what was written and supplies
 * backups. The usual path is to change a component, save, perhaps move the clock, load again and
 * compare the components or the stored sections. Loads are routines, so a test has to step the
 * player until they end. The journal and the store in memory are static, so tests empty them
 * before they compare.
 */
#include "player/profile/Player.h"

#include <memory>

#include "core/config/SceneData.h"
#include "core/runtime/Deadline.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

using testing::HasSubstr;

/// Records the calls to the test's profile components, in order.
std::string& Journal() {
    // Never destroyed, so components that are deactivated while the program exits can still write
    // to it.
    static auto* journal = new std::string;
    return *journal;
}
// Also empties the journal, so the next comparison begins with nothing.
std::string TakeJournal() { return std::exchange(Journal(), {}); }

/// A component with one string. It throws when that is "torn" or "unreadable".
class Diary final : public PlayerStored<Diary> {
public:
    // The short name is the key of the section in the profile; the full name appears in messages
    // about failures.
    static constexpr const char* NameShort = "di";
    static constexpr const char* NameFull = "Diary";
    static void Describe(TypeBuilder<Diary>& type) { type.Name("Diary").Base<PlayerStored<Diary>>(); }

    std::string text;

    void OnActivated() override { Journal() += "diary on, "; }
    void OnDeactivated() override { Journal() += "diary off, "; }
    void Unload() override { text.clear(); }
    // Returning null for an empty text is a valid answer and leaves an empty section. Throwing is
    // a failure, after which the last saved section is kept.
    Shared<JsonObject> Serialize() const override {
        if (text == "torn") throw std::runtime_error("torn");
        return text.empty() ? nullptr : MakeShared<JsonObject>(JsonObject{{"t", text}});
    }
    void Deserialize(const Shared<JsonObject>& saved) override {
        // The text is set before the check, so a failed read leaves something behind that has to
        // be cleared afterwards.
        text = JSONHelper::Get<std::string>(saved, "t");
        if (text == "unreadable") throw std::runtime_error("unreadable");
    }
};

/// A component with one string per scene and one for all scenes. It stays active during a visit.
class Chest final : public PlayerStored<Chest> {
public:
    static constexpr const char* NameShort = "ch";
    static constexpr const char* NameFull = "Chest";
    static void Describe(TypeBuilder<Chest>& type) { type.Name("Chest").Base<PlayerStored<Chest>>(); }

    std::string common, here;
    bool isNewDay = false, isNewDayHere = false;  // as the sections were read

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    bool IsMultiplayer() const override { return true; }
    void OnActivated() override { Journal() += "chest on, "; }
    void OnDeactivated() override { Journal() += "chest off, "; }
    Shared<JsonObject> Serialize() const override { return MakeShared<JsonObject>(JsonObject{{"t", common}}); }
    // Goes into a section of its own, whose key is the short name with the scene's key, such as
    // "ch_town".
    Shared<JsonObject> SerializeScene() override { return MakeShared<JsonObject>(JsonObject{{"t", here}}); }
    void Deserialize(const Shared<JsonObject>& saved) override {
        common = JSONHelper::Get<std::string>(saved, "t");
        isNewDay = GetPlayer()->IsDateChanged();
    }
    void DeserializeScene(const Shared<JsonObject>& saved) override {
        // The word "empty" shows that the scene had no section, unlike one that was saved with an
        // empty text.
        here = JSONHelper::Get<std::string>(saved, "t", "empty");
        // While the section of a scene is read, the player answers for that section, so this can
        // differ from the flag of the common one.
        isNewDayHere = GetPlayer()->IsDateChanged();
    }
    // Takes the place of the two reads above for profiles with a single section. The main scene
    // inherits what that contains, and another scene gets null and so begins as "empty".
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override {
        EXPECT_EQ(previous, SerializationSystem::LegacySingleScene);
        EXPECT_FALSE(sceneData);
        DeserializeScene(isMainScene ? data : nullptr);
    }
};

/// Exists only in templates that have its folder.
class Rarity final : public PlayerStored<Rarity> {
public:
    static constexpr const char* NameShort = "ra";
    static constexpr const char* NameFull = "Rarity";
    static void Describe(TypeBuilder<Rarity>& type) {
        type.Name("Rarity").Base<PlayerStored<Rarity>>().Constant(Optional, true);
    }
};

/// A store that answers after a frame, as a server would.
class SlowStore final : public PlayerProfile {
public:
    static void Describe(TypeBuilder<SlowStore>& type) { type.Name("SlowStore").Base<PlayerProfile>(); }

    Routine<ProfileDictionary> Load() override {
        // Leaves a frame in which a second load can be requested while the first is still being
        // read.
        co_await Frame();
        co_return ProfileDictionary{{"ver", "1.5"}};
    }
    std::shared_future<bool> Save(const ProfileDictionary&) override { return ReadyFuture(true); }
    void Delete() override {}
};

class PlayerTest : public testing::Test {
protected:
    // The member "test" is built before this and has already activated the components, which they
    // noted.
    PlayerTest() { TakeJournal(); }

    SceneObject& ShowScene(const std::string& key) {
        SceneObject& scene = SceneObject::Create(key);
        // The scene stays inactive until its key is read, so nothing that happens on activation
        // can see a scene without a key.
        scene.SetActive(false);
        FieldContext context;
        ReadFields(scene.Add<SceneData>(), {{"key", key}}, context);
        scene.SetActive(true);
        return scene;
    }

    // The types have to be registered before the player is built, because that is when it gets its
    // components.
    TestPlayer test{{}, [] {
                        Type::Register<Rarity>();
                        Type::Register<Diary>();
                        Type::Register<Chest>();
                        Type::Register<SlowStore>();
                    }};
    Player& player = test.Get();
};

TEST_F(PlayerTest, ANewProfileHasItsDefaults) {
    EXPECT_TRUE(player.Loaded());
    EXPECT_TRUE(player.IsNewProfile());
    EXPECT_TRUE(player.IsDateChanged());
    EXPECT_EQ(player.Level(), 1);
    EXPECT_EQ(player.Nickname(), "Player ");
    EXPECT_EQ(player.Avatar(), "default");
    EXPECT_EQ(player.DaysPlayed(), 0);
    EXPECT_EQ(player.SessionNumber(), 1);
}

TEST_F(PlayerTest, HasAPartOfEachKindTheDesignersFirst) {
    std::vector<std::string> names;
    for (const auto& part : player.Components()) names.emplace_back(part->GetType().ShortName());
    // Gives the number of names for one that isn't there. The last comparison below proves that
    // Diary exists, and the chain of smaller places then proves it for the others.
    const auto placeOf = [&](const char* name) { return std::ranges::find(names, name) - names.begin(); };
    EXPECT_LT(placeOf("PlayerData"), placeOf("Chest"));
    EXPECT_LT(placeOf("Chest"), placeOf("Diary"));
    EXPECT_LT(placeOf("Diary"), std::ssize(names));
    EXPECT_EQ(Diary::Current()->GetPlayer(), &player);
    // Registered like the others, but optional, and these assets have no folder for it.
    EXPECT_FALSE(Rarity::Current());
}

TEST_F(PlayerTest, ReadsWhatItHasSaved) {
    player.SetLevel(5);
    player.SetNickname("Ann");
    Diary::Current()->text = "sunny";
    const ProfileDictionary saved = test.Save();
    EXPECT_EQ(saved.at("lvl"), "5");
    EXPECT_EQ(saved.at("ver"), "1.5");
    EXPECT_EQ(saved.at("di"), R"({"t":"sunny"})");

    // Empties the player first, so the values compared below must come from the profile and can't
    // be leftovers.
    test.Load({});
    EXPECT_EQ(player.Level(), 1);
    EXPECT_EQ(Diary::Current()->text, "");
    test.Load(saved);
    EXPECT_EQ(player.Level(), 5);
    EXPECT_EQ(player.Nickname(), "Ann");
    EXPECT_EQ(Diary::Current()->text, "sunny");
    EXPECT_FALSE(player.IsNewProfile());
}

TEST_F(PlayerTest, ALoadKeepsWhatWasEarnedSinceTheLastSave) {
    Diary::Current()->text = "unsaved";
    // A reload reads from the store, so the text can only survive if it is saved on the way.
    test.Reload();
    EXPECT_EQ(Diary::Current()->text, "unsaved");
}

TEST_F(PlayerTest, EachSceneHasItsOwnSection) {
    SceneObject& town = ShowScene("town");
    Chest::Current()->common = "gold";
    Chest::Current()->here = "hammer";
    test.Save();
    // Without this the town would still be there when the island is shown.
    town.DestroyNow();

    ShowScene("island");
    // Passes a copy, so a save during the load can't change the profile that is being read.
    test.Load(ProfileDictionary(StoreInMemory::stored));
    EXPECT_EQ(Chest::Current()->common, "gold");
    EXPECT_EQ(Chest::Current()->here, "empty");
    Chest::Current()->here = "shell";
    const ProfileDictionary& saved = test.Save();
    // The town isn't shown in this save, so its section has to be carried over untouched.
    EXPECT_EQ(saved.at("ch_town"), R"({"t":"hammer"})");
    EXPECT_EQ(saved.at("ch_island"), R"({"t":"shell"})");

    // The common section comes first, with an empty scene key.
    const auto sections = Player::GetComponentData(*Chest::Current(), saved, true, true);
    ASSERT_EQ(sections.size(), 3u);
    EXPECT_EQ(sections[0].sceneKey, "");
    EXPECT_EQ(sections[1].sceneKey, "island");
    EXPECT_EQ(sections[2].sceneKey, "town");
}

TEST(PlayerHeader, HugeNumbersOfAnEditedProfileAreClamped) {
    const std::string most = "2147483647";
    // Each of these is the largest of its type, so counting one more session, day or second would
    // overflow to a negative number.
    TestPlayer edited({{"ver", "1.5"}, {"lvl", most}, {"sno", most}, {"days", most}, {"time", "9223372036854775807"}});
    EXPECT_EQ(edited.Get().Level(), 10'000);
    EXPECT_GT(edited.Get().SessionNumber(), 0);
    EXPECT_GT(edited.Get().DaysPlayed(), 0);
    edited.PassTime(5);
    edited.Step();
    EXPECT_GT(std::stoll(edited.Save().at("time")), 0);
}

TEST_F(PlayerTest, ProfilesOfOlderVersions) {
    test.AllowErrors(R"("x" is no version)");
    struct Case {
        const char* name;
        ProfileDictionary profile;
        int level;
        bool isNew;
        const char* chestHere;
    };
    const std::string chest = R"({"t":"old"})";
    // The version and the level decide together. Version 1.4 and a missing one begin anew at level
    // 3, but at level 4 the profile stays, and its single section goes to the scene. A version
    // that can't be read is reported, and the profile is treated like a current one.
    for (const Case& c : {
             Case{"young ones begin anew", {{"lvl", "3"}, {"ver", "1.4"}}, 1, true, "empty"},
             Case{"one without a version is very old", {{"lvl", "3"}}, 1, true, "empty"},
             Case{"of this version", {{"lvl", "3"}, {"ver", "1.5"}}, 3, false, "empty"},
             Case{"from level 4 on they stay, with one section", {{"lvl", "4"}, {"ch", chest}}, 4, false, "old"},
             Case{"a garbled version", {{"lvl", "3"}, {"ver", "x"}}, 3, false, "empty"},
         }) {
        SCOPED_TRACE(c.name);
        test.Load(c.profile);
        EXPECT_EQ(player.Level(), c.level);
        EXPECT_EQ(player.IsNewProfile(), c.isNew);
        EXPECT_EQ(Chest::Current()->here, c.chestHere);
    }
}

TEST_F(PlayerTest, TheResetOfYoungProfilesCanBeSwitchedOff) {
    FieldContext context;
    for (const int level : {1, 2}) {
        // With 1 even a profile of level 0 and version 1.4 is kept; with 2 it begins anew.
        ReadFields(player, {{"ProfiledResetLevel", level}}, context);
        test.Load({{"lvl", "0"}, {"ver", "1.4"}});
        EXPECT_EQ(player.IsNewProfile(), level == 2);
    }
}

TEST_F(PlayerTest, DaysChangeAtFive) {
    constexpr int64_t Day = 86'400, Midnight = 1'000 * Day;
    // Hours from 24 on belong to the next day: 28:59 is 4:59 in the morning, and 29:00 is five
    // o'clock.
    constexpr auto At = [](int64_t hour, int64_t minute) { return Midnight + hour * 3600 + minute * 60; };
    struct Case {
        const char* name;
        int64_t saved, loaded;
        bool isChanged;
    };
    // From 4:30 to 5:00 is a change after half an hour, while almost 24 hours from 5:00 on are
    // none. Going back from 12:00 to 3:00 crosses five in the wrong direction and doesn't count.
    for (const Case& c :
         {Case{"past five", At(4, 30), At(5, 0), true}, Case{"the whole day", At(5, 0), At(28, 59), false},
          Case{"next morning", At(23, 0), At(29, 0), true},
          Case{"the clock was set back", At(12, 0), At(3, 0), false}}) {
        SCOPED_TRACE(c.name);
        test.SetTime(c.saved);
        test.Load({});
        const ProfileDictionary saved = test.Save();
        // The new profile began with a changed date; the save completes that day, so the cases
        // start from the same state.
        EXPECT_FALSE(player.IsDateChanged());
        const int days = player.DaysPlayed();

        test.SetTime(c.loaded);
        // This asks the clock, whereas IsDateChanged keeps the answer of the last load until a
        // save.
        EXPECT_EQ(player.IsDateChangedNow(), c.isChanged);
        player.Unload();
        test.Load(saved);
        EXPECT_EQ(player.IsDateChanged(), c.isChanged);
        EXPECT_EQ(player.DaysPlayed(), days + (c.isChanged ? 1 : 0));
        // The load has begun the new day, so there is no further change to come.
        EXPECT_FALSE(player.IsDateChangedNow());
    }
    test.SetTime(At(3, 0));
    // From 3:00 to 5:00 are two hours of 3600 seconds.
    EXPECT_EQ(Player::TimeTillDateChange(), 7200);
}

TEST_F(PlayerTest, ADayThatBeganInOneSceneIsNewInTheOthersToo) {
    constexpr int64_t Day = 86'400;
    // Gives both scenes a section that was saved on the first day.
    for (const char* key : {"town", "island"}) {
        SceneObject& scene = ShowScene(key);
        player.Save();
        scene.DestroyNow();
    }
    struct Visit {
        const char* scene;
        int64_t after;
        bool isNewDay, isNewDayHere;
    };
    const int days = player.DaysPlayed();
    // The island is visited on the next day, so both of its sections are new. A minute later
    // neither is. The town comes after that: the common section has already been saved today, but
    // the town's is still from yesterday. Its second visit finds nothing new.
    for (const Visit& c : {Visit{"island", Day, true, true}, Visit{"island", 60, false, false},
                           Visit{"town", 60, false, true}, Visit{"town", 60, false, false}}) {
        SCOPED_TRACE(c.scene);
        SceneObject& scene = ShowScene(c.scene);
        player.Unload();
        test.PassTime(c.after);
        test.Load(ProfileDictionary(StoreInMemory::stored));
        EXPECT_EQ(Chest::Current()->isNewDay, c.isNewDay);
        EXPECT_EQ(Chest::Current()->isNewDayHere, c.isNewDayHere);
        EXPECT_EQ(player.IsDateChanged(), c.isNewDay);
        player.Save();
        scene.DestroyNow();
    }
    // Two scenes have seen the new day, but it counts once.
    EXPECT_EQ(player.DaysPlayed(), days + 1);
}

TEST_F(PlayerTest, ANewDayBeginsBeforeAnythingOfItIsSaved) {
    Diary::Current()->text = "yesterday";
    test.Save();
    Player::OnDaysPlayedChanged.Add(&player, [] { Diary::Current()->text = "today"; });
    test.PassTime(86'400);
    player.SaveComponent(*Chest::Current());
    EXPECT_EQ(Diary::Current()->text, "yesterday") << "one component alone can't begin the day";
    // The state that a kill would leave here: the new day is due, and only the Chest has been
    // written since.
    const ProfileDictionary killed = StoreInMemory::stored;
    // The day begins before the components are serialized, so what the listener changes is already
    // part of this save.
    EXPECT_EQ(test.Save().at("di"), R"({"t":"today"})");
    EXPECT_EQ(player.DaysPlayed(), 1);

    player.Unload();
    test.Load(killed);
    EXPECT_TRUE(player.IsDateChanged()) << "the day must begin after a kill, too";
    EXPECT_EQ(player.DaysPlayed(), 1);

    // Writing one section must not mark the day as begun for the whole profile, or the other
    // components would miss it at the next load.
    player.SaveComponent(*Chest::Current());
    player.Unload();
    test.Load(ProfileDictionary(StoreInMemory::stored));
    EXPECT_TRUE(player.IsDateChanged()) << "nothing else of the day has been saved yet";
    EXPECT_EQ(player.DaysPlayed(), 1);
}

TEST_F(PlayerTest, ADayBeginsOnceWhenTheClockIsSetBackOverItsBeginning) {
    // Five o'clock in the morning of some day, so adding or subtracting a minute moves across the
    // change.
    constexpr int64_t Morning = 1'000 * 86'400 + 5 * 3600;
    test.SetTime(Morning - 600);
    test.Save();
    const int days = player.DaysPlayed();
    for (const bool restarts : {false, true}) {
        // The clock goes to 5:01, back to 4:59 and on to 5:02. Five is passed twice, yet the day
        // counts once. The second round does the same with reloads and must not add a day either.
        for (const int64_t time : {Morning + 60, Morning - 60, Morning + 120}) {
            test.SetTime(time);
            if (restarts) test.Reload();
            test.Save();
        }
        EXPECT_EQ(player.DaysPlayed(), days + 1);
    }
    test.SetTime(Morning + 86'400);
    test.Save();
    EXPECT_EQ(player.DaysPlayed(), days + 2);

    // The clock is ahead when the game starts, and is set right before the first save.
    const auto start = [&](int64_t time) {
        test.SetTime(time);
        player.Unload();
        test.Load(ProfileDictionary(StoreInMemory::stored));
    };
    // The third day begins here by the clock that is ahead. The save below happens with an earlier
    // time, but the day must be remembered, or the next start would count it again and give days +
    // 4.
    start(Morning + 2 * 86'400 + 60);
    test.SetTime(Morning + 86'400 + 3600);
    test.Save();
    start(Morning + 2 * 86'400 + 120);
    EXPECT_EQ(player.DaysPlayed(), days + 3);
}

TEST_F(PlayerTest, AnUnreadableSectionCostsOnlyItself) {
    ShowScene("town");
    std::vector<Player::Problem> problems;
    Player::OnProblem.Add(&player, [&](Player::Problem problem) { problems.push_back(problem); });
    // A reader that throws, JSON that ends too early, JSON that isn't an object, and damage in the
    // section of a scene.
    for (const auto& [section, text] :
         {std::pair{"di", R"({"t":"unreadable"})"}, {"di", "{"}, {"di", "7"}, {"ch_town", "{"}}) {
        SCOPED_TRACE(text);
        ProfileDictionary profile{{"ver", "1.5"},
                                  {"sver", "2"},
                                  {"smeta", R"({"di":0,"ch":1})"},
                                  {"di", R"({"t":"sunny"})"},
                                  {"ch", R"({"t":"gold"})"}};
        profile[section] = text;
        test.Load(profile);
        // For the last case the Diary's section is the intact one, so the comparison fails and the
        // Chest is the damaged part.
        const bool isDiary = profile["di"] == text;
        EXPECT_EQ(Diary::Current()->text, isDiary ? "" : "sunny");
        // Damage in the town's section costs the whole Chest, so its common text is empty too,
        // although that section is intact.
        EXPECT_EQ(Chest::Current()->common, isDiary ? "gold" : "");
        EXPECT_THAT(std::exchange(problems, {}), testing::ElementsAre(Player::Problem::Damaged));
        EXPECT_THAT(StoreInMemory::damageKeptAside, HasSubstr(isDiary ? "Diary" : "Chest"));

        // New texts for both, so the save shows which component is allowed to write.
        Diary::Current()->text = "rainy";
        Chest::Current()->common = "silver";
        const ProfileDictionary& saved = test.Save();
        // The damaged text is saved as it was found and not replaced by the new one. The Chest's
        // common section stays as well, because the component didn't load as a whole.
        EXPECT_EQ(saved.at(section), text);
        EXPECT_EQ(saved.at("di"), isDiary ? text : R"({"t":"rainy"})");
        EXPECT_EQ(saved.at("ch"), isDiary ? R"({"t":"silver"})" : R"({"t":"gold"})");
        test.TakeLog();
    }
}

TEST_F(PlayerTest, AFailedLoadIsReportedAndNeverSaved) {
    test.AllowErrors("Can't save");
    Diary::Current()->text = "sunny";
    test.Save();
    StoreInMemory::backups = {{{"ver", "1.5"}, {"di", R"({"t":"older"})"}}};
    std::vector<Player::Problem> problems;
    Player::OnProblem.Add(&player, [&](Player::Problem problem) { problems.push_back(problem); });
    // An exception in this listener makes the load fail, whereas those in OnPreload and OnUnload
    // don't.
    Player::OnAfterLoaded.Add(&player, [](Player&) { throw std::runtime_error("broken listener"); });
    const RoutineRef<> load = player.Load();
    while (load.IsRunning()) test.Step();
    EXPECT_EQ(player.LoadingPhase(), Player::LoadPhase::Failed);
    EXPECT_EQ(Diary::Current()->text, "sunny") << "only the first load of a run goes back to a backup";
    EXPECT_THAT(problems, testing::ElementsAre(Player::Problem::NotLoaded));

    const ProfileDictionary before = StoreInMemory::stored;
    // Not even a forced save, nor one of a single component, may replace the good profile with the
    // state after a failed load.
    player.Save(true);
    player.SaveComponent(*Chest::Current());
    EXPECT_EQ(StoreInMemory::stored, before);
    EXPECT_THAT(test.TakeLog(), HasSubstr("Can't save. There were errors during loading"));
}

TEST(PlayerStart, GoesBackToTheNewestBackupThatLoads) {
    TestPlayer test({{"ver", "1.5"}, {"lvl", "9"}}, [] {
        // The newest backup is the last. The profile with 9 and the backup with 8 fail in the
        // listener, 7 is the first that loads, and 6 isn't needed.
        StoreInMemory::backups = {{{"ver", "1.5"}, {"lvl", "6"}}, {{"ver", "1.5"}, {"lvl", "7"}}, {{"lvl", "8"}}};
        // There is no player yet that could own the listener.
        Player::OnLoaded.Add(nullptr, [](Player& loaded) {
            if (loaded.Level() > 7) throw std::runtime_error("broken listener");
        });
    });
    EXPECT_TRUE(test.Get().Loaded());
    EXPECT_EQ(test.Get().Level(), 7);
    EXPECT_THAT(test.TakeLog(), HasSubstr("broken listener"));
    // The backups are static and would otherwise be offered to the players of later tests.
    StoreInMemory::backups.clear();
}

TEST_F(PlayerTest, ASaveIsReportedOnceItIsWritten) {
    Player::OnSaving.Add(&player, [] { Journal() += "saving "; });
    Player::OnSaved.Add(&player, [] { Journal() += "saved "; });
    Player::OnProblem.Add(&player, [](Player::Problem problem) {
        EXPECT_EQ(problem, Player::Problem::NotWritten);
        Journal() += "failed ";
    });
    TakeJournal();
    for (const bool isWritten : {false, true}) {
        std::promise<bool> result;
        // The store answers with this future, so the test decides when the save is finished and
        // whether it went well.
        StoreInMemory::isWritten = result.get_future().share();
        player.Save();
        // However many frames pass, neither success nor failure may be reported before the store
        // has answered.
        test.Step(3);
        EXPECT_EQ(TakeJournal(), "saving ");
        result.set_value(isWritten);
        test.Step();
        EXPECT_EQ(TakeJournal(), isWritten ? "saved " : "failed ");
    }
}

TEST_F(PlayerTest, APartThatFailsKeepsItsLastSection) {
    Diary::Current()->text = "good";
    test.Save();
    Diary::Current()->text = "torn";
    Chest::Current()->common = "gold";
    EXPECT_EQ(test.Save().at("di"), R"({"t":"good"})");
    // The failing Diary doesn't keep the Chest from being written in the same save.
    EXPECT_EQ(StoreInMemory::stored.at("ch"), R"({"t":"gold"})");
    EXPECT_THAT(test.TakeLog(), HasSubstr("Serialization error in Diary std::runtime_error: torn"));
    // The Diary returns null now. That is an answer and no failure, so the old section is not
    // kept.
    Diary::Current()->text = "";
    EXPECT_EQ(test.Save().at("di"), "");
}

TEST_F(PlayerTest, HandlersThatFailDontKeepItFromBeingSaved) {
    test.AllowErrors("broken veto");
    // A veto that throws doesn't count as a veto.
    Player::CanSave.Add(&player, [](bool&) -> std::string { throw std::runtime_error("broken veto"); });
    Player::OnDaysPlayedChanged.Add(&player, [](Player&) { throw std::runtime_error("broken calendar"); });
    // Two days pass at once, but DaysPlayed counts the days on which the game was played and grows
    // by one. The failing listener must not make the second save begin the day again.
    test.PassTime(2 * 86'400);
    const int days = player.DaysPlayed();
    Diary::Current()->text = "new day";
    EXPECT_EQ(test.Save().at("di"), R"({"t":"new day"})");
    test.Save();
    EXPECT_EQ(player.DaysPlayed(), days + 1);
    EXPECT_THAT(test.TakeLog(), testing::AllOf(HasSubstr("broken veto"), HasSubstr("broken calendar")));
}

TEST_F(PlayerTest, TheTimeOfPlayIsCountedOnce) {
    // Each round adds 100 seconds, and the reload must not add the time of the run to the saved
    // time again, which would give more than 200 in the second.
    for (const char* played : {"100", "200", "300"}) {
        test.PassTime(100);
        test.Step();
        EXPECT_EQ(test.Save().at("time"), played);
        player.Unload();
        test.Reload();
    }
}

TEST_F(PlayerTest, LoadsComeOneAfterTheOther) {
    Player::OnAfterLoaded.Add(&player, [](Player&) { Journal() += "loaded " + Diary::Current()->text + ", "; });
    const RoutineRef<> first = player.LoadProfile({{"ver", "1.5"}, {"di", R"({"t":"first"})"}});
    test.Step();
    const RoutineRef<> second = player.LoadProfile({{"ver", "1.5"}, {"di", R"({"t":"second"})"}});
    // The first load is still under way here, since its note only appears afterwards.
    TakeJournal();
    test.Finish(player.Load());
    // The three loads end in the order of their requests. The last one reads the store and finds
    // "second", because that was saved before it.
    EXPECT_EQ(TakeJournal(), "loaded first, loaded second, loaded second, ");
}

TEST_F(PlayerTest, ALoadAlsoWaitsForOneThatIsStillBeingRead) {
    FieldContext context;
    ReadFields(player, {{"profileLoaderDefault", "SlowStore"}}, context);
    Player::OnBeforeLoad.Add(&player, [](Player&) { Journal() += "begun, "; });
    Player::OnLoadFinished.Add(&player, [](Player&) { Journal() += "finished, "; });
    TakeJournal();
    // The handle isn't kept, and the load goes on without it.
    player.Load();
    test.Finish(player.Load());
    // If the second load didn't wait, "begun" would appear twice in a row.
    EXPECT_EQ(TakeJournal(), "begun, finished, begun, finished, ");
    EXPECT_FALSE(player.IsLoading());
}

TEST_F(PlayerTest, VetoesStopSavesThatAreNotForced) {
    StoreInMemory::stored.clear();
    // Gives a reason but leaves the flag alone, so the second listener is the one that stops the
    // save. The list shows both reasons.
    Player::CanSave.Add(&player, [](bool&) { return std::string("never mind"); });
    Player::CanSave.Add(&player, [](bool& canSave) {
        canSave = false;
        return std::string("the cloud is busy");
    });
    player.Save();
    EXPECT_TRUE(StoreInMemory::stored.empty());
    EXPECT_EQ(Player::GetSaveBlockerList(), "Save Blockers: \nthe cloud is busy\nnever mind");
    player.Save(true);
    EXPECT_FALSE(StoreInMemory::stored.empty());
}

Routine<> Prepare() {
    co_await Seconds(1);
    Journal() += "prepared, ";
}

TEST_F(PlayerTest, ALoadWaitsForPreparationsAndCanBeCancelled) {
    Diary::Current()->text = "mine";
    RoutineRef<> preparation;
    Player::OnPreload.Add(&player,
                          [&](Player&, const ProfileDictionary&) { return preparation = Delay::Coroutine(Prepare()); });
    Player::OnUnload.Add(&player, [](Player&) { Journal() += "unloaded, "; });

    RoutineRef<> load = player.LoadProfile({});
    test.Step(10);
    // Stopping the preparation cancels the load before anything is unloaded, so the player keeps
    // its data and stays loaded.
    preparation.Stop();
    test.Step(10);
    EXPECT_FALSE(load.IsRunning());
    EXPECT_TRUE(player.Loaded());
    EXPECT_EQ(Diary::Current()->text, "mine");
    EXPECT_EQ(TakeJournal(), "");

    test.Load({});
    // The order shows that the old profile isn't given up until the preparation is done.
    EXPECT_EQ(TakeJournal(), "prepared, unloaded, ");
    EXPECT_EQ(Diary::Current()->text, "");
}

TEST_F(PlayerTest, ListenersThatFailDontEndALoad) {
    Player::OnPreload.Add(&player, [](Player&, const ProfileDictionary&) -> RoutineRef<> {
        throw std::runtime_error("broken preparation");
    });
    Player::OnUnload.Add(&player, [](Player&) { throw std::runtime_error("broken farewell"); });
    test.AllowErrors("broken");
    test.Load({{"ver", "1.5"}, {"lvl", "7"}});
    EXPECT_TRUE(player.Loaded());
    EXPECT_EQ(player.Level(), 7);
}

TEST_F(PlayerTest, OthersCanBeVisited) {
    Diary::Current()->text = "at home";
    Chest::Current()->common = "gold";
    Player& other = Player::Create();
    TakeJournal();
    test.Finish(other.LoadProfile({{"ver", "1.5"}, {"di", R"({"t":"a stranger's"})"}}));
    // Active is the player who is shown, Current the one whose game this is. They differ only
    // during a visit.
    EXPECT_EQ(Player::Active(), &other);
    EXPECT_EQ(Player::Current(), &player);
    EXPECT_EQ(Diary::Active()->text, "a stranger's");
    EXPECT_EQ(Diary::Current()->text, "at home");
    EXPECT_FALSE(player.GetObject().IsActive());
    // The Chest is for multiplayer and isn't switched off, or the journal could begin with it.
    EXPECT_THAT(TakeJournal(), testing::StartsWith("diary off, "));

    // What goes on during the visit is kept, the rest stays as it was.
    Chest::Current()->common = "more gold";
    Diary::Current()->text = "nobody writes this";
    // Saving the visited player writes the components of the own one that stay active, here the
    // Chest. The Diary at home is inactive, so its new text is lost.
    other.Save();
    const Ref<Player> visited = &other;
    test.Reload();
    EXPECT_EQ(Player::Active(), &player);
    // The reference becomes empty when the visited player is destroyed, which happens on the way
    // home.
    EXPECT_FALSE(visited);
    EXPECT_EQ(Chest::Current()->common, "more gold");
    EXPECT_EQ(Diary::Active()->text, "at home");
}

// A wait of ten minutes, which begins two days after the time at which each run of the test starts.
TEST(PlayerClock, IsSetBackWithoutChangingAWait) {
    constexpr int64_t Day = 86'400;
    for (const bool isVisiting : {false, true}) {
        SCOPED_TRACE(isVisiting ? "during a visit" : "at home");
        auto test = std::make_unique<TestPlayer>();
        test->PassTime(2 * Day);
        test->Step();
        const Deadline end = Deadline::In(600);
        if (isVisiting) test->Finish(Player::Create().LoadProfile({{"ver", "1.5"}}));
        // The clock first falls back by a day less a minute, which counts as no time at all. Then
        // nothing passes, then a minute, so 600 - 60 = 540 seconds are left.
        for (const int64_t passed : {60 - Day, int64_t{0}, int64_t{60}}) {
            test->PassTime(passed);
            test->Step();
        }
        test->Reload();
        EXPECT_EQ(end.SecondsLeft(), 540);
        const ProfileDictionary saved = test->Save();
        // The first player has to be gone before the second is built. An assignment alone would
        // build the new one first.
        test.reset();
        test = std::make_unique<TestPlayer>(saved);
        // The new run starts with a clock two days earlier. The loaded profile has to make up for
        // that, or the wait would be two days longer.
        EXPECT_EQ(end.SecondsLeft(), 540);
    }
}

TEST_F(PlayerTest, SavesByItselfAndOnEveryPause) {
    // Takes what was stored and leaves the store empty, so each call tells whether there was a
    // save since the last one.
    const auto wasSaved = [] { return !std::exchange(StoreInMemory::stored, {}).empty(); };
    test.SetTime(DateTime::UnixStart + 1'000'000);
    wasSaved();
    // The automatic save isn't due yet after this step, but it comes in the next two.
    test.Step(1, 170);
    EXPECT_FALSE(wasSaved());
    test.Step(2, 10);
    EXPECT_TRUE(wasSaved());

    // A pause saves when it begins and when it ends, but not in between. One of 180 seconds still
    // belongs to the same session, and one of 181 begins the next.
    for (const auto& [seconds, session] : {std::pair{180, 1}, std::pair{181, 2}}) {
        Delay::SetPaused(true);
        EXPECT_TRUE(wasSaved());
        test.Step(1, 200);
        EXPECT_FALSE(wasSaved());
        test.PassTime(seconds);
        Delay::SetPaused(false);
        EXPECT_TRUE(wasSaved());
        EXPECT_EQ(player.SessionNumber(), session);
    }
}

TEST_F(PlayerTest, NamesAndLevelsHaveTheirRules) {
    int celebrated = 0;
    Player::OnLevelUp.Add(&player, [&](Player&) { ++celebrated; });
    // From level 1 this goes up to 5, stays, falls to 4 and rises to 6, so there are two rises to
    // celebrate.
    for (const int level : {5, 5, 4, 6}) player.SetLevel(level);
    EXPECT_EQ(celebrated, 2);

    // A long nickname is cut to 32 letters, whereas an avatar that is too long is refused as a
    // whole. A nickname of blanks is accepted.
    player.SetNickname(std::string(40, 'a'));
    EXPECT_EQ(player.Nickname(), std::string(32, 'a'));
    player.SetNickname("  ");
    EXPECT_EQ(player.Nickname(), "  ");
    player.SetAvatar(std::string(600, 'a'));
    EXPECT_EQ(player.Avatar(), "");
}

TEST_F(PlayerTest, AProfileLoadedLaterKeepsItsPlayTime) {
    test.Load({{"ver", "1.5"}, {"time", "5000"}});
    test.Load(test.Save());
    // If the loaded time were added to what the run already has, this would be about 10000. The
    // tolerance covers the seconds that pass in the test.
    EXPECT_NEAR(std::stod(test.Save().at("time")), 5000, 5);
}

TEST_F(PlayerTest, ALoadLeavesTheClockAloneInEveryTimeZone) {
    for (const int64_t hours : {-8, 0, 9}) {
        SCOPED_TRACE(hours);
        // Noon in universal time, which is 4:00, 12:00 and 21:00 in the three zones, so one of
        // them lies before the change of days at five.
        test.SetTime(1'000 * 86'400 + 43'200);
        // Only the offset changes and the universal time stays. If a load mixed the two, the wait
        // would be wrong by whole hours.
        WallClock::Set({WallClock::Now().universal, hours * 3600, false});
        test.Load({});
        test.Step();
        const Deadline end = Deadline::In(600);
        const int days = player.DaysPlayed();
        test.Save();
        test.Reload();
        EXPECT_EQ(end.SecondsLeft(), 600);
        EXPECT_EQ(player.DaysPlayed(), days);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
