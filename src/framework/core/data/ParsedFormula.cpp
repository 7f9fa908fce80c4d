/*
 * Compiles a formula into a tree once, so that it can be evaluated repeatedly with different
 * arguments. Parse splits the text at its weakest operator and recurses into the parts until
 * ParseAtom meets a number, name, call or bracket token. Add stores the results in flat arrays,
 * where nodes refer to each other by index. Evaluate walks the tree from the root, reads argument
 * values from `cells`, and hands functions to Call. Callers fill the cells before evaluating; a
 * cell that was never set counts as 0.
 */
#include "core/data/ParsedFormula.h"

#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

namespace {

// In the order in which an atom is compared with them: "ceiling" before "ceil".
enum class Function {
    Sqrt,
    Abs,
    Ln,
    Lg,
    Floor,
    Ceiling,
    Round,
    Sin,
    Cos,
    Tan,
    Asin,
    Acos,
    Atan2,
    Atan,
    Min,
    Max,
    Rnd,
    Lerp,
    IfElse,
    Mod,
    Compar,
    Equals
};
struct NamedFunction {
    std::string_view name;
    Function function;
};
// Names are matched as prefixes and the first match wins, so a longer name must precede one that
// it begins with. With "atan" first, "atan2" would never be reached.
constexpr std::array<NamedFunction, 23> Functions{
    {{"sqrt", Function::Sqrt},     {"abs", Function::Abs},       {"ln", Function::Ln},
     {"lg", Function::Lg},         {"floor", Function::Floor},   {"ceiling", Function::Ceiling},
     {"ceil", Function::Ceiling},  {"round", Function::Round},   {"sin", Function::Sin},
     {"cos", Function::Cos},       {"tan", Function::Tan},       {"asin", Function::Asin},
     {"acos", Function::Acos},     {"atan2", Function::Atan2},   {"atan", Function::Atan},
     {"min", Function::Min},       {"max", Function::Max},       {"rnd", Function::Rnd},
     {"lerp", Function::Lerp},     {"ifelse", Function::IfElse}, {"mod", Function::Mod},
     {"compar", Function::Compar}, {"equals", Function::Equals}}};

struct NamedNumber {
    std::string_view name;
    double value;
};
constexpr std::array<NamedNumber, 2> Constants{{{"PI", std::numbers::pi}, {"e", std::numbers::e}}};

// The atom must not be empty. Setting bit 0x20 folds ASCII capitals to small letters, and "§" is
// compared as a string because it takes more than one byte in UTF-8.
bool BeginsAName(std::string_view atom) {
    const char first = static_cast<char>(atom[0] | 0x20);
    return (first >= 'a' && first <= 'z') || atom[0] == '$' || atom.starts_with("§");
}

// With a second argument, rounds to a multiple of it: floor(17, 5) is 5 * floor(3.4) = 15. A
// second argument of 0 gives NaN.
double ToMultiple(double (*toWhole)(double), const double* values, int count) {
    return count > 1 ? values[1] * toWhole(values[0] / values[1]) : toWhole(values[0]);
}

}  // namespace

// Each formula owns a generator, started from a draw of the shared one, and rnd advances it during
// evaluation.
ParsedFormula::ParsedFormula(std::string_view text) : random(Random::Shared().Next()) {
    // It marks the tokens that Parse makes. One in the text could refer to the brackets around it, without end.
    if (text.find('&') != std::string_view::npos) throw std::invalid_argument("Can't parse substitude token");
    root = Parse(std::string(text));
}

// Pairs of brackets become tokens such as "&3;", so that the operators inside them don't count.
int ParsedFormula::Parse(std::string text) {
    text = Utf8::Trim(text);
    // The leftmost bracket is replaced together with everything up to its partner: "2*(a+1)"
    // becomes "2*&0;" and brackets[0] holds "a+1". Inner brackets stay in the stored text and get
    // their own tokens when it is parsed.
    for (size_t open; (open = text.find('(')) != std::string::npos;) {
        size_t close = open + 1;
        for (int depth = 1; close < text.size(); ++close) {
            depth += text[close] == '(' ? 1 : text[close] == ')' ? -1 : 0;
            if (depth == 0) break;
        }
        // Rejects a bracket without a partner and also an empty pair, so a call needs something
        // between its parentheses.
        if (close >= text.size() || close == open + 1) throw std::invalid_argument("Bracket not closed!");
        brackets.push_back(text.substr(open + 1, close - open - 1));
        text.replace(open, close - open + 1, "&" + std::to_string(brackets.size() - 1) + ";");
    }
    struct Operator {
        char sign;
        Kind kind;
    };
    // The first operator found becomes the top of this subtree, so the weakest comes first. Sum
    // must precede difference: "9-4+3" splits into (9-4)+3 = 8, whereas splitting at the minus
    // first would give 9-(4+3) = 2. Likewise "8/4*2" is (8/4)*2 = 4.
    for (const Operator& next : {Operator{',', Kind::List}, Operator{'+', Kind::Sum}, Operator{'-', Kind::Difference},
                                 Operator{'*', Kind::Product}, Operator{'/', Kind::Quotient}}) {
        if (text.find(next.sign) != std::string::npos) return ParseParts(next.kind, text, next.sign);
    }
    // Splitting at the first sign groups powers to the right: 2^3^2 is 2^9 = 512.
    if (const size_t power = text.find('^'); power != std::string::npos) {
        const int base = Parse(text.substr(0, power));
        return Add({Kind::Power}, {base, Parse(text.substr(power + 1))});
    }
    return ParseAtom(text);
}

