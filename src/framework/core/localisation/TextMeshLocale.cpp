/*
 * Looks up a key, formats its arguments and writes the result to a WorldLabel. Localize stores key
 * and arguments, and OnEnable subscribes through the base class; both end in Rewrite, as does a
 * language change while enabled.
 */
#include "core/localisation/TextMeshLocale.h"

#include <deque>

#include "core/localisation/Language.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Format.h"

namespace Tolvar::SDK {

void TextMeshLocale::Describe(TypeBuilder<TextMeshLocale>& type) {
    type.Name("Tolvar.SDK.TextMeshLocale")
        .Base<Component>()
        .Field("tag", &TextMeshLocale::tag)
        .Field("data", &TextMeshLocale::data)
        .Field("text", &TextMeshLocale::text);
}

void TextMeshLocale::Localize(std::string newTag, std::vector<Value> arguments) {
    tag = std::move(newTag);
    data = std::move(arguments);
    Rewrite();
}

void TextMeshLocale::OnEnable() {
    LanguageReciever::OnEnable();
    // The language may have changed while this was disabled and not subscribed.
    Rewrite();
}

void TextMeshLocale::Rewrite() {
    if (!text) text = GetObject().FindBelow<WorldLabel>();
    if (tag.empty() || !text) return;
    // An empty argument list isn't the same as none: it still goes through Format.
    if (!data) return text->SetText(Language::Get(tag));
    // A deque keeps its elements in place as it grows at the end; a vector could move them and
    // break those references.
    std::deque<std::string> strings;  // the arguments only refer to them
    std::vector<FormatArgument> arguments;
    for (const Value& value : *data) {
        // Numbers and times keep their type so that a format such as N0 can apply to them.
        switch (value.GetKind()) {
            case Value::Kind::Integer:
                arguments.emplace_back(value.To<int64_t>());
                break;
            case Value::Kind::Unsigned:
                arguments.emplace_back(value.To<uint64_t>());
                break;
            case Value::Kind::Float:
                arguments.emplace_back(value.To<float>());
                break;
            case Value::Kind::Double:
                arguments.emplace_back(value.To<double>());
                break;
            case Value::Kind::Time:
                arguments.emplace_back(value.To<DateTime>());
                break;
            default:
                arguments.emplace_back(strings.emplace_back(value.To<std::string>()));
        }
    }
    text->SetText(Format(Language::Get(tag), arguments));
}

}  // namespace Tolvar::SDK
