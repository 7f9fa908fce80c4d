/*
 * Finds the share/town folder from the location of the running program and builds the folder lists
 * from it. Nothing is cached, so each call searches again and can throw.
 */
#include "engine/assets/ContentFolders.h"

#include <fmt/format.h>

#include <filesystem>
#include <stdexcept>

namespace Engine {

namespace {

std::string SharedFolder() {
    const std::filesystem::path programFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    // For /opt/town/bin/game this tries /opt/town/bin/share/town, then /opt/town/share/town.
    for (const std::filesystem::path& prefix : {programFolder, programFolder.parent_path()}) {
        if (is_directory(prefix / "share/town/content") && is_directory(prefix / "share/town/generated")) {
            return prefix / "share/town";
        }
    }
    throw std::runtime_error(fmt::format("The game's content is missing. It belongs in {}.",
                                         (programFolder.parent_path() / "share/town").string()));
}

}  // namespace

// The first folder in a list wins, so hand-written files take precedence over generated ones.
std::string ContentFolders::Shipped() { return fmt::format("{0}/content:{0}/generated", SharedFolder()); }

std::string ContentFolders::Generated() { return Installed("generated"); }

std::string ContentFolders::Installed(const std::string& name) { return SharedFolder() + '/' + name; }

std::string ContentFolders::WithSamples() { return fmt::format("{}:{}/samples", Shipped(), SharedFolder()); }

}  // namespace Engine
