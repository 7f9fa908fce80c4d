#pragma once

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/http/LoopbackServer.h"
#include "engine/text/Digest.h"

namespace Engine {

/// A content folder and a folder of deliverable files, both written by the test.
class TestOffer {
public:
    TestOffer() { Assets::SetFolders(folder / "content"); }

    void Ship(const std::string& file, const std::string& text) const { Write("content/" + file, text); }
    /// Adds a file to the offered folder and its catalogue. The file's name is its id, without ".json".
    void Offer(const std::string& file, const std::string& text, const std::string& label = "other") {
        Write("offered/" + file, text);
        const std::string id = file.ends_with(".json") ? file.substr(0, file.rfind('.')) : file;
        entries += fmt::format(R"({}{{"id": "{}", "labels": ["{}"], "size": {}, "digest": "{}"}})",
                               entries.empty() ? "" : ", ", id, label, text.size(), Sha256(text));
        Write("offered/catalogue.json", "[" + entries + "]");
    }
    void Write(const std::string& file, const std::string& text) const {
        Files::MakeFolder(std::filesystem::path(folder / file).parent_path());
        Files::Write(folder / file, text);
    }

    /// Opens the catalogue so that files have to be downloaded.
    void OpenCatalogue() const { Catalogue::Open(folder / "offered", folder / "downloaded"); }
    /// Opens the catalogue so that files are read in place, without any background thread.
    void OpenInstalled() const { Catalogue::OpenInstalled(folder / "offered"); }

    TemporaryFolder folder;

private:
    std::string entries;
};

/// Answers a request with the file of that path in `folder`.
inline LoopbackServer::Answer ServeFile(const std::string& folder, const LoopbackServer::Request& request) {
    const std::optional<std::string> text = Files::TryReadText(folder + request.path);
    return {.status = text ? 200 : 404, .body = text.value_or("")};
}

}  // namespace Engine
