#pragma once

#include <string>

#include "core/config/DataManager.h"

namespace Tolvar::SDK {

/// Settings that belong to no single subsystem.
class General final : public DataAssetInstance<General> {
public:
    static void Describe(TypeBuilder<General>& type);

    /// From here on numbers are shown shortened.
    static double DoubleShortenMinValue() { return Instance() ? Instance()->doubleShortenMinValue : 1'000'000; }
    /// Between the groups of digits.
    static std::string DoubleSpaceSymbol() { return Instance() ? Instance()->doubleSpaceSymbol : " "; }
    /// A part of the password that stored profiles are locked with. It stands in the settings file alone.
    /// Throws when that is missing: what is locked with another password can't be opened again.
    static std::string ZipPassword();

private:
    double doubleShortenMinValue = 1'000'000;
    std::string doubleSpaceSymbol = " ", zipPassword;
};

}  // namespace Tolvar::SDK
