#include <gtest/gtest.h>

#include "game/content/TestShippedContent.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/Room.h"

namespace Tolvar::SDK {
namespace {

TEST(RoomsContent, EveryRoomCanBeFinishedAndDrawsIntoItsOwnSlots) {
    TestShippedContent content;
    ASSERT_FALSE(RoomDatabase::Instance()->Entries().empty());
    EXPECT_FALSE(content.Get().GetObject().FindOrAdd<InteriorController>().LaunchPadTest());
    for (const Ref<RoomData>& data : RoomDatabase::Instance()->Entries()) {
        SCOPED_TRACE(data->Name());
        for (const RoomItem& item : data->Items) {
            for (const ItemVariant& variant : item.variants) {
                for (const ItemPart& part : variant.parts)
                    EXPECT_EQ(std::ranges::count(data->GetFullPartList(item.name), part.slot), 1) << part.image;
            }
        }
        const auto room = MakeShared<Room>(data);
        room->SetUnlock(true);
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
