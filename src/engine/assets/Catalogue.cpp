/*
 * Keeps the list of deliverable files in one process-wide state and maps their ids to sources and
 * local paths. Open fills the list from a local folder, or from the last stored copy while Fetch
 * requests the remote one. ReceiveCatalogue then replaces list and copy, but only if the new text
 * can be read. A failure leaves the old list in use and sets the error that RetryIfFailed looks
 * at.
 */
#include "engine/assets/Catalogue.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/http/Http.h"
#include "engine/log/Log.h"
#include "engine/values/Json.h"
#include "engine/values/ValueMap.h"

namespace Engine {

namespace {

constexpr const char* CatalogueFile = "/catalogue.json";
constexpr double CatalogueTimeoutSeconds = 10;

struct CatalogueState {
    std::string offered = {};
    std::string downloaded = {};  // empty for installed files, which are read in place
    std::vector<Catalogue::File> files = {};
    bool isListed = false;
    Shared<HttpCall> call = {};
    std::string error = {};
};

CatalogueState& TheCatalogue() {
    static auto* state = new CatalogueState;
    return *state;
}

// Throws at the first mismatch, so a list with one bad entry is rejected as a whole.
class StrictCatalogueContext final : public FieldContext {
public:
    void Report(const std::string& path, std::string_view expected) override {
        throw std::runtime_error(fmt::format("{}: expected {}", path, expected));
    }
};

/// Replaces the list with the one in `text`. If that is unusable, notes the error, keeps the list and returns false.
bool ReadCatalogue(std::string_view text) {
    CatalogueState& state = TheCatalogue();
    try {
        // Filled apart from the state, so an exception halfway leaves the current list as it was.
        std::vector<Catalogue::File> files;
        StrictCatalogueContext context;
        const Value stored = Json::Read(text);
        if (stored.List() == nullptr) context.Expect("a list of files");
        FieldTraits<std::vector<Catalogue::File>>::Kind.Read(&files, stored, context);
        for (const Catalogue::File& file : files) {
            // Ids are appended to folders, which they must not leave.
            if (file.id.find("..") != std::string::npos) context.Report(file.id, "an id without \"..\"");
        }
        state.files = std::move(files);
        state.error.clear();
        return state.isListed = true;
    } catch (const std::exception& error) {
        state.error = fmt::format("{}{}: {}", state.offered, CatalogueFile, error.what());
        return false;
    }
}

void ReceiveCatalogue(const HttpResponse& response) {
    CatalogueState& state = TheCatalogue();
    if (!response.IsSuccess()) {
        state.error = fmt::format("{}{}: {}", state.offered, CatalogueFile, response.error);
    } else if (ReadCatalogue(response.body)) {
        // Only text that was read successfully gets here, so a bad response can't overwrite the
        // copy for offline use.
        Files::MakeFolder(state.downloaded);
        Files::Write(state.downloaded + CatalogueFile, response.body);
    }
    // Cleared after failures too, since IsFetching tests this and RetryIfFailed won't send a
    // request while it is set.
    state.call = {};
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
    while (offered.ends_with('/')) offered.pop_back();
    state = {.offered = std::move(offered), .downloaded = std::move(downloaded)};
    if (IsRemote()) {
        // The stored copy comes first, so Find has entries while the request runs. If it is
        // readable it also sets isListed, and MayOffer then rejects unlisted ids once the request
        // is over.
        if (const auto last = Files::TryReadText(state.downloaded + CatalogueFile)) ReadCatalogue(*last);
        Fetch();
        return true;
    }
    if (ReadCatalogue(Files::ReadText(state.offered + CatalogueFile))) return true;
    Log::Error("{}", state.error);
    return false;
}

bool Catalogue::IsRemote() { return Http::IsWebAddress(TheCatalogue().offered); }

bool Catalogue::IsFetching() { return static_cast<bool>(TheCatalogue().call); }

void Catalogue::Fetch() {
    CatalogueState& state = TheCatalogue();
    state.call = Http::Send({.url = state.offered + CatalogueFile, .timeoutSeconds = CatalogueTimeoutSeconds});
    state.call->OnDone.Add<&ReceiveCatalogue>();
}

void Catalogue::RetryIfFailed() {
    if (IsRemote() && !IsFetching() && !Error().empty()) Fetch();
}

const std::string& Catalogue::Error() { return TheCatalogue().error; }

const Catalogue::File* Catalogue::Find(std::string_view id) {
    const auto found = std::ranges::find(TheCatalogue().files, id, &File::id);
    // Points into the list, so it is valid only until a new catalogue is read or the state is
    // reset.
    return found != TheCatalogue().files.end() ? &*found : nullptr;
}

std::vector<const Catalogue::File*> Catalogue::FindAll(std::string_view key) {
    std::vector<const File*> found;
    for (const File& file : TheCatalogue().files) {
        if (file.id == key || std::ranges::find(file.labels, key) != file.labels.end()) found.push_back(&file);
    }
    return found;
}

bool Catalogue::MayOffer(std::string_view id) {
    // With a remote catalogue that failed to arrive and no stored copy, this is true for any id,
    // because nothing is known yet.
    return Find(id) != nullptr || IsFetching() || (IsRemote() && !TheCatalogue().isListed);
}

std::string Catalogue::SourceOf(const File& file) { return TheCatalogue().offered + '/' + Assets::FileName(file.id); }

std::string Catalogue::TargetOf(const File& file) {
    if (TheCatalogue().downloaded.empty()) return SourceOf(file);
    const std::string name = Assets::FileName(file.id);
    // The name is built from the digest and the ending: digest "ab12" for "sounds/click.ogg" gives
    // "ab12.ogg". Changed content has another digest and so never meets its old file.
    return TheCatalogue().downloaded + '/' + Files::SafeName(file.digest + name.substr(name.rfind('.')));
}

std::string Catalogue::PathOf(std::string_view id) {
    const File* const file = Find(id);
    if (file == nullptr) return {};
    std::string path = TargetOf(*file);
    // A file whose size differs from the listed one, such as a partial one, counts as not
    // downloaded.
    return Files::Exists(path) && Files::Size(path) == file->size ? path : std::string();
}

void Catalogue::Reset() { TheCatalogue() = {}; }

}  // namespace Engine
