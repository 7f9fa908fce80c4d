#pragma once

#include <string>

namespace Engine {

/// Finds the content that was installed with the running program. It lies in `share/town`, beside the program in a
/// build folder and beside `bin` in an installation. Results are lists for `Assets::SetFolders`.
namespace ContentFolders {

/// Returns the hand-written content and the output of the content build. Throws if they are missing.
std::string Shipped();
/// Returns the folder of the content build's output, which also holds the fonts.
std::string Generated();
/// Returns the installed folder called `name`, such as "delivery", which holds the deliverable files.
std::string Installed(const std::string& name);
/// Returns the shipped content followed by the sample scenes, which only a build folder has.
std::string WithSamples();

}  // namespace ContentFolders

}  // namespace Engine
