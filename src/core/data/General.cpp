/*
 * Describes the General asset to the type system, tying each field name to the member that holds
 * it.
 */
#include "core/data/General.h"

namespace Tolvar::SDK {

void General::Describe(TypeBuilder<General>& type) {
    type.Name("Tolvar.SDK.General")
        .Base<Asset>()
        .Field("doubleShortenMinValue", &General::doubleShortenMinValue)
        .Field("doubleSpaceSymbol", &General::doubleSpaceSymbol)
        .Field("zipPassword", &General::zipPassword);
}

}  // namespace Tolvar::SDK
