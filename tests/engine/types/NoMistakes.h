#pragma once

#include <gtest/gtest.h>

#include "engine/types/FieldTraits.h"

namespace Engine {

/// A context for ReadFields that fails the test on every mistake in the data.
struct NoMistakes final : FieldContext {
    void Report(const std::string& path, std::string_view expected) override {
        ADD_FAILURE() << path << ": expected " << expected;
    }
};

}  // namespace Engine
