/*
 * Reads databases and their game servers from text and picks among them. RevServerIPList handles
 * the shipped and the downloaded text alike: a database line opens an entry, and the server lines
 * below it are added there. Entries for reviewers go to a list of their own, which
 * CurrentDBInfoList prefers when the client is newer than the version named in the text. The
 * lookups return pointers into these lists, which hold only until the list is read anew.
 */
#include "client/base/resources/CServerIPData.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gConst.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/resource/Resources.h"

namespace {

constexpr const char* kShipped = "Data/SERVER.INI";
constexpr int kNeverSelected = 95;
constexpr int kMostLines = 2000;
constexpr std::string_view kForReviewers = "<--", kVersion = "CurrentVersion:";

// `db` must be an element of `list` itself, not a copy, because the search runs from its address
// to the end. With the places 1, 2, 1 the third entry replaces the first.
bool IsReplaced(const CServerIPData::List& list, const COneDBInfo& db) {
    return std::any_of(&db + 1, list.data() + list.size(),
                       [&](const COneDBInfo& later) { return later.ShowIdx == db.ShowIdx; });
}

// "1[Name]7" begins a database: its place, its name and its number.
bool IsDatabase(std::string_view line) { return line.find('[') != line.npos && line.find(']') != line.npos; }

// Each cut leaves the rest of the line for the next step: "1[Name]7" gives place 1, then "Name",
// then number 7. What can't be read becomes 0 unless `strict` is set.
COneDBInfo ReadDatabase(std::string_view line, bool strict) {
    const auto place = ParseNumber<int>(g_Func::CutStrBeforeKey(line, "["));
    const std::string_view name = Trim(g_Func::CutStrBeforeKey(line, "]"));
    const auto number = ParseNumber<uint16_t>(line);
    if (strict && !(place && number)) throw std::invalid_argument("a database needs a place and a number");
    return {place.value_or(0), number.value_or(0), std::string(name), {}};
}

// "Name*address" adds a game server to the database above it.
void ReadServer(std::string_view line, COneDBInfo* database) {
    // A server line with no database above it is dropped.
    if (!database || line.find('*') == line.npos) return;
    const std::string_view name = Trim(g_Func::CutStrBeforeKey(line, "*"));
    database->AddGSIp(name, Trim(line));
}

// Reviewers connect with a client that is newer than the version named here.
bool IsOlderThanClient(std::string_view version) {
    // Has to be noted before the cuts below take the dot away. Without a dot the minor version is
    // 1, so "3" counts as 3.1. The major version decides first, and an equal version isn't older:
    // "3.4" is older than a client 3.5, but not than 3.4.
    const bool hasMinor = version.find('.') != version.npos;
    const int major = ParseNumber<int>(g_Func::CutStrBeforeKey(version, ".")).value_or(0);
    const int minor = hasMinor ? ParseNumber<int>(g_Func::CutStrBeforeKey(version, ".")).value_or(0) : 1;
    return std::pair(major, minor) < std::pair(gConst::C_Version, gConst::C_SubVersion);
}

// They are chosen by number, so only the first one of a number counts.
std::vector<const COneDBInfo*> CanSelect(const CServerIPData::List& list) {
    // Keeps the order of the list. Replacement is judged over the whole list, before the number is
    // looked at: if place 1 has number 7 and a later line gives place 1 to number 95, neither can
    // be selected.
    std::vector<const COneDBInfo*> databases;
    for (const COneDBInfo& db : list)
        if (db.ShowIdx >= 0 && db.DBNo != kNeverSelected && !IsReplaced(list, db) &&
            std::ranges::find(databases, db.DBNo, &COneDBInfo::DBNo) == databases.end())
            databases.push_back(&db);
    return databases;
}

// Null when nothing can be selected.
const COneDBInfo* Greatest(const CServerIPData::List& list) {
    const auto databases = CanSelect(list);
    const auto greatest = std::ranges::max_element(databases, {}, &COneDBInfo::DBNo);
    return greatest == databases.end() ? nullptr : *greatest;
}

}  // namespace

// The address is the key: one that is already there is refused even under another name, and so is
// an empty one.
bool COneDBInfo::AddGSIp(std::string_view name, std::string_view address) {
    const bool known = std::ranges::any_of(GSIpList, [&](const GSInfo& gs) { return gs.IPAddr == address; });
    if (address.empty() || known) return false;
    GSIpList.push_back({std::string(name), std::string(address)});
    return true;
}

