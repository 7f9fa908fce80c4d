/*
 * Declares the single entry point that registers the item types.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterItemTypes();

}
