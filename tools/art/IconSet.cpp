/*
 * Fills drawings with icons from a JSON file. The constructor loads the "icons" object once;
 * PutInto then finds each tag and hands its attributes to Draw, which returns a nested svg element
 * to go in its place. A missing file, id or icon ends in an exception.
 */
#include "IconSet.h"

#include <fstream>
#include <stdexcept>

IconSet::IconSet(const std::string& file) {
    std::ifstream input(file);
    if (!input) throw std::runtime_error("cannot read " + file);
    icons = nlohmann::json::parse(input).at("icons");
}

std::string IconSet::PutInto(std::string svg) const {
    int number = 0;
    for (size_t start; (start = svg.find("<icon ")) != std::string::npos;) {
        const size_t end = svg.find("/>", start);
        if (end == std::string::npos) throw std::runtime_error("an <icon> does not end with />");
        // The cut starts at start + 5, so the attributes keep the space after "<icon", which Draw
        // needs to find " id=".
        svg.replace(start, end + 2 - start, Draw(svg.substr(start + 5, end - start - 5), number++));
    }
    return svg;
}

std::string IconSet::Draw(std::string attributes, int number) const {
    const size_t id = attributes.find(" id=\"");
    const size_t end = id == std::string::npos ? id : attributes.find('"', id + 5);
    if (end == std::string::npos) throw std::runtime_error("an <icon> has no id");
    const std::string name = attributes.substr(id + 5, end - id - 5);
    const auto icon = icons.find(name);
    if (icon == icons.end()) throw std::runtime_error("the icon set has no '" + name + "'");
    attributes.erase(id, end + 1 - id);

    // All icons use the same gradient ids, so make them unique.
    std::string body = icon->at("body");
    const std::string own = "icon" + std::to_string(number);
    // Continues after the inserted text; number 3 turns "svgIDa" into "icon3a".
    for (size_t at = 0; (at = body.find("svgID", at)) != std::string::npos; at += own.size()) body.replace(at, 5, own);
    return "<svg viewBox=\"0 0 128 128\"" + attributes + ">" + body + "</svg>";
}
