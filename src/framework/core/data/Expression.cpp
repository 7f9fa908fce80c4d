/*
 * Turns formula text into numbers and converts formulas to and from stored values. Evaluate parses
 * on demand, lets BeforeEvaluation supply defaults, applies the argument lists to the named cells
 * of the parsed formula, and then computes the result. The cells keep their values between calls
 * and change even in const methods, so one instance must not be evaluated on two threads at once.
 */
#include "core/data/Expression.h"

#include <algorithm>
#include <charconv>

#include "core/data/ParsedFormula.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {

// The special members are defined here because destroying `parsed` needs the complete
// ParsedFormula, which the header only declares.
Expression::Expression() = default;
Expression::Expression(std::string text) : formula(std::move(text)) {}
Expression::Expression(const char* text) : formula(text) {}
// Takes only the text. The copy parses it again at its first use, and so logs a broken formula
// once more.
Expression::Expression(const Expression& other) : formula(other.formula) {}
Expression::Expression(Expression&&) noexcept = default;
Expression& Expression::operator=(const Expression& other) { return *this = Expression(other); }
Expression& Expression::operator=(Expression&&) noexcept = default;
Expression::~Expression() = default;

void Expression::SetFormula(std::string text) {
    // The same text keeps the parsed formula and its argument values, and a broken formula isn't
    // logged again.
    if (text == formula) return;
    formula = std::move(text);
    parsed = nullptr;
    // Without this reset, a valid text set after a broken one would never be parsed.
    isBroken = false;
}

const ParsedFormula* Expression::Parsed() const {
    // An empty formula gives null without a log entry, so it evaluates to 0 silently.
    if (parsed || isBroken || formula.empty()) return parsed.get();
    try {
        parsed = std::make_unique<ParsedFormula>(formula);
    } catch (const std::exception& error) {
        isBroken = true;
        Log::Error("The formula \"{}\" gives 0: {}", formula, error.what());
    }
    return parsed.get();
}

void Expression::Apply(Args arguments) const {
    if (Parsed() == nullptr) return;
    for (const Arg& argument : arguments) {
        // Goes through all cells without stopping at a match. An argument that the formula doesn't
        // use is ignored, and of two with the same key the later one wins.
        for (ParsedFormula::Cell& cell : parsed->cells) {
            if (cell.name != argument.key) continue;
            cell.value = argument.value;
            cell.isGiven = true;
        }
    }
}

double Expression::Evaluate(std::span<const Args> lists) const {
    if (Parsed() == nullptr) return 0;
    // Must run before the lists are applied, since whatever is applied last wins. Saved arguments
    // would otherwise override those of the call.
    BeforeEvaluation();
    for (const Args& arguments : lists) Apply(arguments);
    for (ParsedFormula::Cell& cell : parsed->cells) {
        // Marks the cell as given while testing it, so a missing argument is logged only at the
        // first evaluation after parsing. If "LVL" was 3 in the last call and is omitted now, it
        // stays 3 without a message.
        if (std::exchange(cell.isGiven, true)) continue;
        Log::Error("The formula \"{}\" isn't given \"{}\", which counts as 0", formula, cell.name);
    }
    return parsed->Evaluate();
}

int Expression::EvaluateToInt(std::span<const Args> lists) const { return NarrowThenRound(Evaluate(lists)); }

int Expression::EvaluateToInt(Args arguments) const { return NarrowThenRound(Evaluate(arguments)); }

// The views must not be used after SetFormula has replaced the text or the expression is gone.
std::vector<std::string_view> Expression::GetArguments() const {
    std::vector<std::string_view> names;
    if (Parsed() == nullptr) return names;
    for (const ParsedFormula::Cell& cell : parsed->cells) names.push_back(cell.name);
    return names;
}

bool Expression::GotArgument(std::string_view name) const {
    return Parsed() != nullptr &&
           std::ranges::find(parsed->cells, name, &ParsedFormula::Cell::name) != parsed->cells.end();
}

namespace {

std::string PlainDigits(double number) {
    // Tiny numbers need more room than the largest: 5e-324 takes 326 characters, which still fits.
    char digits[400];  // the largest double has 309
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::fixed).ptr;
    return {digits, end};
}

}  // namespace

const char* FromValue(Expression& expression, const Value& value) {
    // The result is null on success, else a description of what was expected. The expression is
    // unchanged in that case.
    if (!value.IsNone() && !value.IsNumber() && value.GetKind() != Value::Kind::Text) return "a formula";
    // In plain digits: formulas read 1E-05 as a difference.
    expression.SetFormula(value.IsNone()     ? ""
                          : value.IsNumber() ? PlainDigits(value.To<double>())
                                             : value.To<std::string>());
    return nullptr;
}

Value ToValue(const Expression& expression) { return expression.Formula(); }

const char* FromValue(ExpressionSavedArgs& expression, const Value& value) {
    // Clears the arguments of an earlier read, which would otherwise mix with the new ones.
    expression = {};
    const ValueMap* whole = value.Map();
    if (whole == nullptr) return FromValue(static_cast<Expression&>(expression), value);
    const ValueMap* arguments = whole->Get("arguments").Map();
    // The formula is set before the arguments are checked, so it may have changed even if the read
    // fails.
    if (FromValue(static_cast<Expression&>(expression), whole->Get("formula")) != nullptr || arguments == nullptr) {
        return "a formula, or a formula with its arguments";
    }
    for (const auto& [key, argument] : *arguments) {
        expression.SavedArguments.emplace_back(key.View(), argument.To<double>());
    }
    return nullptr;
}

Value ToValue(const ExpressionSavedArgs& expression) {
    // Without arguments the short form is written, which the other function reads back as a plain
    // formula.
    if (expression.SavedArguments.empty()) return expression.Formula();
    auto arguments = MakeShared<ValueMap>();
    for (const Expression::Arg& argument : expression.SavedArguments) arguments->Set(argument.key, argument.value);
    return MakeShared<ValueMap>(
        std::initializer_list<ValueMap::Member>{{"formula", expression.Formula()}, {"arguments", arguments}});
}

}  // namespace Tolvar::SDK
