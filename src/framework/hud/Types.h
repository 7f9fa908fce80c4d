/*
 * Declares the entry point that registers the heads-up display's types.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterHudTypes();

}
