/*
 * Declares the single call that registers the unit types and hooks.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterUnitTypes();

}
