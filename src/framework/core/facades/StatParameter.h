#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

/// One value of an analytics event, with or without a name. The value is always kept as text.
class StatParameter {
public:
    /// The type as which a back end sends the value. It is a field so that it survives when a subclass is copied to its
    /// base.
    enum class Kind : uint8_t { Text, Long, Double };

    StatParameter(const char* value) : Value(value) {}
    StatParameter(std::string value) : Value(std::move(value)) {}
    StatParameter(std::string name, std::string value) : Name(std::move(name)), Value(std::move(value)) {}
    explicit operator const std::string&() const { return Value; }

    /// These return false for a string that is empty or only white space.
    bool HasName() const;
    bool HasValue() const;

    Kind GetKind() const { return kind; }
    /// These return 0 unless the whole value is such a number. The decimal separator is always a point.
    int64_t AsLong() const;
    double AsDouble() const;

    bool operator==(const StatParameter&) const = default;

    std::string Name, Value;

protected:
    StatParameter(std::string name, Kind valueKind) : Name(std::move(name)), kind(valueKind) {}

private:
    Kind kind = Kind::Text;
};

class StatParameterLong final : public StatParameter {
public:
    explicit StatParameterLong(int64_t value) : StatParameterLong({}, value) {}
    StatParameterLong(std::string name, int64_t value) : StatParameter(std::move(name), Kind::Long) { SetLong(value); }

    void SetLong(int64_t value);
};

class StatParameterDouble final : public StatParameter {
public:
    explicit StatParameterDouble(double value) : StatParameterDouble({}, value) {}
    StatParameterDouble(std::string name, double value) : StatParameter(std::move(name), Kind::Double) {
        SetDouble(value);
    }

    void SetDouble(double value);
};

using StatParameters = std::vector<StatParameter>;

}  // namespace Tolvar::SDK
