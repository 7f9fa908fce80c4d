#include "core/localisation/Language.h"
#include "core/localisation/LocalizationTable.h"
#include "entities/base/EntityData.h"
#include "game/content/TestShippedContent.h"

namespace Tolvar::SDK {
namespace {

TEST(EntitiesContent, EveryKindHasAnIconAViewAndANameInEachLanguage) {
    const TestShippedContent content;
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
