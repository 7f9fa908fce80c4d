#pragma once

#include "core/enums/CustomEnum.h"

namespace Tolvar::SDK {

/// The names of analytics events. Parameters are unnamed unless their names are quoted below.
class StatEvent : public CustomEnum<StatEvent> {
public:
    using CustomEnum::CustomEnum;

    /// Parameters: "count" of unlocked areas, "scene".
    static constexpr EnumMember AREA_BUY{"AREA_BUY"};
    static constexpr EnumMember POST{"POST"};
    /// Parameter: the package's id.
    static constexpr EnumMember PAYMENT{"PAYMENT"};
    static constexpr EnumMember UP_REACHED{"UP_REACHED"};
    /// Parameter: upgrade name and level, joined by "_".
    static constexpr EnumMember UP_BOUGHT{"UP_BOUGHT"};
    /// The room events pass the room's name, joined by "_" with item, variant and lock type where these apply.
    static constexpr EnumMember ROOM_PICK{"ROOM_PICK"};
    static constexpr EnumMember ROOM_UNLOCK{"ROOM_UNLOCK"};
    static constexpr EnumMember ROOM_OPEN_FIRST{"ROOM_OPEN_FIRST"};
    static constexpr EnumMember ROOM_GIFT_1{"ROOM_GIFT_1"};
    static constexpr EnumMember ROOM_GIFT_2{"ROOM_GIFT_2"};
    static constexpr EnumMember ROOM_GIFT_3{"ROOM_GIFT_3"};
    /// Parameter: the payment tag.
    static constexpr EnumMember GEM{"GEM"};
    /// The banner and icon events pass the promotion's code.
    static constexpr EnumMember BANNER_SHOW{"BANNER_SHOW"};
    static constexpr EnumMember BANNER_STORE{"BANNER_STORE"};
    static constexpr EnumMember BANNER_INSTALL{"BANNER_INSTALL"};
    static constexpr EnumMember BANNER_GAME{"BANNER_GAME"};
    static constexpr EnumMember ICON_SHOW{"ICON_SHOW"};
    static constexpr EnumMember ICON_STORE{"ICON_STORE"};
    static constexpr EnumMember ICON_INSTALL{"ICON_INSTALL"};
    static constexpr EnumMember ICON_GAME{"ICON_GAME"};
    /// The load events and FIRST have no parameters.
    static constexpr EnumMember GAME_LOAD_MANUAL{"GAME_LOAD_MANUAL"};
    static constexpr EnumMember GAME_LOAD_AUTO{"GAME_LOAD_AUTO"};
    static constexpr EnumMember FIRST{"FIRST"};
    /// Parameter: none for a new session, "day" for a new day of play.
    static constexpr EnumMember LOGIN{"LOGIN"};
    /// Parameters: the ad tag, the network's name.
    static constexpr EnumMember AD{"AD"};
    static constexpr EnumMember AD_TRACK{"AD_TRACK"};
    static constexpr EnumMember AD_NO_TRACK{"AD_NO_TRACK"};
    /// Parameters: "ad_platform", "ad_source", "ad_format", "ad_unit_name", "value" (a double), "currency".
    static constexpr EnumMember REVENUE{"REVENUE"};
    /// The link events pass one named parameter for each key of the attribution data.
    static constexpr EnumMember DirectDeepLink{"DirectDeepLink", "DIRECT_DEEP_LINK"};
    static constexpr EnumMember DeferredDeepLink{"DeferredDeepLink", "DEFERRED_DEEP_LINK"};
    /// A generic event, whose own name is the first parameter.
    static constexpr EnumMember EVENT{"EVENT"};
    /// Parameter: the new level.
    static constexpr EnumMember LEVEL{"LEVEL"};
    static constexpr EnumMember PRELOAD{"PRELOAD", "PRELOAD_STARTED"};
    /// Parameter: the load time, such as "1.25s".
    static constexpr EnumMember PRELOAD_COMPLETED{"PRELOAD_COMPLETED"};

    static constexpr EnumMember Members[] = {AREA_BUY,
                                             POST,
                                             PAYMENT,
                                             UP_REACHED,
                                             UP_BOUGHT,
                                             ROOM_PICK,
                                             ROOM_UNLOCK,
                                             ROOM_OPEN_FIRST,
                                             ROOM_GIFT_1,
                                             ROOM_GIFT_2,
                                             ROOM_GIFT_3,
                                             GEM,
                                             BANNER_SHOW,
                                             BANNER_STORE,
                                             BANNER_INSTALL,
                                             BANNER_GAME,
                                             ICON_SHOW,
                                             ICON_STORE,
                                             ICON_INSTALL,
                                             ICON_GAME,
                                             GAME_LOAD_MANUAL,
                                             GAME_LOAD_AUTO,
                                             FIRST,
                                             LOGIN,
                                             AD,
                                             AD_TRACK,
                                             AD_NO_TRACK,
                                             REVENUE,
                                             DirectDeepLink,
                                             DeferredDeepLink,
                                             EVENT,
                                             LEVEL,
                                             PRELOAD,
                                             PRELOAD_COMPLETED};
};

/// The names of payment events, for Statistics::SetEventPayment.
class StatPurchaseEvent : public CustomEnum<StatPurchaseEvent> {
public:
    using CustomEnum::CustomEnum;

    static constexpr EnumMember inapp_valid{"inapp_valid"};
    static constexpr EnumMember ad_reward{"ad_reward"};

    static constexpr EnumMember Members[] = {inapp_valid, ad_reward};
};

}  // namespace Tolvar::SDK
