/*
 * Declares the single call that registers the presentation types and hooks.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterPresentationTypes();

}
