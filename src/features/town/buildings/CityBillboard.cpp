/*
 * Keeps a town's name and passes each change on to the places that depend on it. Typed and saved
 * names go through the same cleaning, and an empty stored name stands for the default. A change
 * raises an event to which the billboard's lettering and the naming objective respond, while the
 * population window reads the name when it opens. The billboard view also fits the name to the
 * board and runs the rename dialog, whose text waits in a temporary field until the player
 * confirms.
 */
#include "town/buildings/CityBillboard.h"

#include <algorithm>
#include <ranges>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/text/Utf8.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/population/Population.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

// Counted in UTF-16 units. It is both the length from which a name with a space is broken and the
// width of the lines that SplitString fills.
constexpr size_t BillboardLineWidth = 8;

/// Returns `name` as bounded plain text, or an empty string if only spaces would remain.
std::string PlainCityName(std::string_view name) {
    // The repair comes first, so that the steps below work on well-formed UTF-8.
    std::string plain = Utf8::Repair(name);
    // The bytes of multi-byte characters are 0x80 or higher, so this can't split a letter. The
    // parameter has to be unsigned: as a signed `char`, those bytes would be negative and would be
    // erased as well.
    std::erase_if(plain, [](unsigned char c) { return c < ' ' || c == 0x7F; });
    // Cutting after the removal keeps control characters from using up the limit.
    plain = std::string(Utf8::Cut16(plain, 0, EntityCityBillboard::MaxNameLength));
    return plain.find_first_not_of(' ') != std::string::npos ? plain : std::string();
}

// Fills lines greedily and never cuts a word. The space after each word counts towards the line:
// with a width of 8, `New York City` puts `New` (4 with its space) and `York` (4 + 4 = 8, which
// still fits) on the first line, and `City` (9 + 4 = 13) on the second.
std::string SplitString(std::string_view words, size_t width) {
    std::string text;
    size_t lineLength = 0;
    for (const auto piece : std::views::split(words, ' ')) {
        const std::string_view word(piece.begin(), piece.end());
        if (lineLength + Utf8::Length16(word) > width) {
            text += "\r\n";
            lineLength = 0;
        }
        text.append(word).push_back(' ');
        lineLength += Utf8::Length16(word) + 1;
    }
    return text;
}

}  // namespace

// The entity ----------------------------------------------------------------------------------------------------------

Ref<EntityCityBillboard> EntityCityBillboard::OfPlayer() {
    return PlayerEntities::Current() ? PlayerEntities::Current()->FindFirst<EntityCityBillboard>() : nullptr;
}

// The default is looked up at each call, so it follows a change of language.
std::string EntityCityBillboard::CityName() const { return IsDefaultName() ? Language::Get("city_name") : cityName; }

void EntityCityBillboard::SetCityName(std::string_view name) {
    std::string plain = PlainCityName(name);
    // The old name stays and no event is raised, so a chosen name can't be turned back into the
    // default this way.
    if (plain.empty()) return;
    cityName = std::move(plain);
    OnNameChanged.Raise(cityName);
}

Shared<JsonObject> EntityCityBillboard::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    // Saves the field and not CityName(), or the default name in today's language would come back
    // as a chosen one.
    saved->Set("cityname", cityName);
    return saved;
}

void EntityCityBillboard::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    // Unlike SetCityName, this stores an empty result, which brings back the default. The event
    // then carries an empty string, so a listener that wants the name to display has to ask
    // CityName().
    cityName = PlainCityName(JSONHelper::Get<std::string>(saved, "cityname"));
    OnNameChanged.Raise(cityName);
}

// The view ------------------------------------------------------------------------------------------------------------

void CityBillboard::Describe(TypeBuilder<CityBillboard>& type) {
    type.Base<Component>()
        .Field("text", &CityBillboard::text)
        .Field("MaxCharacterSize", &CityBillboard::MaxCharacterSize)
        .Field("fontScale", &CityBillboard::fontScale)
        .Field("titleText", &CityBillboard::titleText)
        .Field("placeholderText", &CityBillboard::placeholderText)
        .Field("renameButton", &CityBillboard::renameButton)
        .Field("cancelButton", &CityBillboard::cancelButton);
}

void CityBillboard::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityCityBillboard*>(&entity);
    if (!owner) return;
    subscriptions.Add<&CityBillboard::OnTap>(entity.GetData<ComponentMapObjectData>()->OnSelectFirst, this);
    subscriptions.Add<&CityBillboard::SetNameForBillboard>(owner->OnNameChanged, this);
    // The name may have been set before this view subscribed, so it is shown once without an
    // event.
    SetNameForBillboard();
}

