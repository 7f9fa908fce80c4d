#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/chance/Random.h"

namespace Tolvar::SDK {

/// A formula as a tree that evaluates without allocating, with a cell for each argument it names.
///
/// The operators, from lowest to highest precedence, are: , + - * / ^. Functions take their arguments in parentheses. A
/// name that begins with "e", "PI" or a function name is read as that constant or function.
class ParsedFormula {
public:
    /// Throws with the reason when the text is no formula.
    explicit ParsedFormula(std::string_view text);

    struct Cell {
        std::string name;
        double value = 0;
        bool isGiven = false;  // whether any evaluation has set the value
    };
    std::vector<Cell> cells;

    double Evaluate() { return Evaluate(root); }

private:
    enum class Kind : uint8_t { Number, Argument, List, Sum, Difference, Product, Quotient, Power, Function };
    struct Node {
        Kind kind;
        int index = 0;             // of the argument or the function
        int first = 0, count = 0;  // of the children
        double number = 0;
    };

    int Parse(std::string text);
    int ParseAtom(std::string_view atom);
    int ParseParts(Kind kind, std::string_view text, char separator);
    int Add(Node node, const std::vector<int>& operands = {});
    double Evaluate(int node);
    double Call(const Node& node);

    std::vector<std::string> brackets;
    std::vector<Node> nodes;
    std::vector<int> children;
    Random random;
    int root = 0;
};

}  // namespace Tolvar::SDK
