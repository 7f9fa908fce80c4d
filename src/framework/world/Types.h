/*
 * Declares the one call that registers the world and GUI types.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterWorldTypes();

}
