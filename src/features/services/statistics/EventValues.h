#pragma once

#include "core/facades/StatParameter.h"
#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// Converts the parameters of an event into the forms that the outside services take.
namespace EventValues {

/// Returns a number for a typed parameter, and the text for any other.
Value Typed(const StatParameter& parameter);
/// Returns the parameter's own name, or else "value", "source", "parameter_0" and so on, by position.
std::string NameAt(const StatParameters& parameters, size_t position);

bool Has(const SdkValues& values, std::string_view key);
/// Appends an entry. Throws if the key is taken.
void AddUnique(SdkValues& values, std::string key, Value value);
/// Appends the parameters' texts from last to first. Unnamed ones are called "PARAM" and their position. Throws if a
/// key is taken.
void AddTexts(SdkValues& values, const StatParameters& parameters);

}  // namespace EventValues

}  // namespace Tolvar::SDK
