#pragma once

#include <optional>

#include "engine/events/Event.h"
#include "itemgui/lootboxes/LootboxData.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// One opened box. It is never saved, because its items go to the inventory at the moment it is opened.
class Lootbox final : public Counted {
public:
    /// The box owns these items, so a window may change their counts.
    ItemList Reward, BonusReward;
    int ParentId = -1;  // the id of the record
    LootboxFigure MajorCharacter, MinorCharacter;
    std::string CharacterTag;  // the language key of the character's line
    LootboxLevel Level = LootboxLevel::Normal;
    std::string DoubleRewardTag;
    bool IsBonusAllowed = false;
};

/// A lootbox whose items have been given, and how to show it.
struct LootboxOpening {
    Shared<Lootbox> lootbox;
    bool inQueue = false;  // wait until other windows have closed
    bool playDropEffect = true;
    /// Runs when the player has collected the box.
    Action<> onCollected = {};
};

/// Gives the items of lootboxes and announces them to the lootbox window.
class LootboxController {
public:
    static StaticEvent<const LootboxOpening&> OnOpen;

    struct Options {
        std::optional<LootboxLevel> level = {};  // by default the record's
        LootboxFigure majorCharacter = {}, minorCharacter = {};
        std::string characterTag = {};
        int ownerId = -1;  // the entity record whose character presents the box
        ProcessMethod addMethod = ProcessMethod::NoCheck;
        ItemList presetReward = {};  // if not empty, replaces the generated reward
        bool inQueue = false, playDropEffect = true;
        Action<> onCollected = {};
        bool imitate = false;  // only show the reward, because the caller gives it
    };

    /// Returns false if there is no such record or the items don't fit. Without a window, the items drop on the
    /// screen and the box counts as collected at once.
    static bool TryOpen(int lootboxId, const Options& options);
    static bool TryOpen(const LootboxOpening& opening, ProcessMethod addMethod, bool imitate);

    static void SetReward(Lootbox& lootbox, const LootboxRecord& record, const ItemList& presetReward);
    /// With `imitate`, gives only the bonus reward and always returns true.
    static bool GiveReward(const Lootbox& lootbox, ProcessMethod addMethod, bool imitate);
    /// Returns the rewards of the generator's next premade task, which is used up, or else of a random task.
    static ItemList GenerateReward(int generator);
    static std::string GetLootboxName(int lootboxId);
};

/// Collects the options for opening a lootbox: `LootboxBuilder(id).SetOpenInQueue(true).TryOpen()`.
class LootboxBuilder {
public:
    explicit LootboxBuilder(int lootboxId);

    // The last of these calls that names a character wins.
    LootboxBuilder& SetOwnerId(int ownerId) { return SetMajorCharacter(LootboxData::GetCharacter(ownerId)); }
    LootboxBuilder& SetMajorCharacter(const LootboxFigure& character);
    LootboxBuilder& SetMinorCharacter(const LootboxFigure& character);

    LootboxBuilder& SetCharacterTag(std::string tag) { return Set(opening.lootbox->CharacterTag, std::move(tag)); }
    LootboxBuilder& SetLevel(LootboxLevel level) { return Set(opening.lootbox->Level, level); }
    LootboxBuilder& SetAddMethod(ProcessMethod method) { return Set(addMethod, method); }
    LootboxBuilder& SetPresetReward(ItemList items) { return Set(presetReward, std::move(items)); }
    LootboxBuilder& SetOpenInQueue(bool inQueue) { return Set(opening.inQueue, inQueue); }
    LootboxBuilder& SetPlayDropEffect(bool play) { return Set(opening.playDropEffect, play); }
    LootboxBuilder& SetCollectedCallback(Action<> callback) { return Set(opening.onCollected, std::move(callback)); }
    LootboxBuilder& SetImitate(bool onlyShow) { return Set(imitate, onlyShow); }

    /// See LootboxController::TryOpen.
    bool TryOpen();

private:
    template<class T>
    LootboxBuilder& Set(T& option, T value) {
        option = std::move(value);
        return *this;
    }

    const LootboxRecord* lootboxRecord;
    LootboxOpening opening{MakeShared<Lootbox>()};
    ProcessMethod addMethod = ProcessMethod::NoCheck;
    ItemList presetReward;
    bool imitate = false;
};

}  // namespace Tolvar::SDK