int ParsedFormula::ParseParts(Kind kind, std::string_view text, char separator) {
    std::vector<int> operands;
    bool isFirst = true;
    // The bound includes text.size(), so a separator at the end still yields a last, empty part.
    for (size_t start = 0; start <= text.size(); isFirst = false) {
        const size_t end = std::min(text.find(separator, start), text.size());
        const std::string_view part = Utf8::Trim(text.substr(start, end - start));
        start = end + 1;
        // An empty factor is parsed too, which makes ParseAtom throw: "a*" is an error. Empty
        // parts of other operators are dropped, except a leading one below.
        if (!part.empty() || kind == Kind::Product) {
            operands.push_back(Parse(std::string(part)));
        } else if (isFirst && kind == Kind::Difference) {
            // A leading minus subtracts from 0, so "-3" is 0-3.
            operands.push_back(Add({Kind::Number, 0, 0, 0, 0}));
        } else if (isFirst && kind == Kind::Quotient) {
            // A leading slash divides 1, so "/4" is 0.25.
            operands.push_back(Add({Kind::Number, 0, 0, 0, 1}));
        }
    }
    return Add({kind}, operands);
}

int ParsedFormula::ParseAtom(std::string_view atom) {
    for (const auto& [name, function] : Functions) {
        if (!atom.starts_with(name)) continue;
        const int argument = Parse(std::string(atom.substr(name.size())));
        // The reference is taken after Parse, which may have reallocated `nodes`, and must not be
        // used after another Add.
        Node& list = nodes[static_cast<size_t>(argument)];
        if (list.kind != Kind::List) return Add({Kind::Function, static_cast<int>(function)}, {argument});
        // The items of a list are the arguments, so the list turns into the call.
        list.kind = Kind::Function;
        list.index = static_cast<int>(function);
        return argument;
    }
    for (const NamedNumber& constant : Constants) {
        if (atom.starts_with(constant.name)) return Add({Kind::Number, 0, 0, 0, constant.value});
    }
    const size_t mark = atom.find('&');
    const size_t end = atom.find(';', 2);
    if (mark != std::string_view::npos && end != std::string_view::npos) {
        const auto index = ParseInteger<size_t>(atom.substr(mark + 1, end - mark - 1));
        if (!index || *index >= brackets.size()) throw std::invalid_argument("Can't parse substitude token");
        // Parse takes its text by value, so it keeps its own copy while nested brackets make
        // `brackets` grow.
        return Parse(brackets[*index]);
    }
    if (const auto number = ParseDouble(atom)) return Add({Kind::Number, 0, 0, 0, *number});
    if (atom.empty() || atom.find(' ') != std::string_view::npos || !BeginsAName(atom)) {
        throw std::invalid_argument("Reached unexpected end within the parsing tree. Expression: " + std::string(atom));
    }
    // A repeated name shares one cell, so "x*x" needs x set once. Nodes hold the cell's position,
    // so cells must not be reordered or removed.
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i].name == atom) return Add({Kind::Argument, static_cast<int>(i)});
    }
    cells.push_back({std::string(atom)});
    return Add({Kind::Argument, static_cast<int>(cells.size()) - 1});
}

// Operands must be parsed before this call. Their own children are then already stored, and this
// node's children form one unbroken run from `first`.
int ParsedFormula::Add(Node node, const std::vector<int>& operands) {
    node.first = static_cast<int>(children.size());
    node.count = static_cast<int>(operands.size());
    children.insert(children.end(), operands.begin(), operands.end());
    nodes.push_back(node);
    return static_cast<int>(nodes.size()) - 1;
}

