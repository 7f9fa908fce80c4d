#include "engine/assets/Catalogue.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/values/Json.h"
#include "engine/values/ValueMap.h"

namespace Engine {

namespace {

struct CatalogueState {
    std::string offered, downloaded;
    std::vector<Catalogue::File> files;
};

CatalogueState& TheCatalogue() {
    static auto* state = new CatalogueState;
    return *state;
}

}  // namespace

void Catalogue::File::Describe(TypeBuilder<File>& type) {
    type.Field("id", &File::id)
        .Field("labels", &File::labels)
        .Field("needs", &File::needs)
        .Field("size", &File::size)
        .Field("digest", &File::digest);
}

bool Catalogue::Open(std::string offered, std::string downloaded) {
    CatalogueState& state = TheCatalogue();
    state = {std::move(offered), std::move(downloaded), {}};
    const std::string path = state.offered + "/catalogue.json";
    return Guard(nullptr, [&] {
        const Value stored = Json::Read(Files::ReadText(path));
        FieldContext context;
        const FieldContext::Step step(context, path);
        FieldTraits<std::vector<File>>::Kind.Read(&state.files, stored, context);
    });
}

const Catalogue::File* Catalogue::Find(std::string_view id) {
    const auto found = std::ranges::find(TheCatalogue().files, id, &File::id);
    return found != TheCatalogue().files.end() ? &*found : nullptr;
}

std::vector<const Catalogue::File*> Catalogue::FindAll(std::string_view key) {
    std::vector<const File*> found;
    for (const File& file : TheCatalogue().files) {
        if (file.id == key || std::ranges::find(file.labels, key) != file.labels.end()) found.push_back(&file);
    }
    return found;
}

std::string Catalogue::SourceOf(const File& file) { return TheCatalogue().offered + '/' + Assets::FileName(file.id); }

std::string Catalogue::TargetOf(const File& file) {
    const std::string name = Assets::FileName(file.id);
    return TheCatalogue().downloaded + '/' + Files::SafeName(file.digest + name.substr(name.rfind('.')));
}

std::string Catalogue::PathOf(std::string_view id) {
    const File* const file = Find(id);
    std::string path = file != nullptr ? TargetOf(*file) : std::string();
    return Files::Exists(path) ? path : std::string();
}

void Catalogue::Reset() { TheCatalogue() = {}; }

}  // namespace Engine
