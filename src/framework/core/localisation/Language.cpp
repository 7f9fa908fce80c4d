/*
 * Selects a language, holds its table and answers text lookups from it. Init scans the tables,
 * picks a preferred code and goes through SwitchLanguage to DoSwitch, which replaces the shared
 * table that Find reads. The scan has to come first, because HasLanguage and DoSwitch rely on the
 * list it fills. SecToTime builds its texts from the same lookups, so its wording follows the
 * current language.
 */
#include "core/localisation/Language.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "core/data/PlayerPrefs.h"
#include "core/localisation/LanguageReciever.h"
#include "core/localisation/LocalizationSettings.h"
#include "core/localisation/LocalizationTable.h"
#include "engine/assets/Assets.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

namespace {

constexpr std::string_view TablesFolder = "Languages", StoredChoice = "Language", LanguageNameTag = "lang";

struct State {
    std::map<LanguageCode, Language::Available> available;
    Ref<LocalizationTable> table;
    std::unordered_map<std::string, std::string> marked;  // keys without a text
};

// The state is created on first use and never destroyed, so lookups during program exit still find
// it.
State& The() {
    static auto* state = new State;
    return *state;
}

// Returns the text for `key`, or null.
const std::string* Find(std::string_view key) {
    const LocalizationTable* table = The().table.Get();
    return table != nullptr ? table->Find(key) : nullptr;
}

// Keeps the marked key in the map so that Get can return a reference to it. Keys that differ only
// in case share one entry: "Menu" and "menu" both give "#!#menu#!#".
const std::string& Marked(std::string_view key) {
    const std::string lower = Utf8::ToLower(key);
    return The().marked.try_emplace(lower, "#!#" + lower + "#!#").first->second;
}

void ReplaceAll(std::string& text, const std::string& part, const std::string& value) {
    // The search resumes behind the inserted value. A value that contains the placeholder itself
    // would otherwise be replaced again without end.
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + value.size())) {
        text.replace(at, part.size(), value);
    }
}

// Returns the plural form for `count`: suffix 1 for 1, 21, 31 and so on, 2 for 2 to 4, 22 and so on, otherwise 5.
std::string GetCounted(std::string key, int64_t count) {
    const int64_t last = count % 10;
    // A tens digit of 1 covers 10 to 19 and also 110 to 119: 21 gets suffix 1, but 11 and 112 get
    // 5.
    const bool isTeen = count / 10 % 10 == 1;
    key += !isTeen && last == 1 ? '1' : !isTeen && last >= 2 && last <= 4 ? '2' : '5';
    return Language::Get(key, {std::to_string(count)});
}

}  // namespace

// Choice --------------------------------------------------------------------------------------------------------------

void Language::Init() {
    if (The().table) return;
    LoadAvailableLanguages();
    if (!The().available.empty()) SwitchLanguage(PreferredLanguage());
}

Ref<LocalizationSettings> Language::Settings() {
    return Assets::Get<LocalizationSettings>("Languages/_LocalizationSettings");
}

void Language::LoadAvailableLanguages() {
    const Ref<LocalizationSettings> settings = Settings();
    The().available.clear();
    for (const Ref<LocalizationTable>& table : Assets::GetAll<LocalizationTable>(TablesFolder)) {
        const LanguageCode code = table->LanguageCode();
        if (table->IsEmpty()) continue;
        // With settings, a table counts only if it lies at the path configured for its language,
        // ignoring case. Without them, the last table scanned for a code wins.
        if (settings && Utf8::ToLower(settings->GetSheetPath(code)) != Utf8::ToLower(table->AssetId())) continue;
        const std::string* name = table->Find(LanguageNameTag);
        The().available[code] = {name != nullptr ? *name : std::string(NameOf(code)), table->AssetId()};
    }
}

LanguageCode Language::PreferredLanguage() {
    // A stored choice counts only while its language is available. Otherwise the search goes on as
    // if nothing had been stored.
    if (const std::string stored = PlayerPrefs::GetString(StoredChoice); !stored.empty()) {
        if (const LanguageCode code = LocalizationSettings::GetLanguageEnum(stored); HasLanguage(code)) return code;
    }
    const Ref<LocalizationSettings> settings = Settings();
    const LanguageCode fallback = settings ? settings->DefaultLanguage : LanguageCode::EN;
    if (settings && !settings->UseSystemLanguageByDefault) return fallback;

    std::string device = Device::Current().Language();
    if (device.empty()) return fallback;
    if (device == "nb" || device == "nn") device = "no";  // the two ways to write Norwegian
    const LanguageCode code = LocalizationSettings::GetLanguageEnum(device);
    if (HasLanguage(code)) return code;
    constexpr std::pair<LanguageCode, LanguageCode> Substitutes[] = {{LanguageCode::EN, LanguageCode::EN_GB},
                                                                     {LanguageCode::EN, LanguageCode::EN_US},
                                                                     {LanguageCode::PT, LanguageCode::PT_BR}};
    // The pairs are tried in order: a device set to English without an EN table gets EN_GB if
    // available, else EN_US.
    for (const auto& [language, regional] : Substitutes) {
        if (language == code && HasLanguage(regional)) return regional;
    }
    // The default is returned unchecked. If it has no table, SwitchLanguage falls back to the
    // first available language.
    return fallback;
}

