#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// Replaces files of one folder so that a crash leaves the old or the new content of each, never a part.
/// Other updates of the folder wait meanwhile, those of other processes too. After a failure errno says why.
class FolderUpdate {
public:
    explicit FolderUpdate(const std::string& path);
    ~FolderUpdate();
    FolderUpdate(const FolderUpdate&) = delete;
    FolderUpdate& operator=(const FolderUpdate&) = delete;

    bool Write(const std::string& name, std::string_view content);
    /// True when no such file is there afterwards.
    bool Delete(const std::string& name);
    /// Only after this do new and deleted names outlast a power cut.
    bool Finish();

private:
    int folder;
};

}  // namespace Engine
