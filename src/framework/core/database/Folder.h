#pragma once

#include <string>

#include "core/database/DatabaseSettings.h"

namespace Tolvar::SDK {

/// A node of a database's tree: the root, a folder, or a record. The nodes are stored in depth-first order.
struct Folder {
    std::string name;
    int depth = -1;                     // -1 for the root, 0 for the top level
    int EntryID = -1;                   // the id of the record that the node stands for, if any
    Shared<DatabaseSettings> Settings;  // set only if the folder has settings of its own
    bool IsHidden = false;
};

}  // namespace Tolvar::SDK
