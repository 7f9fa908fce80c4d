/*
 * Lays out JSON in one pass over its characters, parses objects leniently, and empties nested
 * containers by mutual recursion between ClearNested and the two ClearRecursive overloads.
 */
#include "core/data/JsonFormatter.h"

#include "engine/text/JsonReader.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {

std::optional<std::string> JsonFormatter::prettyPrint(std::string_view json) {
    std::string text, open;  // `open` is the stack of opening brackets
    // Indents by two spaces for each bracket still open, so `open` must be updated before the
    // call.
    const auto startLine = [&] { text.append("\n").append(open.size() * 2, ' '); };
    char quote = 0;
    bool isEscaped = false;
    for (const char letter : json) {
        if (quote != 0) {
            text += letter;
            if (letter == quote && !isEscaped) quote = 0;
            // A backslash that is itself escaped doesn't escape the next letter: in "a\\" the
            // second backslash is plain text, and the quote after it ends the string.
            isEscaped = letter == '\\' && !isEscaped;
            continue;
        }
        const bool closes = letter == '}' || letter == ']';
        // This check also protects pop_back and back below, which need a bracket on the stack.
        if ((closes || letter == ',') && open.empty()) return std::nullopt;
        if (closes) {
            // Popping before the new line puts the closing bracket at the indentation of the line
            // that opened it.
            open.pop_back();
            startLine();
        }
        if (letter != ' ') text += letter;
        if (letter == '{' || letter == '[') {
            open += letter;
            startLine();
        } else if (letter == ':' || (letter == ',' && open.back() == '[')) {
            text += ' ';
        } else if (letter == ',') {
            startLine();
        } else if (letter == '"' || letter == '\'') {
            quote = letter;
        }
    }
    return text;
}

Shared<JsonObject> TryParseObject(std::string_view json) {
    try {
        return Json::ReadLeniently(json).To<Shared<JsonObject>>();
    } catch (const JsonError&) {
        return nullptr;
    }
}

std::string ToString(const JsonObject& object) {
    return JsonFormatter::prettyPrint(Json::Write(MakeShared<JsonObject>(object))).value_or("");
}

namespace {

void ClearNested(const Value& value) {
    if (JsonObject* object = value.Map()) ClearRecursive(*object);
    if (JsonArray* array = value.List()) ClearRecursive(*array);
}

}  // namespace

void ClearRecursive(JsonObject& object) {
    // Nested containers are emptied while the entries leading to them still exist. A container
    // must not contain itself, or the recursion wouldn't end.
    for (const auto& [name, value] : object) ClearNested(value);
    object.Clear();
}

void ClearRecursive(JsonArray& array) {
    for (const Value& value : array) ClearNested(value);
    array.clear();
}

}  // namespace Tolvar::SDK