LanguageCode Language::CurrentLanguage() { return The().table ? The().table->LanguageCode() : LanguageCode::N; }

const std::map<LanguageCode, Language::Available>& Language::AvailableLanguages() { return The().available; }

std::vector<LanguageCode> Language::AvailableLanguageCodes() {
    std::vector<LanguageCode> codes;
    for (const auto& [code, language] : The().available) codes.push_back(code);
    return codes;
}

std::map<std::string, std::string> Language::CurrentEntries() {
    return The().table ? The().table->Get() : std::map<std::string, std::string>();
}

bool Language::SwitchLanguage(LanguageCode code) {
    if (HasLanguage(code)) {
        DoSwitch(code);
        return true;
    }
    Log::Error("Could not switch from language {} to {}", NameOf(CurrentLanguage()), NameOf(code));
    if (CurrentLanguage() != LanguageCode::N) return false;
    if (!The().available.empty()) {
        // The map is sorted by code, so this is the available language with the lowest enum value.
        // The result is still false, because the requested one was not selected.
        DoSwitch(The().available.begin()->first);
        Log::Error("Switched to {} instead", NameOf(CurrentLanguage()));
    } else if (const Ref<LocalizationSettings> settings = Settings()) {
        Log::Error("Please verify that you have the file: Resources/{}", settings->GetSheetPath(code));
    } else {
        Log::Error("Please verify that you have Language Tables in Resources folder");
    }
    return false;
}

// Expects an available code, since operator[] below would add an empty entry for any other and
// HasLanguage would then accept it.
void Language::DoSwitch(LanguageCode code) {
    // A language picked at start-up is stored too, so at the next start it takes precedence over
    // the device's language.
    PlayerPrefs::SetString(StoredChoice, std::string(NameOf(code)));
    PlayerPrefs::Save();
    The().table = Assets::Get<LocalizationTable>(The().available[code].table);
    for (const auto& [other, language] : The().available) {
        if (other != code) Assets::Unload(language.table);
    }
    // Comes last, so that receivers looking up texts already get the new language.
    LanguageReciever::OnChangedLanguage(code);
}

// Texts ---------------------------------------------------------------------------------------------------------------

bool Language::Has(std::string_view key) { return Find(key) != nullptr; }

const std::string& Language::Get(std::string_view key) {
    static const std::string Nothing;
    if (key.empty()) return Nothing;
    const std::string* text = Find(key);
    return text != nullptr ? *text : Marked(key);
}

std::string Language::Get(std::string_view key, std::span<const std::string> values) {
    if (key.empty()) return {};
    if (const std::string* pattern = Find(key)) return Fill(*pattern, values);
    std::string text = Marked(key);
    // The values stay visible behind an unknown key: "gift" with the value 5 gives "#!#gift#!#,
    // 5".
    for (const std::string& value : values) text += ", " + value;
    return text;
}

std::string Language::Fill(std::string pattern, std::span<const std::string> values) {
    // Going from the highest index down also fills lower placeholders inside inserted values:
    // "{1}" with the values "a" and "{0}!" becomes "{0}!" and then "a!".
    for (size_t i = values.size(); i-- > 0;) ReplaceAll(pattern, '{' + std::to_string(i) + '}', values[i]);
    return pattern;
}

// Times ---------------------------------------------------------------------------------------------------------------

std::string Language::SecToTime(double exactSeconds) {
    // Rounding to milliseconds before cutting to seconds absorbs small floating-point errors:
    // 59.9996 counts as 60, while 59.9 stays 59.
    const int64_t all = std::llround(exactSeconds * 1000) / 1000;
    const int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
    const auto text = [](int64_t number) { return std::to_string(number); };
    // From one day on, minutes and seconds are dropped: 90061 s gives 1 day and 1 hour. A second
    // unit of zero is left out.
    if (days > 0) return GetCounted("time_d", days) + (hours != 0 ? ' ' + GetCounted("time_h", hours) : "");
    if (hours > 0) return minutes != 0 ? Get("time_hm", {text(hours), text(minutes)}) : GetCounted("time_h", hours);
    if (minutes == 0) return Get("time_s", {text(seconds)});
    return seconds != 0 ? Get("time_ms", {text(minutes), text(seconds)}) : Get("time_m", {text(minutes)});
}

std::string Language::HourToString(int hour) {
    hour = std::clamp(hour, 0, 23);
    if (CurrentLanguage() == LanguageCode::RU) return std::to_string(hour) + ":00";
    // Hours 0 and 12 both leave remainder 0 and are written as 12: 0 gives "12 am", 12 gives "12
    // pm" and 13 gives "1 pm".
    return std::to_string(hour % 12 == 0 ? 12 : hour % 12) + (hour < 12 ? " am" : " pm");
}

}  // namespace Tolvar::SDK
