/*
 * Registers the settings' fields under their data file names and reads the password, which has no
 * fallback: unlike the getters with defaults, ZipPassword throws when no instance is loaded.
 */
#include "core/data/General.h"

#include <stdexcept>

namespace Tolvar::SDK {

void General::Describe(TypeBuilder<General>& type) {
    type.Name("Tolvar.SDK.General")
        .Base<Asset>()
        .Field("doubleShortenMinValue", &General::doubleShortenMinValue)
        .Field("doubleSpaceSymbol", &General::doubleSpaceSymbol)
        .Field("zipPassword", &General::zipPassword);
}

std::string General::ZipPassword() {
    if (!Instance() || Instance()->zipPassword.empty()) throw std::runtime_error("General has no zipPassword");
    return Instance()->zipPassword;
}

}  // namespace Tolvar::SDK
