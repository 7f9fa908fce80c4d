/*
 * Loads the content under CONTENT_FOLDERS instead of records written for a test, and looks at each
 * entity record in each available language. A record without an icon, a view or a translated title
 * fails here, with its name and the language in the trace.
 */
#include "core/localisation/Language.h"
#include "core/localisation/LocalizationTable.h"
#include "entities/base/EntityData.h"
#include "entities/Types.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

TEST(EntitiesContent, EveryKindHasAnIconAViewAndANameInEachLanguage) {
    Assets::SetFolders(CONTENT_FOLDERS);
    const TestPlayer player({}, RegisterEntityTypes);
    Language::Init();
    // Without any records the loops would check nothing and pass.
    ASSERT_GT(EntityDatabase::Instance()->Entries().size(), 0u);
    for (const auto& [code, language] : Language::AvailableLanguages()) {
        SCOPED_TRACE(language.name);
        Language::SwitchLanguage(code);
        for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
            SCOPED_TRACE(record->Name());
            EXPECT_TRUE(record->IconGUI());
            EXPECT_TRUE(record->ViewTemplate());
            EXPECT_TRUE(Language::Has(record->Title()));
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
