/*
 * Declares the function that registers the GUI and item classes.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterGuiTypes();

}
