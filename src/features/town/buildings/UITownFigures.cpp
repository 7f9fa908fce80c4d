/*
 * Fills a window with statistics when it opens. OnOpen sets the town's name from the billboard,
 * then asks each figure that has a label for its text. The text comes from the player, the
 * population, the entity registry or the achievements, according to the figure's source, and shows
 * the state at that moment.
 */
#include "town/buildings/UITownFigures.h"

#include "engine/canvas/Label.h"
#include "entities/population/Population.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "progression/achievements/AchievementManager.h"
#include "town/buildings/CityBillboard.h"

namespace Tolvar::SDK {

void UITownFigures::Describe(TypeBuilder<UITownFigures>& type) {
    type.Base<WindowBase>().Field("townName", &UITownFigures::townName).Field("figures", &UITownFigures::figures);
}

void UITownFigures::Figure::Describe(TypeBuilder<Figure>& type) {
    type.Field("label", &Figure::label)
        .Field("source", &Figure::source)
        .Field("categories", &Figure::categories)
        .Field("achievement", &Figure::achievement);
}

std::string UITownFigures::Figure::Text() const {
    switch (source) {
        case Source::Days:
            return std::to_string(Player::Current()->DaysPlayed() + 1);  // The player counts from 0.
        case Source::People:
            return std::to_string(Population::Current()->Value());
        case Source::Entities: {
            size_t count = 0;
            // The sizes are summed per category, so a category listed twice counts twice, and an
            // empty list gives 0.
            for (const StringHashed& category : categories)
                count += PlayerEntities::Current()->GetEntities(category.Hash()).size();
            return std::to_string(count);
        }
        case Source::Achievement: {
            const auto counted =
                achievement ? AchievementManager::Current()->GetAchievement(achievement->ID()) : nullptr;
            // A completed achievement with 50 steps reads "50+", an unfinished one at 12 reads
            // "12", and one that isn't set or found reads "0".
            return counted ? fmt::format("{}{}", counted->Steps(), counted->IsCompleted() ? "+" : "") : "0";
        }
    }
    return {};
}

void UITownFigures::OnOpen() {
    if (const Ref<EntityCityBillboard> billboard = EntityCityBillboard::OfPlayer()) {
        // With markup off, the name is shown literally even if it contains markup characters.
        townName->SetMarkup(false);
        townName->SetText(billboard->CityName());
    }
    for (const Figure& figure : figures) {
        if (figure.label) figure.label->SetText(figure.Text());
    }
}

}  // namespace Tolvar::SDK
