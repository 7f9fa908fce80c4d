// Draws an atlas from a list of content/art/: icons of the icon set and SVG files of ours, packed into one picture.

#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <regex>
#include <set>
#include <sstream>
#include <thread>

#include "IconSet.h"
#include "Picture.h"

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

using nlohmann::json;
namespace fs = std::filesystem;

namespace {

constexpr int LargestSide = 2048;
constexpr int Gap = 2;  // transparent pixels around each sprite, to prevent bleeding

/// One entry of the list, and what becomes of it.
struct Sprite {
    std::string name, svg;
    json entry;
    Picture picture;     // without its transparent edges
    Picture::Area trim;  // where that lies in the full drawing
    int fullWidth, fullHeight;
    int x = 0, y = 0;  // in the atlas, from the top
};

std::string ReadFile(const fs::path& path) {
    std::ifstream input(path);
    if (!input) throw std::runtime_error("cannot read " + path.string());
    std::stringstream text;
    text << input.rdbuf();
    return text.str();
}

/// Escapes the spaces in a path for a dependency file.
std::string Escape(const fs::path& path) { return std::regex_replace(path.string(), std::regex(" "), "\\ "); }

void CheckFields(const json& entry) {
    static const std::set<std::string> known = {"name",   "icon",          "svg",  "width", "height", "pivot",
                                                "border", "pixelsPerUnit", "crop", "tile",  "color"};
    for (const auto& [key, value] : entry.items()) {
        if (!known.contains(key)) throw std::runtime_error("unknown field '" + key + "'");
    }
    if (entry.contains("icon") == entry.contains("svg")) throw std::runtime_error("needs either 'icon' or 'svg'");
    if (entry.contains("width") == entry.contains("height")) {
        throw std::runtime_error("needs either 'width' or 'height'");
    }
}

void Draw(Sprite& sprite) {
    double width = sprite.entry.value("width", 0), height = sprite.entry.value("height", 0);
    const bool crop = sprite.entry.value("crop", false);
    if (crop) {  // the requested size is that of the visible part, so measure that first
        const Picture look = DrawSvg(sprite.svg, 0, 256);
        const Picture::Area seen = look.Visible();
        width *= double(look.width) / (seen.width - 2);
        height *= double(look.height) / (seen.height - 2);
    }
    Picture full = DrawSvg(sprite.svg, width, height);
    const bool isTile = sprite.entry.value("tile", false);
    sprite.trim = isTile ? Picture::Area{0, 0, full.width, full.height} : full.Visible();
    sprite.picture = full.Cut(sprite.trim);
    if (crop) {
        full = sprite.picture;
        sprite.trim.x = sprite.trim.y = 0;
    }
    sprite.fullWidth = full.width;
    sprite.fullHeight = full.height;
}

void DrawAll(std::vector<Sprite>& sprites) {
    std::atomic<size_t> next = 0;
    std::vector<std::string> errors(sprites.size());
    std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& thread : threads) {
        thread = std::jthread([&] {
            for (size_t i; (i = next++) < sprites.size();) {
                try {
                    Draw(sprites[i]);
                } catch (const std::exception& error) {
                    errors[i] = "sprite '" + sprites[i].name + "': " + error.what();
                }
            }
        });
    }
    threads.clear();
    for (const std::string& error : errors) {
        if (!error.empty()) throw std::runtime_error(error);
    }
}

/// Finds places in the smallest picture that holds all.
Picture Pack(std::vector<Sprite>& sprites) {
    std::vector<stbrp_rect> places(sprites.size());
    for (size_t i = 0; i < sprites.size(); ++i) {
        places[i] = {int(i), sprites[i].picture.width + 2 * Gap, sprites[i].picture.height + 2 * Gap, 0, 0, 0};
    }
    for (int width = 64, height = 64; width <= LargestSide; (width > height ? height : width) *= 2) {
        stbrp_context context;
        std::vector<stbrp_node> nodes(width);
        stbrp_init_target(&context, width, height, nodes.data(), width);
        if (!stbrp_pack_rects(&context, places.data(), int(places.size()))) continue;
        for (const stbrp_rect& place : places) {
            sprites[place.id].x = place.x + Gap;
            sprites[place.id].y = place.y + Gap;
        }
        return Picture(width, height);
    }
    throw std::runtime_error("does not fit into " + std::to_string(LargestSide) + " pixels square: split the list");
}

