#pragma once

#include <nlohmann/json.hpp>
#include <string>

/// The colour icons of an Iconify package.
class IconSet {
public:
    explicit IconSet(const std::string& file);

    /// Replaces each `<icon id="bread" x="0" y="0" width="64" height="64"/>` in a drawing by that icon.
    std::string PutInto(std::string svg) const;

private:
    std::string Draw(std::string attributes, int number) const;

    nlohmann::json icons;
};