double ParsedFormula::Evaluate(int index) {
    const Node& node = nodes[static_cast<size_t>(index)];
    if (node.kind == Kind::Number) return node.number;
    if (node.kind == Kind::Argument) return cells[static_cast<size_t>(node.index)].value;
    if (node.kind == Kind::Function) return Call(node);
    const int* operands = children.data() + node.first;
    // A list such as "," has no items left, and operands[0] must not be read then.
    if (node.count == 0) return 0;
    double result = Evaluate(operands[0]);
    switch (node.kind) {
        case Kind::Sum:
            for (int i = 1; i < node.count; ++i) result += Evaluate(operands[i]);
            break;
        case Kind::Difference:
            for (int i = 1; i < node.count; ++i) result -= Evaluate(operands[i]);
            break;
        case Kind::Product:
            for (int i = 1; i < node.count; ++i) result *= Evaluate(operands[i]);
            break;
        case Kind::Quotient:
            // Multiplies by the reciprocal. Dividing by 0 throws nothing: 8/0 gives infinity and
            // 0/0 gives NaN.
            for (int i = 1; i < node.count; ++i) result *= 1 / Evaluate(operands[i]);
            break;
        case Kind::Power:
            return std::pow(result, Evaluate(operands[1]));
        default:
            break;  // the value of a list is that of its first item
    }
    return result;
}

double ParsedFormula::Call(const Node& node) {
    // No function reads more than four arguments; further ones are only counted.
    std::array<double, 4> p{};
    // Arguments are evaluated before the function is chosen, so both branches of ifelse run,
    // including any rnd in them. Missing ones stay 0, which makes min(5) return 0.
    for (int i = 0; i < node.count && i < 4; ++i) {
        p[static_cast<size_t>(i)] = Evaluate(children[static_cast<size_t>(node.first + i)]);
    }
    const int count = node.count;
    constexpr auto floor = [](double value) { return std::floor(value); };
    constexpr auto ceiling = [](double value) { return std::ceil(value); };
    // In the default rounding mode halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes
    // 4.
    constexpr auto round = [](double value) { return std::nearbyint(value); };
    switch (static_cast<Function>(node.index)) {
        case Function::Sqrt:
            return std::sqrt(p[0]);
        case Function::Abs:
            return std::abs(p[0]);
        case Function::Ln:
            return std::log(p[0]);
        case Function::Lg:
            return std::log10(p[0]);
        case Function::Floor:
            return ToMultiple(floor, p.data(), count);
        case Function::Ceiling:
            return ToMultiple(ceiling, p.data(), count);
        case Function::Round:
            return ToMultiple(round, p.data(), count);
        case Function::Sin:
            return std::sin(p[0]);
        case Function::Cos:
            return std::cos(p[0]);
        case Function::Tan:
            return std::tan(p[0]);
        case Function::Asin:
            return std::asin(p[0]);
        case Function::Acos:
            return std::acos(p[0]);
        case Function::Atan2:
            return std::atan2(p[0], p[1]);
        case Function::Atan:
            return std::atan(p[0]);
        case Function::Min:
            return std::min(p[0], p[1]);
        case Function::Max:
            return std::max(p[0], p[1]);
        case Function::Rnd: {
            const double share = random.UnitBelowOne();
            // With a share of 0.5, rnd(10) gives 5 and rnd(4, 10) gives 7. Other counts return the
            // share itself.
            return count == 1 ? share * p[0] : count == 2 ? p[0] + share * (p[1] - p[0]) : share;
        }
        case Function::Lerp:
            // The third argument isn't clamped: lerp(10, 20, 1.5) is 25.
            return count >= 3 ? p[0] + (p[1] - p[0]) * p[2] : 0;
        case Function::IfElse: {
            // One or three arguments test the first for being nonzero, two or four test the first
            // two for equality, both with a tolerance of 0.5. So ifelse(0.4, 7, 8) is 8, and
            // ifelse(3, 3.2, 7, 8) is 7.
            const bool isTrue = count == 1 || count == 3 ? std::abs(p[0]) >= 0.5 : std::abs(p[0] - p[1]) < 0.5;
            if (count == 1 || count == 2) return isTrue ? 1 : 0;
            if (count == 3) return isTrue ? p[1] : p[2];
            return count != 4 ? 0 : isTrue ? p[2] : p[3];
        }
        case Function::Mod:
            // The result keeps the sign of the first argument: mod(-7, 3) is -1.
            return count == 2 ? std::fmod(p[0], p[1]) : 0;
        case Function::Compar:
            // The last argument is the result for "less", the third for the rest: compar(2, 5, 7,
            // 8) is 8.
            return count != 4 ? 0 : p[0] < p[1] ? p[3] : p[2];
        case Function::Equals:
            // Unlike ifelse, this compares exactly, so 0.1+0.2 doesn't equal 0.3.
            return count != 4 ? 0 : p[0] == p[1] ? p[2] : p[3];
    }
    return 0;
}

}  // namespace Tolvar::SDK