void Paste(const Sprite& sprite, Picture& atlas) {
    const int gap = sprite.entry.value("tile", false) ? Gap : 0;  // tiles go on beyond their edge, so no seam shows
    for (int y = -gap; y < sprite.picture.height + gap; ++y) {
        for (int x = -gap; x < sprite.picture.width + gap; ++x) {
            atlas.At(sprite.x + x, sprite.y + y) = sprite.picture.At(std::clamp(x, 0, sprite.picture.width - 1),
                                                                     std::clamp(y, 0, sprite.picture.height - 1));
        }
    }
}

nlohmann::ordered_json Describe(const Sprite& sprite, const Picture& atlas) {
    const Picture& picture = sprite.picture;
    const int bottom = atlas.height - sprite.y - picture.height;
    const int trimBottom = sprite.fullHeight - sprite.trim.y - picture.height;
    return {{"name", sprite.name},
            {"rect", {sprite.x, bottom, picture.width, picture.height}},
            {"trim", {sprite.trim.x, trimBottom, sprite.fullWidth, sprite.fullHeight}},
            {"pivot", sprite.entry.value("pivot", json{0.5, 0.0})},
            {"border", sprite.entry.value("border", json{0, 0, 0, 0})},
            {"pixelsPerUnit", sprite.entry.value("pixelsPerUnit", 100)}};
}

/// Writes a new file and then puts it in its place, because a game may be reading the old one.
template<class Write>
void Replace(const fs::path& file, Write write) {
    const fs::path fresh = file.parent_path() / ("new-" + file.filename().string());
    write(fresh);
    fs::rename(fresh, file);
}

/// Writes the picture, and beside it its description and the list of files that it was made from.
void DrawAtlas(const fs::path& listFile, const std::string& iconFile, const fs::path& pictureFile) {
    const json list = json::parse(ReadFile(listFile));
    const IconSet icons(iconFile);
    const std::string name = listFile.stem();
    const auto beside = [&](const char* extension) { return fs::path(pictureFile).replace_extension(extension); };
    // Ninja takes a file without dependencies for a missing one, so the list itself is always named.
    std::string dependencies = Escape(pictureFile) + ": " + Escape(listFile);

    std::vector<Sprite> sprites;
    std::set<std::string> names;
    for (const json& given : list.at("sprites")) {
        Sprite& sprite = sprites.emplace_back();
        sprite.name = given.at("name");
        try {
            if (!names.insert(sprite.name).second) throw std::runtime_error("stands in the list twice");
            sprite.entry = list.value("defaults", json::object());
            sprite.entry.update(given);
            CheckFields(sprite.entry);
            if (sprite.entry.contains("icon")) {
                sprite.svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 128 128\"><icon id=\"" +
                             sprite.entry["icon"].get<std::string>() + "\"/></svg>";
            } else {
                const fs::path file = listFile.parent_path() / "svg" / sprite.entry["svg"].get<std::string>();
                sprite.svg = ReadFile(file);
                dependencies += " " + Escape(file);
            }
            sprite.svg = icons.PutInto(sprite.svg);
            if (sprite.entry.contains("color")) {  // what the file fills with currentColor
                sprite.svg.insert(sprite.svg.find("<svg") + 4,
                                  " color=\"" + sprite.entry["color"].get<std::string>() + '"');
            }
        } catch (const std::exception& error) {
            throw std::runtime_error("sprite '" + sprite.name + "': " + error.what());
        }
    }
    DrawAll(sprites);

    Picture atlas = Pack(sprites);
    std::ostringstream description;
    description << R"({ "id": "atlas/)" << name << R"(", "type": "Atlas", "image": "atlas/)"
                << pictureFile.filename().string() << "\",\n"
                << R"(  "sprites": [)";
    for (const Sprite& sprite : sprites) {
        Paste(sprite, atlas);
        description << (&sprite == &sprites.front() ? "\n" : ",\n") << "    " << Describe(sprite, atlas);
    }
    description << " ] }\n";
    Replace(beside(".json"), [&](const fs::path& file) { std::ofstream(file) << description.str(); });
    Replace(pictureFile, [&](const fs::path& file) { atlas.Save(file); });
    std::ofstream(beside(".d")) << dependencies << '\n';
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "Usage: draw-atlas LIST ICONS PICTURE\n";
        return 2;
    }
    try {
        DrawAtlas(arguments[1], arguments[2], arguments[3]);
    } catch (const std::exception& error) {
        std::cerr << arguments[1] << ": " << error.what() << '\n';
        return 1;
    }
}
