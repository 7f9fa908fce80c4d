/*
 * Declares the call that registers the item interface and HUD types.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterItemGuiTypes();

}
