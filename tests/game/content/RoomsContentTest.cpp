/*
 * Checks the pictures and slots of each shipped room and then plays the room through on a Room
 * object, one stage at a time, until all are finished. The pictures are looked up as sprites in
 * the room's own atlases, so the asset folders are set before anything else is asked for.
 */
#include <gtest/gtest.h>

#include "game/content/TestShippedContent.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/Room.h"

namespace Tolvar::SDK {
namespace {

TEST(RoomsContent, EveryRoomCanBeFinishedAndDrawsIntoItsOwnSlots) {
    TestShippedContent content;
    // Folders are joined with ':'. The installed "delivery" folder is added behind the shipped one
    // before the first atlas is needed.
    Assets::SetFolders(ContentFolders::Shipped() + ':' + ContentFolders::Installed("delivery"));
    ASSERT_FALSE(RoomDatabase::Instance()->Entries().empty());
    EXPECT_FALSE(content.Get().GetObject().FindOrAdd<InteriorController>().LaunchPadTest());
    for (const Ref<RoomData>& data : RoomDatabase::Instance()->Entries()) {
        SCOPED_TRACE(data->AssetId());
        // One atlas with the picture is enough. A sprite's key is that of its atlas, then '#' and
        // the name.
        const auto hasPicture = [&](const std::string& name) {
            return std::ranges::any_of(data->AtlasReferences, [&](const AssetReferenceSpriteAtlas& reference) {
                return static_cast<bool>(Assets::Get<Sprite>(reference.Key() + '#' + name));
            });
        };
        for (const RoomItem& item : data->Items) {
            for (const ItemVariant& variant : item.variants) {
                // A variant may go without an icon, but each of its parts needs a picture.
                if (!variant.icon.empty()) EXPECT_TRUE(hasPicture(variant.icon)) << variant.icon;
                for (const ItemPart& part : variant.parts) {
                    // Exactly one: at 0 the item has no place for the part, at 2 the slot is
                    // listed twice.
                    EXPECT_EQ(std::ranges::count(data->GetFullPartList(item.name), part.slot), 1) << part.image;
                    EXPECT_TRUE(hasPicture(part.image)) << part.image;
                }
            }
        }
        const auto room = MakeShared<Room>(data);
        room->SetUnlock(true);
        // Each pass picks a variant for one stage, so as many passes as there are stages must
        // finish the room. If the next steps run out early, ASSERT ends the test before back() is
        // called on an empty list.
        for (size_t step = 0; step < data->stages.size(); ++step) {
            ASSERT_FALSE(room->GetNextSteps().empty());
            const RoomStage& stage = *room->GetNextSteps().back();
            for (const Shared<Item>& item : stage.price) EXPECT_TRUE(item->Data()) << stage.name;
            room->PickVariantInStage(stage, data->GetMinorUpgrade(stage.name));
        }
        EXPECT_EQ(room->GetFinishedCount(), std::ssize(data->stages));
    }
}

}  // namespace
}  // namespace Tolvar::SDK
