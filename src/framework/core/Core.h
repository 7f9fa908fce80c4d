#pragma once

/// The framework of the game. It speaks the engine's words as its own.
namespace Engine {}
namespace Tolvar::SDK {
using namespace Engine;
}
