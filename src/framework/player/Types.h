/*
 * Declares the one call that registers the player module's types and hooks.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterPlayerTypes();

}
