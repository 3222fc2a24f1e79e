#include "client/base/data/CForumData.h"

bool CForumData::LoadDataFromTextResource(std::string_view text) {
    text = Trim(text);
    // It will be opened in a browser: nothing but a web address may get there.
    const bool web = text.starts_with("https://") || text.starts_with("http://");
    const bool plain =
        std::all_of(text.begin(), text.end(), [](unsigned char c) { return c > ' ' && c != 127; });
    forumURL = web && plain ? text : std::string_view();
    return !forumURL.empty();
}
