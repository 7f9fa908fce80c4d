/*
 * Checks how values in the profile's "remote" section are converted to the type asked for, and
 * when the default is returned instead. The section is filled before the component is created,
 * then cleared, loaded again and handed to a second component.
 */
#include "services/plugins/RemoteConfigData.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

TEST(RemoteConfigData, ReadsTypedValuesFromTheProfile) {
    TestServices test;
    PlayerData::Set("remote", Json::Read(R"({"yes": "yes", "on": " TRUE ", "off": "false", "count": " +30 ",
                                             "half": "1.5", "number": 4, "list": [1]})"));
    SceneObject& object = test.Create(R"({"type": "RemoteConfigData"})");
    const ProfileDictionary saved = test.Save();
    test.Load({});
    EXPECT_EQ(RemoteConfigData::GetRemoteString("yes", "none"), "none");

    test.Load(saved);
    EXPECT_FALSE(RemoteConfigData::GetRemoteBool("yes", false));
    // Spaces and letter case are ignored for booleans.
    EXPECT_TRUE(RemoteConfigData::GetRemoteBool("on", false));
    EXPECT_FALSE(RemoteConfigData::GetRemoteBool("off", true));
    EXPECT_EQ(RemoteConfigData::GetRemoteInt("count", -1), 30);
    // A fraction is not cut to 1; text that isn't a whole number gives the default.
    EXPECT_EQ(RemoteConfigData::GetRemoteInt("half", -1), -1);
    EXPECT_EQ(RemoteConfigData::GetRemoteString("number", ""), "4");
    // The key exists, so the default isn't used, but a list has no text form and gives an empty
    // string.
    EXPECT_EQ(RemoteConfigData::GetRemoteString("list", "none"), "");

    // A destroyed component frees the section for its successor.
    object.DestroyNow();
    RemoteConfigData::Reset();
    test.Create(R"({"type": "RemoteConfigData"})");
    EXPECT_EQ(RemoteConfigData::GetRemoteInt("count", -1), 30);
}

}  // namespace

}  // namespace Tolvar::SDK
