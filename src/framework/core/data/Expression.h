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
        Arg() = default;
        Arg(std::string_view name, double number) : key(name), value(number) {}

        std::string key;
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
    double Evaluate(Args arguments) const { return Evaluate(std::span<const Args>(&arguments, 1)); }
    /// Evaluates the formula with several argument lists. Later lists override earlier ones.
    double Evaluate(std::span<const Args> lists) const;
    template<class... More>
    double Evaluate(Args first, Args second, const More&... more) const {
        const Args lists[] = {first, second, more...};
        return Evaluate(std::span<const Args>(lists));
    }
    /// Evaluates the formula, converts the result to float and rounds half to even.
    int EvaluateToInt(std::initializer_list<Arg> arguments = {}) const { return EvaluateToInt(Args(arguments)); }
    int EvaluateToInt(Args arguments) const;
    int EvaluateToInt(std::span<const Args> lists) const;
    template<class... More>
    int EvaluateToInt(Args first, Args second, const More&... more) const {
        const Args lists[] = {first, second, more...};
        return EvaluateToInt(std::span<const Args>(lists));
    }

    bool GotArgument(std::string_view name) const;
    std::vector<std::string_view> GetArguments() const;

    friend bool operator==(const Expression& a, const Expression& b) { return a.formula == b.formula; }

protected:
    /// Called before the arguments of the call are applied. Overrides may supply defaults through Apply.
    virtual void BeforeEvaluation() const {}
    void Apply(Args arguments) const;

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

    std::vector<Arg> SavedArguments;

    /// In data files: { "formula": "L * 2", "arguments": { "L": 5 } }, or just the formula.
    friend const char* FromValue(ExpressionSavedArgs& expression, const Engine::Value& value);
    friend Engine::Value ToValue(const ExpressionSavedArgs& expression);

private:
    void BeforeEvaluation() const override { Apply(SavedArguments); }
};

}  // namespace Tolvar::SDK