std::string COneDBInfo::GetOneRandomGSIp() const {
    // Without this the range below would run from 0 to -1.
    if (GSIpList.empty()) return {};
    return GSIpList[RandomInt(0, static_cast<int>(GSIpList.size()) - 1)].IPAddr;
}

void CServerIPData::OnCreate() {
    if (const auto text = Resources::Text(kShipped))
        RevServerIPList(*text, m_tLocalDBList);
    else
        Log::Warning(kShipped, "is missing");
}

bool CServerIPData::DoLoadFromDownload(const COneDownloadRec& record) {
    // Filled aside, so that a refused text doesn't touch the list in use.
    List list;
    RevServerIPList(record.PureText(), list);
    if (list.empty()) return false;  // something else than a list; the former one stays
    m_tDnlDBList = std::move(list);
    return true;
}

// Ordinary entries go to `list`, those for reviewers to m_tReviewDBList whichever list is passed.
// The version line must stand before the reviewers' entries, as it decides whether they are read
// and clears those read earlier.
void CServerIPData::RevServerIPList(std::string_view text, List& list) {
    COneDBInfo *database = nullptr, *reviewed = nullptr;  // what the next game servers belong to
    const auto readLine = [&](std::string_view line) {
        // Tested before remarks are cut off, so the marker counts even behind "//".
        const bool forReviewers = line.find(kForReviewers) != line.npos;
        if (forReviewers && line.find(kVersion) != line.npos) {
            m_forReviewer = IsOlderThanClient(g_Func::CutStrAfterKey(line, kVersion));
            m_tReviewDBList.clear();
            // The entry it pointed to went with the cleared list.
            reviewed = nullptr;
        } else if (forReviewers) {
            if (!m_forReviewer) return;
            line = g_Func::CutStrAfterKey(line, kForReviewers);
            if (!IsDatabase(line)) return ReadServer(line, reviewed);
            // ReadDatabase may throw on the next line. Servers that follow a bad entry must then
            // not end up in the database before it.
            reviewed = nullptr;
            reviewed = &m_tReviewDBList.emplace_back(ReadDatabase(line, /*strict=*/true));
        } else {
            // Cut first, so that brackets in a remark don't open a database.
            line = g_Func::CutStrBeforeKey(line, "//");
            if (!IsDatabase(line)) return ReadServer(line, database);
            // Adding may move the entries, so the pointer is taken afresh from each new one.
            database = &list.emplace_back(ReadDatabase(line, /*strict=*/false));
        }
    };
    text = FirstLines(text, kMostLines);
    for (int number = 1; !text.empty(); ++number) {
        const std::string_view line = NextLine(text);
        // Each line is run by itself, with its number in the label for the log.
        Log::Guard(fmt::format("{}:{}", MyDownloadFileName(), number), [&] { readLine(line); });
    }
}

const CServerIPData::List& CServerIPData::Known() const {
    return QZ::IsDeveLocalGSIp() ? m_tLocalDBList : m_tDnlDBList;
}

// The developers' switch to local addresses outranks the reviewers' list.
const CServerIPData::List& CServerIPData::CurrentDBInfoList() const {
    return m_forReviewer && !QZ::IsDeveLocalGSIp() ? m_tReviewDBList : Known();
}

std::vector<const COneDBInfo*> CServerIPData::CanSelectDBs() const { return CanSelect(CurrentDBInfoList()); }

// Searches the ordinary list even while reviewers see their own. Unlike CanSelectDBs it also finds
// number 95, but no entry with a negative place or one that was replaced.
const COneDBInfo* CServerIPData::FindOneByDBNo(int number) const {
    const List& list = Known();
    const auto found = std::ranges::find_if(list, [&](const COneDBInfo& db) {
        return db.DBNo == number && db.ShowIdx >= 0 && !IsReplaced(list, db);
    });
    return found == list.end() ? nullptr : &*found;
}

// Goes by the ordinary list, too; the reviewers' counterpart is GetReviewerDB.
const COneDBInfo* CServerIPData::GetLastCanSelect() const { return Greatest(Known()); }
const COneDBInfo* CServerIPData::GetReviewerDB() const { return Greatest(m_tReviewDBList); }
