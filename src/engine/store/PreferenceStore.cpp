#include "engine/store/PreferenceStore.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <vector>

#include "engine/files/Files.h"
#include "engine/files/FolderUpdate.h"
#include "engine/log/Log.h"

namespace Engine {

std::int32_t PreferenceStore::GetInt(std::string_view key) {
    const std::optional<std::string>& text = At(key).value;
    if (!text) return 0;
    std::int32_t number = 0;
    const char* end = text->data() + text->size();
    const auto parsed = std::from_chars(text->data(), end, number);
    return parsed.ec == std::errc() && parsed.ptr == end ? number : 0;
}

void PreferenceStore::DeleteAll() {
    for (const std::string& file : Files::List(folder)) entries.try_emplace(file);
    for (auto& [file, entry] : entries) entry = {std::nullopt, true};
}

bool PreferenceStore::Flush() {
    if (std::ranges::none_of(entries, [](const auto& place) { return place.second.changed; })) return true;
    if (!Files::MakeFolder(folder)) {
        Log::Error("Can't make the folder {} to store anything in", folder);
        return false;
    }

    FolderUpdate update(folder);
    std::vector<Entry*> written;
    int problem = 0;
    for (auto& [file, entry] : entries) {
        if (!entry.changed) continue;
        if (entry.value ? update.Write(file, *entry.value) : update.Delete(file)) {
            written.push_back(&entry);
        } else {
            problem = errno;
        }
    }
    if (update.Finish()) {
        for (Entry* entry : written) entry->changed = false;
    } else {
        problem = errno;
    }
    if (problem) Log::Error("Can't store everything in {}: {}", folder, std::strerror(problem));
    return !problem;
}

PreferenceStore::Entry& PreferenceStore::At(std::string_view key) {
    const auto [place, isNew] = entries.try_emplace(Files::SafeName(key));
    auto& [file, entry] = *place;
    const std::string path = folder + '/' + file;
    if (isNew && Files::Exists(path)) entry.value = Files::ReadText(path);
    return entry;
}

void PreferenceStore::Set(std::string_view key, std::optional<std::string> value) {
    Entry& entry = At(key);
    if (entry.value == value) return;
    entry.value = std::move(value);
    entry.changed = true;
}

}  // namespace Engine
