/*
 * Holds a single value, for which the load takes the whole text instead of going line by line.
 */
#pragma once
// The address of the players' forum.
#include "client/base/data/CDataBehaviour_Text.h"

class CForumData final : public CDataBehaviour_Text {
public:
    CForumData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "ForumSetting"; }
    size_t Count() const override { return !forumURL.empty(); }

    const std::string& ForumURL() const { return forumURL; }  // a web address or nothing
    bool LoadDataFromTextResource(std::string_view text) override;

private:
    // The load above calls neither this nor ReadLine; the base demands them.
    void Clear() override {}
    void ReadLine(std::string_view) override {}

    std::string forumURL;
};
