/*
 * Wraps a Transfer, which the worker thread runs, as a request for the main thread, and keeps
 * bundles as files in a cache folder. While a transfer runs, only its atomic `progress` and
 * `cancelled` cross between the threads; its answer shows once BeginFrame has had it marked as
 * delivered. A bundle's file name is made from address, version and checksum, so whether it is
 * held is just a question of whether the file exists. The set of known names serves to find the
 * other versions of a bundle. That set, the ids and the list of opened pages have no lock, so all
 * this belongs on one thread.
 */
#include "engine/web/WebRequest.h"

#include <openssl/evp.h>
#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/resource/Files.h"
#include "engine/web/Transfer.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kForm = "application/x-www-form-urlencoded";

// KnownFiles deletes whatever lacks this in its name, so changing it throws away all bundles that
// players hold.
constexpr const char* kEnding = ".bundle";

// Bundles on disk are named after their version and checksum, so that none outlives a forged list.
fs::path CacheFolder() { return fs::path(Files::CacheFolder()) / "bundles"; }

// With which the names of all versions begin. A checksum tells that a file is the same one when the server
// has moved; without one, another server may have another file of that name.
std::string CacheName(std::string_view address, bool hasChecksum) {
    const std::string_view place = hasChecksum ? LastPart(address) : address;
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(place.data(), place.size(), digest, &size, EVP_sha256(), nullptr);
    std::string name;
    // Half of the SHA-256 gives 32 hex digits for any address. As all are equally long, none is
    // the beginning of a longer one, which DropVersions relies on when it compares beginnings.
    for (unsigned i = 0; i < 16; ++i) name += fmt::format("{:02x}", digest[i]);
    return name;
}

// On a disk that is nearly full, the bundles that nobody has used for longest go, or those that only came to
// fill it would stay for ever. Where that isn't enough, they stay.
void MakeRoom() {
    const std::string folder = CacheFolder().string();
    // Clearing starts at `leftToOthers` but goes on to twice that, so that a little new data
    // doesn't bring it about again at once.
    const uint64_t wanted = 2 * Files::leftToOthers;
    uint64_t room = Files::FreeBytes(folder);
    if (room > Files::leftToOthers) return;
    std::vector<std::pair<fs::file_time_type, fs::path>> files;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folder, error)) {
        files.emplace_back(entry.last_write_time(error), entry.path());
        room += entry.file_size(error);
    }
    // `room` is now what would be free if all bundles went. Say `leftToOthers` is 1 GB: with 0.6
    // GB free and 1 GB of bundles, 1.6 is less than 2, and deleting them would gain too little.
    // With 3 GB of bundles the oldest go until 2 GB are free.
    if (room < wanted) return;
    std::ranges::sort(files);
    for (const auto& [lastUse, file] : files)
        if (Files::FreeBytes(folder) < wanted) fs::remove(file, error);
}

// The files of all bundles that were ever kept there, also of those that are gone. The folder may hold
// thousands, so it is listed only once.
std::set<std::string>& KnownFiles() {
    static std::set<std::string> names;
    static fs::path listed;
    // `listed` is empty at first, so the first call reads the folder, and later ones do so only
    // when the cache has moved. MakeRoom thus runs at the same rare moments.
    if (const fs::path folder = CacheFolder(); listed != folder) {
        listed = folder;
        names.clear();
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(folder, error)) {
            const std::string name = entry.path().filename().string();
            // The ending may stand in the middle: a file that was left half written under its
            // other name has six more characters after it. It is listed like the rest, so
            // DropVersions can remove it.
            if (name.find(kEnding) == name.npos)
                fs::remove(entry, error);  // an earlier client has named it, and nobody would find it again
            else
                names.insert(name);
        }
        MakeRoom();
    }
    return names;
}

// Version 3 with the checksum 123456 gives 32 hex digits and then "-3-123456.bundle". A new
// checksum for the same version is therefore another file, and is fetched.
std::string NameOf(std::string_view address, int version, uint32_t checksum) {
    return fmt::format("{}-{}-{}{}", CacheName(address, checksum != 0), version, checksum, kEnding);
}

