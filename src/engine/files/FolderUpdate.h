#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// Replaces files in one folder atomically. The folder is locked against other updates, including those of other
/// processes. After a failure, errno holds the reason.
class FolderUpdate {
public:
    explicit FolderUpdate(const std::string& path);
    ~FolderUpdate();
    FolderUpdate(const FolderUpdate&) = delete;
    FolderUpdate& operator=(const FolderUpdate&) = delete;

    bool Write(const std::string& name, std::string_view content);
    /// Returns true when no such file is there afterwards.
    bool Delete(const std::string& name);
    /// Syncs the folder. Created and deleted files survive a power cut only after this call.
    bool Finish();

private:
    int folder;
};

}  // namespace Engine
