#pragma once

#include <string>

#include "core/config/DataManager.h"

namespace Tolvar::SDK {

/// Settings that belong to no single subsystem.
class General final : public DataAssetInstance<General> {
public:
    static void Describe(TypeBuilder<General>& type);

    /// Returns the smallest number that is displayed in shortened form.
    static double DoubleShortenMinValue() { return Instance() ? Instance()->doubleShortenMinValue : 1'000'000; }
    /// Returns the thousands separator.
    static std::string DoubleSpaceSymbol() { return Instance() ? Instance()->doubleSpaceSymbol : " "; }
    /// Returns the part of the profile archive password that is kept in the settings file. Throws if it is missing,
    /// because profiles written with another password could not be opened again.
    static std::string ZipPassword();

private:
    double doubleShortenMinValue = 1'000'000;
    std::string doubleSpaceSymbol = " ", zipPassword;
};

}  // namespace Tolvar::SDK
