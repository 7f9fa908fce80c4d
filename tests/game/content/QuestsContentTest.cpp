/*
 * Walks through the shipped quests once in English and once in Russian, and checks that each has
 * its picture, giver, reward and texts, and that its objectives can be set up. The player's level
 * is set to the quest's before its stages are looked at, so the objectives are made for a player
 * who has just reached it.
 */
#include "game/content/TestShippedContent.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {
namespace {

TEST(QuestsContent, EveryQuestIsCompleteInBothLanguages) {
    TestShippedContent test;
    // With an empty database the loops below would check nothing and the test would pass.
    ASSERT_FALSE(QuestDatabase::Instance()->Entries().empty());
    for (const LanguageCode language : {LanguageCode::EN, LanguageCode::RU}) {
        Language::SwitchLanguage(language);
        for (const Ref<QuestData>& quest : QuestDatabase::Instance()->Entries()) {
            SCOPED_TRACE(quest->Name());
            EXPECT_TRUE(quest->Icon() && quest->GiverPrefab && !quest->Reward.empty());
            EXPECT_FALSE(quest->LevelBinding) << "players who level quickly would miss it";
            EXPECT_TRUE(Language::Has(quest->Title.Tag()) && Language::Has(quest->Description.Tag()));
            test.Get().SetLevel(quest->Level);
            for (const Ref<QuestActions>& act : quest->Stages()) {
                for (const Ref<QuestLogic>& logic : act->logic) {
                    logic->InitObjectives(true);
                    // The answer is a text, and an empty one means that all is well. Comparing the
                    // text itself puts the complaint into the failure message.
                    EXPECT_EQ(logic->GetObjectivesCorrect(), "");
                    EXPECT_EQ(logic->objective().find("#!#"), std::string::npos) << logic->objective();
                }
            }
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