// Looks under both kinds of name, as the bundle may have been kept once with a checksum and once
// without. The set is sorted, so names with the same beginning stand together from `lower_bound`
// on. Only files are removed, not names: the iterator stays valid, and removing a missing file
// later is no error.
void DropVersions(std::string_view address, const std::string& butNot) {
    std::error_code error;
    const auto& known = KnownFiles();
    for (const std::string& name : {CacheName(address, true), CacheName(address, false)})
        for (auto file = known.lower_bound(name); file != known.end() && file->starts_with(name); ++file)
            if (*file != butNot) fs::remove(CacheFolder() / *file, error);
}

// A held bundle never starts its transfer, which then only carries address and checksum; its
// answer stays the empty one. Otherwise the worker shares the transfer, so it may outlive the
// request.
class Request final : public WebRequest {
public:
    explicit Request(std::shared_ptr<Transfer> transfer) : m_transfer(std::move(transfer)) {
        Transfer::Start(m_transfer);
    }
    // A bundle, which is on disk already or will be.
    Request(std::shared_ptr<Transfer> transfer, std::string bundle, bool held)
        : m_transfer(std::move(transfer)), m_bundleFile(std::move(bundle)), m_held(held) {
        if (!held) Transfer::Start(m_transfer);
    }
    ~Request() override { Cancel(); }

    // A cancelled request is done at once, without waiting for the worker. Should the transfer
    // have finished just before, Error still says "cancelled".
    bool Done() const override { return m_held || m_cancelled || m_transfer->delivered; }
    float Progress() const override { return Done() ? 1 : m_transfer->progress.load(); }
    const std::string& Error() const override {
        static const std::string cancelled = "cancelled";
        return m_cancelled ? cancelled : Answer().error;
    }
    bool HasOtherChecksum() const override { return Answer().hasOtherChecksum; }
    int Status() const override { return m_held ? 200 : Answer().status; }
    std::string Header(std::string_view name) const override {
        const auto found = Answer().headers.find(Lower(name));
        return found == Answer().headers.end() ? std::string() : found->second;
    }
    uint64_t Size() const override { return Answer().size; }
    double Speed() const override { return Answer().speed; }
    const Bytes& Data() const override { return Answer().data; }
    std::string Text() const override { return {Data().begin(), Data().end()}; }

    BundlePtr TakeBundle() override {
        // Before the end this gives null without setting `m_opened`, so a later call can still
        // open the bundle.
        if (m_opened || !Done() || !Error().empty()) return m_bundle;
        m_opened = true;
        const bool isCached = !m_bundleFile.empty();
        // Older versions go only now that the new one has come without error; after a failed fetch
        // they are still there.
        if (isCached && !m_held)
            DropVersions(m_transfer->address, fs::path(m_bundleFile).filename().string());
        // Without a file the bytes are given away here, so don't count on Data, Text or a first
        // GetTexture afterwards.
        m_bundle = isCached ? Bundle::OpenFile(m_bundleFile, m_transfer->checksum)
                            : Bundle::Open(std::move(m_transfer->data), m_transfer->address);
        if (m_bundle && !m_bundle->IsWhole()) {
            Log::Warning(m_transfer->address, "can't be used");
            m_bundle = nullptr;
        }
        std::error_code ignored;  // the folder may be one that can only be read
        if (isCached && m_bundle)
            fs::last_write_time(m_bundleFile, fs::file_time_type::clock::now(), ignored);  // see MakeRoom
        else if (isCached)
            Files::Remove(m_bundleFile);  // or it would never be fetched again
        return m_bundle;
    }
    // Decoded at the first call and kept. As long as Decode gives none, each call tries again.
    TexturePtr GetTexture() const override {
        if (!m_texture && !Data().empty()) m_texture = Texture::Decode(Data(), m_transfer->address);
        return m_texture;
    }

