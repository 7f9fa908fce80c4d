#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace Engine {

/// An empty folder for one test, which is deleted with its contents on destruction.
class TemporaryFolder {
public:
    explicit TemporaryFolder(const std::string& parent = std::filesystem::temp_directory_path()) {
        std::string pattern = parent + "/town-test-XXXXXX";
        path = mkdtemp(pattern.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::string operator/(const std::string& name) const { return path + '/' + name; }

    std::string path;
};

}  // namespace Engine
