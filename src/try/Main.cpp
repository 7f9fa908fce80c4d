/*
 * Turns the command line into Options, plays the script with them and reports the outcome as the
 * exit code: 0 if the whole script passed, 1 if a line failed or an exception got this far. Player
 * uses the same options to hand its state to a new process, so both sides must agree on their
 * names.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/text/NumberText.h"
#include "try/Player.h"

using namespace Try;

namespace {

constexpr const char* Usage =
    "./try SCRIPT [--size 1280x720] [--scene NAME] [--seed NUMBER] [--store FOLDER] [--zone HOURS] [--draw all]\n"
    "Plays a script off-screen; src/try/README.md lists the commands.";

template<class T>
T Number(std::string_view text) {
    const auto number = ParseInteger<T>(text);
    if (!number) throw Failure("\"" + std::string(text) + "\" is no number\n" + Usage);
    return *number;
}

Options ReadOptions(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        // A word without dashes is the script, and the last such word wins.
        if (!word.starts_with("--")) {
            options.script = word;
            continue;
        }
        // Each option takes a value, so none may be the last word.
        if (i + 1 == count) throw Failure(Usage);
        const std::string_view value = words[++i];
        if (word == "--size") {
            const size_t cross = value.find('x');
            options.width = Number<int>(value.substr(0, cross));
            // Without an "x", the height gets an empty text. Adding 1 to npos would wrap to 0 and
            // read the whole value as the height.
            options.height = Number<int>(value.substr(cross == std::string_view::npos ? value.size() : cross + 1));
        } else if (word == "--scene") {
            options.singleScene = value;
        } else if (word == "--seed") {
            options.seed = Number<uint64_t>(value);
        } else if (word == "--draw" && value == "all") {
            options.drawsAll = true;
        } else if (word == "--zone") {
            options.zone = Number<int>(value);
        } else if (word == "--store") {
            options.storeFolder = value;
        } else if (word == "--from") {
            options.nextLine = Number<size_t>(value);
        } else if (word == "--server") {
            options.serverAddress = value;
        } else if (word == "--user") {
            options.user = value;
        } else if (word == "--version") {
            options.version = value;
        } else if (word == "--clock") {
            options.clock = Number<int64_t>(value);
        } else {
            throw Failure(Usage);
        }
    }
    if (options.script.empty()) throw Failure(Usage);
    if (options.storeFolder.empty()) {
        // mkdtemp replaces the six X in place, so it needs a string that it can write to. Without
        // --store, a run thus starts in a new folder.
        std::string fresh = (std::filesystem::temp_directory_path() / "town-XXXXXX").string();
        if (mkdtemp(fresh.data()) == nullptr) throw Failure("No folder could be made for the store");
        options.storeFolder = fresh;
    }
    return options;
}

}  // namespace

int main(int count, char** words) {
    try {
        return Player(ReadOptions(count, words)).Play() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
