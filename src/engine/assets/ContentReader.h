#pragma once

#include "engine/assets/ContentLoad.h"
#include "engine/types/Field.h"

namespace Engine {

/// Fills fields from one map of a content file.
class ContentReader final : public FieldContext {
public:
    ContentReader(ContentLoad& running, const ContentKeys& keysOfFile, const ValueMap& map)
        : load(running), keys(keysOfFile), stored(map) {}

    Object* Find(std::string_view reference, const Type& wanted) override;
    void Report(const std::string& path, std::string_view expected) override;
    /// Reports the exception that is being handled as a content error.
    void ReportException();

private:
    void Tell(const std::string& path, const std::string& mistake);

    ContentLoad& load;
    const ContentKeys& keys;
    const ValueMap& stored;
};

}  // namespace Engine
