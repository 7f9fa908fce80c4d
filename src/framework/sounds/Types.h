/*
 * Declares the single call that registers the sound types.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterSoundsTypes();

}