CityBillboard::Lettering CityBillboard::Arrange(const std::string& name, float maxCharacterSize) {
    const auto sizeFor = [&](float width, std::string_view letters) {
        // Shares the width among the letters up to the maximum. For a width of 0.8 and a maximum
        // of 0.25, 10 letters get 0.08 each, while 2 letters would get 0.4 and are held at 0.25.
        // The empty case avoids a division by zero.
        return letters.empty() ? maxCharacterSize
                               : std::min(width / static_cast<float>(Utf8::Length16(letters)), maxCharacterSize);
    };
    if (Utf8::Length16(name) < BillboardLineWidth || name.find(' ') == std::string::npos) {
        return {name, sizeFor(0.8f, name)};
    }
    std::string trimmed(Utf8::Trim(name));
    // The size follows from the length of the whole name, not of its longest line, so it has to be
    // taken before the breaks are added.
    const float size = sizeFor(0.95f, trimmed);
    if (std::ranges::count(trimmed, ' ') != 1) return {SplitString(trimmed, BillboardLineWidth), size};
    // A single space becomes the break wherever it stands: `Green Valley` has 12 units, so it gets
    // two lines and a size of about 0.079 if the maximum allows it.
    return {trimmed.replace(trimmed.find(' '), 1, "\r\n"), size};
}

void CityBillboard::SetNameForBillboard() {
    if (!owner || !text) return;
    const Lettering lettering = Arrange(owner->CityName(), MaxCharacterSize);
    // The name is the player's own text, so anything in it that looks like markup has to appear as
    // typed.
    text->SetMarkup(false);
    text->SetFontSize(lettering.characterSize * fontScale);
    text->SetText(lettering.text);
}

bool CityBillboard::OnTap(bool isOwner) {
    if (!isOwner) return true;
    // Without this, confirming an untouched input would apply the text of an earlier dialog. An
    // empty string is ignored by SetCityName.
    tempName.clear();
    const auto noteTyped = [this](const std::string& typed) { tempName = typed; };
    const auto rename = [this] {
        if (!owner) return;
        owner->SetCityName(tempName);
        constexpr size_t Longest = EntityCityBillboard::MaxNameLength;
        // SetCityName cuts its own copy, so `tempName` still has the length that was typed, and
        // 101 units bring up the message.
        if (Utf8::Length16(tempName) > Longest) {
            SoaringText::Show(Language::Get("name_cut", {std::to_string(Longest)}), 2.5f);
        }
    };
    GUIController::ShowDialog(
        Language::Get(titleText),
        {GUIController::AddTextInput(Language::Get(placeholderText), {this, noteTyped}),
         GUIController::AddButtonDefault(Language::Get(renameButton), {this, rename}),
         GUIController::AddButtonRed(Language::Get(cancelButton), {this, [this] { tempName.clear(); }}, {}, true)});
    return true;
}

// The objective -------------------------------------------------------------------------------------------------------

void CityBillboardRenamed::Describe(TypeBuilder<CityBillboardRenamed>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Behaviour/CityBillboard/CityRenamed")
        .Field("questName", &CityBillboardRenamed::questName)
        .Field("actionText", &CityBillboardRenamed::actionText);
}

bool CityBillboardRenamed::IsRenamed() {
    const Ref<EntityCityBillboard> billboard = EntityCityBillboard::OfPlayer();
    return !billboard || !billboard->IsDefaultName();
}

void CityBillboardRenamed::OnObjectiveStart() {
    if (IsRenamed()) return Complete();
    // IsRenamed is true without a billboard, so past the return above there is one to listen to.
    // The event is also raised on loading, perhaps with the default name, so the state is asked
    // again instead of being taken as met.
    Listen(EntityCityBillboard::OfPlayer()->OnNameChanged, [this] { ReportProgress(IsRenamed()); });
}

std::optional<QuestLogic::Info> CityBillboardRenamed::GetObjectivesInfo() {
    return Info{.Owner = this,
                .Text = Language::Get(questName),
                .progress = IsRenamed() ? 1.0 : 0.0,
                .Hint = Language::Get(actionText)};
}

void CityBillboardRenamed::Show() {
    if (const Ref<EntityCityBillboard> billboard = EntityCityBillboard::OfPlayer()) {
        ExShow::ShowObject(this, billboard->EntityData());
    }
}

// The hint ------------------------------------------------------------------------------------------------------------

void UIPopulationHint::Describe(TypeBuilder<UIPopulationHint>& type) {
    type.Base<WindowBase>()
        .Field("townName", &UIPopulationHint::townName)
        .Field("currentPopulationText", &UIPopulationHint::currentPopulationText)
        .Field("maxPopulationText", &UIPopulationHint::maxPopulationText)
        .Field("modes", &UIPopulationHint::modes);
}

void UIPopulationHint::OnOpen() {
    const Ref<EntityCityBillboard> billboard = EntityCityBillboard::OfPlayer();
    // Without a billboard only the name is hidden, and the population is still filled in.
    townName->GetObject().SetActive(static_cast<bool>(billboard));
    townName->SetMarkup(false);
    if (billboard) townName->SetText(billboard->CityName());

    const Population& population = *Population::Current();
    currentPopulationText->SetText(std::to_string(population.Value()));
    maxPopulationText->SetText(std::to_string(population.Limit()));
    // A population above the limit counts as full too: 50 of 50 and 52 of 50 give mode 1, and 49
    // of 50 gives mode 0.
    modes->SetMode(population.Value() >= population.Limit() ? 1 : 0);
    subscriptions.Add(GameCamera::OnPreClick, this, [this] { Close(); });
}

}  // namespace Tolvar::SDK
