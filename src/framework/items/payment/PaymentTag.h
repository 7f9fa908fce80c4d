#pragma once

#include <string>

namespace Tolvar::SDK {

/// Names the purpose of a payment, such as "building". Statistics are grouped by it.
class PaymentTag {
public:
    PaymentTag() = default;
    PaymentTag(std::string text) : tag(std::move(text)) {}
    PaymentTag(const char* text) : tag(text) {}

    /// "prefix_tag", or the tag alone without a prefix.
    std::string GetTag(std::string_view prefix = {}) const;

    bool operator==(const PaymentTag&) const = default;

private:
    std::string tag;
};

}  // namespace Tolvar::SDK
