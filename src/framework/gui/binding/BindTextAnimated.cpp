#include "gui/binding/BindTextAnimated.h"

#include <fmt/format.h>

#include "core/data/StringUtils.h"
#include "engine/text/Utf8.h"
#include "engine/time/Time.h"
#include "gui/texts/SpriteText.h"

namespace Tolvar::SDK {

namespace {

/// A text with markup, split into characters so that any range of them can be written with balanced tags.
class TaggedText {
public:
    /// Parsing stops at unbalanced markup. The rest still counts towards Length, but Extract omits it. The name
    /// of an icon from `iconCatalogue`, which may be null, counts as one character.
    TaggedText(std::string_view text, const EmojiData* iconCatalogue) : icons(iconCatalogue) {
        size_t position = 0;
        while (position < text.size()) {
            if (text[position] != '<') {
                AddPart(text, position);
            } else if (!ReadTag(text, position)) {
                break;
            }
        }
        for (; position < text.size(); ++length) Utf8::Next(text, position);
    }

    int Length() const { return length; }

    /// Returns the characters from `from` up to, but not including, `to`. Inside a colour tag, `tint` is repeated so
    /// that it overrides the text's own colours.
    std::string Extract(int from, int to, const std::string& tint = {}) const {
        std::string result;
        for (const PartInfo& part : parts) {
            const int first = std::max(from - part.offset, 0);
            const int last = std::min(to - part.offset, static_cast<int>(part.characters.size()));
            if (first >= last) continue;
            result += part.tagsBegin;
            if (!tint.empty()) result += "<color=#" + tint + ">";
            for (int i = first; i < last; ++i) result += part.characters[static_cast<size_t>(i)];
            if (!tint.empty()) result += "</color>";
            result += part.tagsEnd;
        }
        return result;
    }

private:
    struct TagInfo {
        std::string_view tag, fullText;
    };
    /// A run of characters under the same tags.
    struct PartInfo {
        int offset = 0;
        std::vector<std::string_view> characters;
        std::string tagsBegin, tagsEnd;
    };

    void AddPart(std::string_view text, size_t& position) {
        PartInfo& part = parts.emplace_back();
        part.offset = length;
        for (const TagInfo& tag : open) {
            part.tagsBegin += tag.fullText;
            part.tagsEnd.insert(0, fmt::format("</{}>", tag.tag));
        }
        for (; position < text.size() && text[position] != '<'; ++length) {
            const size_t begin = position;
            if (const Emoji* icon = icons != nullptr ? icons->FindAtStart(text.substr(position)) : nullptr) {
                position += icon->name.size();
            } else {
                Utf8::Next(text, position);
            }
            part.characters.push_back(text.substr(begin, position - begin));
        }
    }

    bool ReadTag(std::string_view text, size_t& position) {
        const size_t end = text.find('>', position);
        if (end == std::string_view::npos) return false;
        const std::string_view fullText = text.substr(position, end + 1 - position);
        const bool isClosing = fullText[1] == '/';
        std::string_view name = fullText.substr(isClosing ? 2 : 1);
        name = name.substr(0, name.find_first_of("=>"));
        if (!isClosing) {
            open.push_back({name, fullText});
        } else if (!open.empty() && open.back().tag == name) {
            open.pop_back();
        } else {
            return false;
        }
        position = end + 1;
        return true;
    }

    const EmojiData* icons;
    std::vector<PartInfo> parts;
    std::vector<TagInfo> open;
    int length = 0;
};

std::string HexWithAlpha(Color color, float alpha) {
    return fmt::format("{}{:02X}", StringUtils::ColorDigits(color), ToColor8(color.WithAlpha(alpha)).a);
}

// The untyped rest is included but transparent, so that the lines don't wrap differently at each step.
std::string TypingFrame(const TaggedText& text, int typed, int trailLength, Color color) {
    std::string frame = text.Extract(0, typed);
    for (int k = 0; k < trailLength; ++k) {
        const float alpha = 1 - static_cast<float>(k + 1) / static_cast<float>(trailLength + 1);
        frame += text.Extract(typed + k, typed + k + 1, HexWithAlpha(color, alpha));
    }
    return frame + text.Extract(typed + trailLength, text.Length(), HexWithAlpha(color, 0));
}

}  // namespace

void BindTextAnimated::Describe(TypeBuilder<BindTextAnimated>& type) {
    type.Base<BindText>()
        .Field("tickDelay", &BindTextAnimated::tickDelay)
        .Field("trailLength", &BindTextAnimated::trailLength)
        .Operation("Skip", &BindTextAnimated::Skip)
        .Property("AnimationFinished", &BindTextAnimated::AnimationFinished);
}

void BindTextAnimated::Render() {
    if (IsActiveAndEnabled()) return Restart(routine, TypeOut(Value()));
    BindText::Render();
    AnimationFinished.SetValue(true);
}

Routine<> BindTextAnimated::TypeOut(std::string text) {
    AnimationFinished.SetValue(false);
    skip = false;
    target->SetText("");
    co_await Frame();

    const Ref<SpriteText> withIcons = Cast<SpriteText>(target);
    const TaggedText tagged(text, withIcons ? withIcons->Catalogue().Get() : nullptr);
    double nextStep = Time::Now() + tickDelay;
    for (int typed = 1 - trailLength; typed <= tagged.Length() && target; ++typed) {
        target->SetText(TypingFrame(tagged, typed, trailLength, target->GetColor()));
        if (skip) break;
        while (Time::Now() < nextStep) co_await Frame();
        nextStep += tickDelay;
    }
    if (target) target->SetText(text);
    AnimationFinished.SetValue(true);
}

}  // namespace Tolvar::SDK
