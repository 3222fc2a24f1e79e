#pragma once
// The whole client against the servers of the sample world, as in a tour but without pictures.
//
//   ASSERT_TRUE(Enter("rich"));
//   Give(Me(), 33001, 5);
//   EXPECT_TRUE(Follow("tap Btn_Bag\nuntil shown Form_Bag"));
#include <gmock/gmock.h>

#include "tests/engine/TestFolder.h"
#include "tests/sample/PackedWorld.h"
#include "tour/program/Playthrough.h"

class WorldTest : public testing::Test, protected Playthrough {
protected:
    explicit WorldTest(const std::string& world = BuildPath("world")) : Playthrough(world) {}

    // True when every step held.
    bool Follow(const std::string& script) { return Play(m_scripts.Write("script.txt", script)); }
    bool Enter(const std::string& account = "demo") { return Play(Way(account)); }
    bool EnterOther(const std::string& account) { return Follow("other follow \"" + Way(account) + "\""); }

private:
    static std::string Way(const std::string& account) {
        return ProjectPath("tour/ways/" + account + ".txt");
    }

    TestFolder m_scripts;
};
