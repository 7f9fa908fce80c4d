#pragma once

#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"

namespace Engine {
class Value;
}

namespace Tolvar::SDK {

class ParsedFormula;

/// A formula of designer data, such as "30 + LVL * 10". It is parsed at its first use. One that is broken is logged
/// once and gives 0.
class Expression {
public:
    struct Arg {
        std::string_view key;
        double value = 0;
    };
    using Args = std::span<const Arg>;

    Expression();
    Expression(std::string text);
    Expression(const char* text);
    /// A copy has its own argument values, initially 0.
    Expression(const Expression& other);
    Expression(Expression&&) noexcept;
    Expression& operator=(const Expression& other);
    Expression& operator=(Expression&&) noexcept;
    virtual ~Expression();

    const std::string& Formula() const { return formula; }
    void SetFormula(std::string text);
    bool IsDefined() const { return !formula.empty(); }

    /// Evaluates the formula. An omitted argument keeps its value from the previous evaluation, initially 0.
    double Evaluate(std::initializer_list<Arg> arguments = {}) const { return Evaluate(Args(arguments)); }
    double Evaluate(Args arguments) const;
    /// Evaluates the formula, converts the result to float and rounds half to even.
    int EvaluateToInt(std::initializer_list<Arg> arguments = {}) const { return EvaluateToInt(Args(arguments)); }
    int EvaluateToInt(Args arguments) const;

    bool GotArgument(std::string_view name) const;
    std::vector<std::string_view> GetArguments() const;

    friend bool operator==(const Expression& a, const Expression& b) { return a.formula == b.formula; }

protected:
    /// Returns default arguments, which those of the call override.
    virtual Args SavedArguments() const { return {}; }

private:
    const ParsedFormula* Parsed() const;

    std::string formula;
    mutable std::unique_ptr<ParsedFormula> parsed;
    mutable bool isBroken = false;
};

/// In data files a formula is its text, or a plain number.
const char* FromValue(Expression& expression, const Engine::Value& value);
Engine::Value ToValue(const Expression& expression);

/// A formula with stored arguments, which those of the call override.
class ExpressionSavedArgs final : public Expression {
public:
    using Expression::Expression;

    void Save(std::string key, double value);

    /// In data files: { "formula": "L * 2", "arguments": { "L": 5 } }, or just the formula.
    friend const char* FromValue(ExpressionSavedArgs& expression, const Engine::Value& value);
    friend Engine::Value ToValue(const ExpressionSavedArgs& expression);

private:
    Args SavedArguments() const override { return arguments; }

    std::vector<std::shared_ptr<const std::string>> keys;
    std::vector<Arg> arguments;
};

}  // namespace Tolvar::SDK
