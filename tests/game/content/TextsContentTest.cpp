/*
 * Compares the shipped languages with each other by switching through them and gathering their
 * entries under the common key. A second test checks the name that a dialogue shows for a speaker
 * who was given none.
 */
#include <map>
#include <set>

#include "characters/dialogue/ActorNodes.h"
#include "core/localisation/Language.h"
#include "engine/types/Fields.h"
#include "game/content/TestShippedContent.h"

namespace Tolvar::SDK {
namespace {

std::set<std::string> PlaceholdersOf(std::string_view text) {
    std::set<std::string> found;
    // Takes three characters from each brace, enough for a one-digit placeholder: "{0} of {1}"
    // gives {0} and {1}. Order and repetition are lost in the set.
    for (size_t at = 0; (at = text.find('{', at)) != std::string_view::npos; ++at) found.emplace(text.substr(at, 3));
    return found;
}

TEST(TextsContent, EveryLanguageHasTheSameKeysAndPlaceholders) {
    const TestShippedContent content;
    std::map<std::string, std::map<LanguageCode, std::string>> texts;
    for (const LanguageCode code : Language::AvailableLanguageCodes()) {
        Language::SwitchLanguage(code);
        for (const auto& [key, text] : Language::CurrentEntries()) texts[key][code] = text;
    }
    ASSERT_GT(texts.size(), 0u);
    for (const auto& [key, byLanguage] : texts) {
        for (const auto& [code, language] : Language::AvailableLanguages()) {
            const auto text = byLanguage.find(code);
            if (text == byLanguage.end() || text->second.empty()) {
                ADD_FAILURE() << language.table << " has no text for \"" << key << '"';
            } else {
                // The first language that has the key is the measure, whichever that is; a key
                // found in just one language still fails above for the others.
                EXPECT_EQ(PlaceholdersOf(text->second), PlaceholdersOf(byLanguage.begin()->second))
                    << language.table << ": " << key;
                EXPECT_THAT(text->second, testing::Not(testing::HasSubstr(" —")))
                    << key << ": without a no-break space, the dash may begin a line";
            }
        }
    }
}

TEST(TextsContent, ASpeakerWithoutANameIsShownAsUnknown) {
    const TestShippedContent content;
    FieldContext context;
    const Shared<ValueMap> defaults = WriteFields(*Type::Of<ActorSetName>().MakeCounted(), context);
    EXPECT_EQ(Language::Get(defaults->Get("ActorName").Text()), "???");
}

}  // namespace
}  // namespace Tolvar::SDK