    void Cancel() override {
        if (Done()) return;
        m_cancelled = true;
        // Must come before Wake: the worker may sleep for up to 60 seconds, and looks at the flag
        // when it wakes.
        m_transfer->cancelled = true;
        Transfer::Wake();
    }
    uint64_t Id() const override { return m_id; }
    // Handed over rather than copied, so that no two transfers write on into the same file. Before
    // delivery the part still belongs to the worker, and the next request begins anew.
    std::shared_ptr<Transfer::Part> TakePart() const {
        return m_transfer->delivered ? std::exchange(m_transfer->part, nullptr) : nullptr;
    }

private:
    // Until delivery the worker may be writing these fields, so readers get an empty answer
    // instead.
    const Transfer& Answer() const {
        static const Transfer none;
        return m_transfer->delivered ? *m_transfer : none;
    }
    static uint64_t NextId() {
        static uint64_t last = 0;
        return ++last;
    }

    const std::shared_ptr<Transfer> m_transfer;
    const std::string m_bundleFile;
    const bool m_held = false;
    const uint64_t m_id = NextId();
    bool m_cancelled = false, m_opened = false;
    BundlePtr m_bundle;
    mutable TexturePtr m_texture;
};

// Doesn't start anything, so callers can still set `posts` or `headersOnly`; after Start nobody
// may.
std::shared_ptr<Transfer> Ask(std::string address, WebRequest::Options options) {
    auto transfer = std::make_shared<Transfer>();
    transfer->address = std::move(address);
    transfer->seconds = options.seconds;
    transfer->limit = options.limit;
    transfer->checksum = options.checksum;
    transfer->toFile = std::move(options.toFile);
    if (options.former && !transfer->toFile.empty())
        transfer->part = static_cast<Request&>(*options.former).TakePart();
    transfer->contentType = options.contentType.empty() ? kForm : std::move(options.contentType);
    return transfer;
}

std::shared_ptr<Transfer> AskPost(std::string address, std::string body, WebRequest::Options options) {
    auto transfer = Ask(std::move(address), std::move(options));
    transfer->posts = true;
    transfer->body = std::move(body);
    return transfer;
}

}  // namespace

WebRequestPtr WebRequest::Get(std::string address, Options options) {
    return std::make_shared<Request>(Ask(std::move(address), std::move(options)));
}

WebRequestPtr WebRequest::Head(std::string address) {
    auto transfer = Ask(std::move(address), {});
    transfer->headersOnly = true;
    return std::make_shared<Request>(std::move(transfer));
}

WebRequestPtr WebRequest::Post(std::string address, std::string body, Options options) {
    return std::make_shared<Request>(AskPost(std::move(address), std::move(body), std::move(options)));
}

// Makes no Request, whose destructor would cancel the transfer. The worker keeps it alive until it
// has finished.
void WebRequest::PostAndForget(std::string address, std::string body) {
    Transfer::Start(AskPost(std::move(address), std::move(body), {}));
}

WebRequestPtr WebRequest::GetBundle(std::string address, int version, Options options) {
    const std::string name = NameOf(address, version, options.checksum);
    const std::string file = (CacheFolder() / name).string();
    auto& known = KnownFiles();
    // Asked only after KnownFiles, which may just have deleted this file to make room. That it
    // exists is enough, as a fetched file gets its name only when it is whole and its checksum
    // fits.
    const bool held = Files::Exists(file);
    if (!held && !BundleCache::HasRoom()) {
        BundleCache::Drop(address);  // an older version would take up the room for ever
        return Get(std::move(address), std::move(options));
    }
    // Noted before the file exists, so that DropVersions finds it later in the same run. If the
    // fetch fails, the name without a file does no harm.
    known.insert(name);
    options.toFile = file;
    return std::make_shared<Request>(Ask(std::move(address), std::move(options)), file, held);
}

WebRequestPtr WebRequest::BundleOnDisk(std::string path, uint32_t checksum) {
    Options options;
    options.checksum = checksum;
    return std::make_shared<Request>(Ask(path, std::move(options)), path, /*held=*/true);
}

bool BundleCache::Ready() {
    std::error_code error;
    fs::create_directories(CacheFolder(), error);
    return !error;
}

// Warns only when room turns into no room: for yes, no, no, yes, no it logs at the second and the
// fifth call. Exactly `leftToOthers` counts as full, as in MakeRoom.
bool BundleCache::HasRoom() {
    const bool has = Ready() && Files::FreeBytes(CacheFolder()) > Files::leftToOthers;
    static bool had = true;
    if (!has && had)
        Log::Warning("cache", "the disk has no room: what is new comes from the server each time");
    return had = has;
}

