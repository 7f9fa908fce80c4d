/*
 * Declares the single entry point for registering entity types and hooks.
 */
#pragma once

namespace Tolvar::SDK {

void RegisterEntityTypes();

}
