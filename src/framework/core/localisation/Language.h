#pragma once

#include <initializer_list>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/localisation/LanguageCode.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class LocalizationSettings;
class LocalizationTable;

/// Every text that a player sees, in the player's language. The tables are the files in content "Languages"; only that
/// of the current language stays in memory.
class Language {
public:
    /// Start-up hook that selects the last chosen language, else the device's language, else the default one.
    static void Init();
    /// Returns the settings asset. Without one the defaults apply, and tables may have any file name.
    static Ref<LocalizationSettings> Settings();
    /// Scans the tables for the languages that have texts.
    static void LoadAvailableLanguages();

    /// Returns the current language, or N before Init.
    static LanguageCode CurrentLanguage();
    struct Available {
        std::string name;   // in that language
        std::string table;  // the asset id of its table
    };
    static const std::map<LanguageCode, Available>& AvailableLanguages();
    static std::vector<LanguageCode> AvailableLanguageCodes();
    /// Returns a copy of the current language's texts by key.
    static std::map<std::string, std::string> CurrentEntries();
    static bool HasLanguage(LanguageCode code) { return AvailableLanguages().contains(code); }
    /// Switches the language, saves the choice and notifies every LanguageReciever. Returns false if it has no table.
    /// In that case the first available language is used if none is current yet.
    static bool SwitchLanguage(LanguageCode code);

    static bool Has(std::string_view key);
    /// Returns the text for a case-insensitive key. An unknown key gives "#!#key#!#" and an empty key an empty string.
    /// The reference is valid until the end of the frame.
    static const std::string& Get(std::string_view key);
    /// Returns the text with `values` substituted for {0}, {1} and so on.
    static std::string Get(std::string_view key, std::span<const std::string> values);
    static std::string Get(std::string_view key, std::initializer_list<std::string> values) {
        return Get(key, std::span(values.begin(), values.size()));
    }
    /// Puts the values in place of {0}, {1} ... in a text.
    static std::string Fill(std::string pattern, std::span<const std::string> values);

    /// A duration in its two largest units: "2d 5h", "5h 12m", "3m 20s".
    static std::string SecToTime(double seconds);
    /// An hour of the day: "2 pm", or "14:00" in Russian.
    static std::string HourToString(int hour);

private:
    static LanguageCode PreferredLanguage();
    static void DoSwitch(LanguageCode code);
};

}  // namespace Tolvar::SDK
