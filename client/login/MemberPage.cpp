/*
 * Builds the signed address of the member page and shows it. The player in the game and a packet
 * from the server are two sources for the same three values, account, id and server, and both end
 * in OpenPage, which logs an error and shows nothing while the settings are missing.
 */
#include "client/login/MemberPage.h"

#include <string>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/TMD5.h"
#include "client/base/ui/WebPage.h"
#include "client/chars/Cplayer.h"
#include "engine/core/Log.h"
#include "engine/resource/Config.h"

namespace {

void OpenPage(const std::string& account, int id, int server) {
    const std::string host = Config::Text("member.address"), salt = Config::Text("member.salt");
    if (!MemberPage::IsOffered()) {
        Log::Error("MemberPage", "member.address and member.salt are not set in client.json");
        return;
    }
    // The four values run together with the salt last: "ann", 7, 2 and salt "s" give "ann72s". The
    // account goes in unescaped here, unlike in the address.
    const std::string sign = TMD5::ToMD5(fmt::format("{}{}{}{}", account, id, server, salt));
    ShowWebPage(fmt::format("{}/zek/Mem_Gm.aspx?GameName={}&GameID={}&ServerID={}&Sign={}", host,
                            Web::Escape(account), id, server, sign),
                0);
}

}  // namespace

bool MemberPage::IsOffered() {
    return !Config::Text("member.address").empty() && !Config::Text("member.salt").empty();
}

void MemberPage::OpenForPlayer() {
    const auto player = QZ::InGamePlayer();
    OpenPage(player->m_strAccount, player->ID(), Manager<ServerSettings>()->DatabaseID());
}

void MemberPage::Open(PacketReader& in) {
    const int server = in.Read<uint8_t>(), id = in.Read<int32_t>();
    OpenPage(GTransWordsFunc::GetString(in.ReadText()), id, server);
}
