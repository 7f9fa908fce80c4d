#pragma once

/// The game framework. It uses the engine's names without qualification.
namespace Engine {}
namespace Tolvar::SDK {
using namespace Engine;
}
