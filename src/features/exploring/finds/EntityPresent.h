#pragma once

#include <string>

#include "gathering/collectables/EntityGarbage.h"

namespace Tolvar::SDK {

/// A present that lies on the map. It may cost a video, and may be followed by an offer to double its drop.
class EntityPresent final : public EntityGarbage {
public:
    static void Describe(TypeBuilder<EntityPresent>& type);

    /// If this is set, `Collect` only starts the video and fails. The present collects itself once the video has been
    /// watched.
    bool OpenForAd() const { return openForAd; }

private:
    enum class Video { NotSeen, Running, Seen };

    bool TryCollect(bool forced) override;
    void OnVideoEnd(bool isWatched);
    void OfferDoubleReward() const;

    std::string doubleRewardTag;  // If it is empty, there is no offer.
    bool openForAd = false;
    std::string openForAdTag;

    Video video = Video::NotSeen;
};

}  // namespace Tolvar::SDK