// Asks the disk and not KnownFiles, whose names outlive their files.
bool BundleCache::Has(std::string_view address, int version, uint32_t checksum) {
    return Files::Exists((CacheFolder() / NameOf(address, version, checksum)).string());
}

void BundleCache::Drop(std::string_view address) { DropVersions(address, ""); }

// The folder itself goes, too; HasRoom makes it again before the next bundle is fetched.
bool BundleCache::Clear() {
    std::error_code error;
    fs::remove_all(CacheFolder(), error);
    return !error;
}

// Works byte by byte, so "a b&c" becomes "a%20b%26c". A percent sign is escaped as well: doing it
// twice turns "50%" into "50%25" and then "50%2525".
std::string Web::Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                           c == '-' || c == '_' || c == '.' || c == '~';
        if (plain)
            escaped += c;
        else
            escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return escaped;
}

// What the server calls it says nothing: some call every text a page.
bool Web::IsPage(std::string_view text) {
    constexpr std::string_view kStarts[] = {"<!doctype", "<!--",  "<?xml",  "<html",
                                            "<head",     "<meta", "<script"};
    // Ten characters are enough for the longest start, "<!doctype" with nine, and spare lowering a
    // large text. A longer one added to the list would never match.
    const std::string start = Lower(Trim(text).substr(0, 10));
    return std::ranges::any_of(kStarts, [&](std::string_view tag) { return start.starts_with(tag); });
}

bool Web::OpenInBrowser(std::string_view address) {
    const bool strange =
        std::any_of(address.begin(), address.end(), [](unsigned char c) { return c <= 0x20 || c == 0x7F; });
    // As the address must begin with its scheme, the program can't take it for an option.
    if (strange || !(address.starts_with("http://") || address.starts_with("https://"))) {
        Log::Error("browser", "only web addresses are opened");
        return false;
    }
    // Nobody taps so fast, but a server may send page after page.
    constexpr size_t kMostAtOnce = 5;
    constexpr std::chrono::seconds kAtOnce{10};
    static std::deque<std::chrono::steady_clock::time_point> opened;
    const auto now = std::chrono::steady_clock::now();
    while (!opened.empty() && now - opened.front() > kAtOnce) opened.pop_front();
    // With pages opened at 0, 1, 2, 3 and 4 seconds, one at 9 is held back, while at 10.5 the
    // first has left the list and there is room again. This returns true although nothing opens;
    // false means a refused address or a browser that didn't start.
    if (opened.size() == kMostAtOnce) {
        Log::Warning("browser", "{} pages at once are enough; {} isn't opened", kMostAtOnce, address);
        return true;
    }
    opened.push_back(now);
    std::string program = "xdg-open", argument(address);
    // Goes to the program as one argument without a shell, so "&" in a query stays part of the
    // address.
    char* arguments[] = {program.data(), argument.data(), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);  // the browser must not hold our sockets
    pid_t child = 0;
    const int error = posix_spawnp(&child, program.c_str(), &files, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    if (error) {
        Log::Error("browser", "can't be started: {}", std::strerror(error));
        return false;
    }
    // Somebody must wait for the child, or it stays in the process table until we exit. Waiting
    // here would hold up the frame.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

bool Web::UsesMobileNetwork() {
    std::ifstream routes("/proc/net/route");
    std::string line, device, target;
    while (std::getline(routes, line) && std::istringstream(line) >> device >> target) {
        // The first line holds headings and is skipped by this test, too. The first default route
        // decides; without one, or when its device tells nothing, the answer is no.
        if (target != "00000000") continue;  // the way to everywhere else
        std::ifstream about("/sys/class/net/" + device + "/uevent");
        const std::string text{std::istreambuf_iterator<char>(about), {}};
        return text.find("DEVTYPE=wwan") != text.npos;
    }
    return false;
}

// Nothing else marks transfers as delivered, so without this call each frame a running request
// never gets its answer.
void Web::BeginFrame() { Transfer::Deliver(); }
