/*
 * Resolves references and reports mistakes for one map of a content file. A reference with an id
 * before "#" goes to the running load; otherwise the file's keys are searched, then the parts of
 * the asset.
 */
#include "engine/assets/ContentReader.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/text/Split.h"

namespace Engine {

Object* ContentReader::Find(std::string_view reference, const Type& wanted) {
    const auto [id, part] = SplitAt(reference, '#');
    if (!id.empty()) return load.Refer(keys.asset, id, part, wanted);
    Object* const inFile = keys.Find(part);
    return inFile != nullptr || !keys.asset.asset ? inFile : keys.asset.asset->FindPart(part).Get();
}

void ContentReader::Report(const std::string& path, std::string_view expected) {
    Tell(path, fmt::format("expected {}", expected));
}

void ContentReader::ReportException() { Tell({}, Describe(std::current_exception())); }

void ContentReader::Tell(const std::string& path, const std::string& mistake) {
    std::string place = keys.file.PlaceOf(stored);
    // An index follows without a dot: after "a", the path "[2]" gives "a[2]", but "b" gives "a.b".
    if (!place.empty() && !path.empty() && path.front() != '[') place += '.';
    place += path;
    Assets::Report(fmt::format("{}: {}", keys.file.Locate(place), mistake));
}

}  // namespace Engine
