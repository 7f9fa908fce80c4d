#pragma once

#include "core/data/StringHashed.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class AchievementData;

/// A window that looks back at the player's game: the town's name and a list of figures.
class UITownFigures final : public WindowBase {
public:
    static void Describe(TypeBuilder<UITownFigures>& type);

    enum class Source { Days, People, Entities, Achievement };
    struct Figure {
        static void Describe(TypeBuilder<Figure>& type);

        /// Returns the text to show. A count that has stopped at its last goal gets a plus sign.
        std::string Text() const;

        Ref<Label> label = {};
        Source source = Source::Days;
        std::vector<StringHashed> categories = {};  // of Entities: which are counted
        Ref<AchievementData> achievement = {};      // of Achievement: whose steps are shown
    };

private:
    void OnOpen() override;

    Ref<Label> townName;
    std::vector<Figure> figures;
};

}  // namespace Tolvar::SDK
