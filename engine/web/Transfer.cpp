#include "engine/web/Transfer.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <openssl/crypto.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/resource/Files.h"

// What has come of an answer. A file has no name while it is written, so that only a whole one ever bears its
// own, and half a one goes with the program however that ends. Where the file system can't do so, it has
// another name meanwhile.
struct Transfer::Part {
    uint64_t size = 0, whole = 0;  // bytes; the server may not tell how many will come
    uint32_t checksum = 0;
    std::string version;  // by which the server knows whether the file is still the same
    std::FILE* file = nullptr;

    Part() = default;
    Part(const Part&) = delete;
    ~Part() {
        if (!file) return;
        std::fclose(file);
        if (!m_path.empty()) unlink(m_path.c_str());
    }

    float Progress() const {
        return whole == 0 ? 0 : std::min(1.0f, static_cast<float>(size) / static_cast<float>(whole));
    }
    // Both leave the reason in errno when they fail.
    bool Open(const std::string& path) {
        std::error_code ignored;
        const auto folder = std::filesystem::absolute(path, ignored).parent_path();
        std::filesystem::create_directories(folder, ignored);
        int descriptor = open(folder.c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, 0600);
        if (descriptor < 0) descriptor = mkstemp((m_path = path + ".XXXXXX").data());
        file = descriptor < 0 ? nullptr : fdopen(descriptor, "wb");
        return file;
    }
    bool Keep(const std::string& path) {
        // On disk before it has its name, or a power cut could leave an empty one.
        if (std::fflush(file) != 0 || fdatasync(fileno(file)) != 0) return false;
        if (!m_path.empty()) return std::rename(m_path.c_str(), path.c_str()) == 0;
        const std::string open = fmt::format("/proc/self/fd/{}", fileno(file));
        while (linkat(AT_FDCWD, open.c_str(), AT_FDCWD, path.c_str(), AT_SYMLINK_FOLLOW) != 0)
            // Another client may keep or remove the same file meanwhile.
            if (errno != EEXIST || (unlink(path.c_str()) != 0 && errno != ENOENT)) return false;
        return true;
    }

private:
    std::string m_path;
};

namespace {

using TransferPtr = std::shared_ptr<Transfer>;
using LinesPtr = std::shared_ptr<CURLSH>;
// The status of an answer that goes on where a part ends, and when the file has become shorter than that.
constexpr int kRest = 206, kBeyondEnd = 416;

// What is open to the servers, so that the next transfer needn't connect.
LinesPtr NewLines() {
    LinesPtr lines(curl_share_init(), curl_share_cleanup);
    curl_share_setopt(lines.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT);
    return lines;
}

// Names in addresses come from tables and may hold blanks and Chinese; what is escaped already stays.
std::string Printable(std::string_view address) {
    std::string escaped;
    for (const char c : address) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte > 0x20 && byte < 0x7F)
            escaped += c;
        else
            escaped += fmt::format("%{:02X}", byte);
    }
    return escaped;
}

// A transfer while it runs, with what libcurl needs for it.
class Running {
public:
    Running(TransferPtr transfer, LinesPtr lines)
        : m_transfer(std::move(transfer)), m_lines(std::move(lines)), m_curl(curl_easy_init()) {
        Transfer& t = *m_transfer;
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_SHARE, m_lines.get());
        Set(CURLOPT_URL, Printable(t.address).c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");  // an address from outside leads to no file of the player
        Set(CURLOPT_DEFAULT_PROTOCOL, "none");     // "Data/Item.Dat" names no host
        // Over HTTP/2 all files share one line, where a large one holds up what the player waits for.
        Set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
        Set(CURLOPT_NOSIGNAL, 1L);
        // A cancelled request would hold up all others until the system has given up looking for its host.
        Set(CURLOPT_QUICK_EXIT, 1L);
        Set(CURLOPT_USERAGENT, "world-client");
        const long patience = std::max(1L, std::lround(std::ceil(t.seconds)));
        Set(CURLOPT_CONNECTTIMEOUT, patience);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, patience);
        Set(
            CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t count, void* self) {
                return static_cast<Running*>(self)->Take({reinterpret_cast<uint8_t*>(bytes), count});
            });
        Set(CURLOPT_WRITEDATA, this);
        Set(
            CURLOPT_HEADERFUNCTION, +[](char* line, size_t, size_t count, void* self) {
                static_cast<Running*>(self)->TakeHeader({line, count});
                return count;
            });
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(
            CURLOPT_XFERINFOFUNCTION, +[](void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
                return static_cast<Running*>(self)->m_transfer->cancelled ? 1 : 0;
            });
        Set(CURLOPT_XFERINFODATA, this);
        Set(CURLOPT_ERRORBUFFER, m_error);
        if (t.headersOnly) Set(CURLOPT_NOBODY, 1L);
        if (t.posts) {
            Set(CURLOPT_POST, 1L);
            Set(CURLOPT_POSTFIELDS, t.body.data());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(t.body.size()));
            AddHeader("Content-Type: " + t.contentType);
            AddHeader("Expect:");
        }
        if (t.part) {
            Set(CURLOPT_RANGE, fmt::format("{}-", t.part->size).c_str());
            if (!t.part->version.empty()) AddHeader("If-Range: " + t.part->version);
        }
        Set(CURLOPT_HTTPHEADER, m_headers);
    }
    ~Running() {
        curl_easy_cleanup(m_curl);
        curl_slist_free_all(m_headers);
    }
    Running(const Running&) = delete;

    CURL* Handle() const { return m_curl; }
    const TransferPtr& Of() const { return m_transfer; }
    const LinesPtr& Lines() const { return m_lines; }

    void Finish(CURLcode code) {
        Transfer& t = *m_transfer;
        if (code == CURLE_OK && !m_part && !Begin()) code = CURLE_WRITE_ERROR;  // an empty answer
        // The rest of a file may come without a length of its own, and then seems whole wherever it ends.
        if (code == CURLE_OK && !t.headersOnly && m_part->size < m_part->whole) code = CURLE_PARTIAL_FILE;
        t.status = Status() == kRest ? 200 : Status();
        t.speed = Speed();
        if (t.cancelled)
            t.error = "cancelled";
        else if (code != CURLE_OK && t.error.empty()) {
            t.error = *m_error ? m_error : curl_easy_strerror(code);
            if (t.status < 400) BrokeOff();
        }
        if (t.status == 404)
            t.error = "404 Not Found";
        else if (t.status >= 400)
            t.error = t.statusLine;
        if (t.status == kBeyondEnd) t.status = 0;  // as after a broken line: the next transfer begins anew
        t.hasOtherChecksum = t.error.empty() && t.checksum && t.checksum != m_part->checksum;
        if (t.hasOtherChecksum)
            t.error = fmt::format("has the checksum {} instead of {}", m_part->checksum, t.checksum);
        if (t.error.empty() && !t.toFile.empty() && !m_part->Keep(t.toFile)) CantWrite();
        if (!t.error.empty()) t.data = {};  // the text of an error page is no answer
        t.progress = 1;
    }

private:
    template <class V>
    void Set(CURLoption option, V value) {
        curl_easy_setopt(m_curl, option, value);
    }

    void AddHeader(const std::string& line) { m_headers = curl_slist_append(m_headers, line.c_str()); }

    int Status() const {
        long status = 0;
        curl_easy_getinfo(m_curl, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }
    double Speed() const {
        curl_off_t size = 0, begun = 0, ended = 0;  // the latter in microseconds
        curl_easy_getinfo(m_curl, CURLINFO_SIZE_DOWNLOAD_T, &size);
        curl_easy_getinfo(m_curl, CURLINFO_STARTTRANSFER_TIME_T, &begun);
        curl_easy_getinfo(m_curl, CURLINFO_TOTAL_TIME_T, &ended);
        if (size < 2048) return 0;  // it came in one piece
        return 1e6 * static_cast<double>(size) / static_cast<double>(std::max<curl_off_t>(ended - begun, 1));
    }
    std::string Header(const char* name) const {
        const auto found = m_transfer->headers.find(name);
        return found == m_transfer->headers.end() ? std::string() : found->second;
    }

    // Who asks for the rest of a file may get all of it once more: it has changed, or the server knows no
    // parts.
    bool Begin() {
        Transfer& t = *m_transfer;
        if (t.part && Status() == kRest) {
            const auto part = std::exchange(t.part, nullptr);
            if (Header("content-range") !=
                fmt::format("bytes {}-{}/{}", part->size, part->whole - 1, part->whole))
                return false;  // and the next one begins anew
            m_part = part;
            return true;
        }
        if (Status() < 500) t.part = nullptr;  // else the server is out of order, and not the file
        m_part = std::make_shared<Transfer::Part>();
        curl_off_t length = 0;
        curl_easy_getinfo(m_curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        m_part->whole = static_cast<uint64_t>(std::max<curl_off_t>(length, 0));
        m_part->version = Header("etag");
        if (m_part->version.empty() || m_part->version.starts_with("W/"))  // which may mean other bytes
            m_part->version = Header("last-modified");
        if (!t.toFile.empty() && !m_part->Open(t.toFile)) CantWrite();
        return t.error.empty();
    }

    size_t Take(std::span<const uint8_t> bytes) {
        if (!m_part && !Begin()) return 0;
        Transfer& t = *m_transfer;
        m_part->size += bytes.size();
        t.size = std::max(m_part->size, m_part->whole);
        if (t.size > t.limit) {  // none of it is fetched when the server tells its size
            t.error = fmt::format("the answer is larger than {} bytes", t.limit);
            return 0;
        }
        t.size = m_part->size;
        t.progress = m_part->Progress();
        m_part->checksum = static_cast<uint32_t>(crc32_z(m_part->checksum, bytes.data(), bytes.size()));
        if (!m_part->file)
            t.data.insert(t.data.end(), bytes.begin(), bytes.end());
        else if (Files::FreeBytes(std::filesystem::path(t.toFile).parent_path()) < Files::leftToOthers / 2)
            t.error = "the disk has no room for it";
        else if (std::fwrite(bytes.data(), 1, bytes.size(), m_part->file) < bytes.size())
            CantWrite();
        return t.error.empty() ? bytes.size() : 0;
    }

    void CantWrite() {
        m_transfer->error = fmt::format("{} can't be written: {}", m_transfer->toFile, std::strerror(errno));
    }

    void BrokeOff() {
        m_transfer->status = 0;
        if (m_part && m_part->file && m_part->whole > 0) m_transfer->part = m_part;
    }

    void TakeHeader(std::string_view line) {
        Transfer& t = *m_transfer;
        if (line.starts_with("HTTP/")) {  // the answer after a redirection begins anew
            t.headers.clear();
            t.statusLine = Trim(line.substr(std::min(line.find(' '), line.size())));
        } else if (const auto colon = line.find(':'); colon != line.npos) {
            t.headers[Lower(line.substr(0, colon))] = Trim(line.substr(colon + 1));
        }
    }

    TransferPtr m_transfer;
    LinesPtr m_lines;
    CURL* m_curl;
    curl_slist* m_headers = nullptr;
    char m_error[CURL_ERROR_SIZE] = {};
    std::shared_ptr<Transfer::Part> m_part;  // none before the answer begins
};

// Otherwise OpenSSL clears up at exit, while the worker is still in it. Only its first call can tell it so.
[[maybe_unused]] const int g_sslStays = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

class Worker {
public:
    static Worker& Get() {
        static auto* worker = new Worker;  // its thread never ends
        return *worker;
    }

    void Start(TransferPtr transfer) {
        {
            const std::lock_guard guard(m_lock);
            m_starting.push_back(std::move(transfer));
        }
        Wake();
    }
    void Wake() { curl_multi_wakeup(m_multi); }

    std::vector<TransferPtr> TakeFinished() {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_finished, {});
    }

private:
    Worker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        m_lines = NewLines();
        std::thread([this] { Run(); }).detach();
    }

    void Run() {
        for (;;) {
            std::vector<TransferPtr> starting;
            {
                const std::lock_guard guard(m_lock);
                starting = std::exchange(m_starting, {});
            }
            for (auto& transfer : starting) {
                m_running.push_back(std::make_unique<Running>(std::move(transfer), m_lines));
                curl_multi_add_handle(m_multi, m_running.back()->Handle());
            }
            int count = 0;
            curl_multi_perform(m_multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(m_multi, &count))
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            for (size_t i = m_running.size(); i-- > 0;)
                if (m_running[i]->Of()->cancelled) End(m_running[i]->Handle(), CURLE_ABORTED_BY_CALLBACK);
            curl_multi_poll(m_multi, nullptr, 0, 60000, nullptr);
        }
    }

    void End(CURL* handle, CURLcode code) {
        curl_multi_remove_handle(m_multi, handle);
        const auto found = std::find_if(m_running.begin(), m_running.end(),
                                        [&](const auto& running) { return running->Handle() == handle; });
        const auto running = std::move(*found);
        m_running.erase(found);
        running->Finish(code);
        // After a change of the network all open lines are dead, and none of them looks it. So where one has
        // failed, nobody takes another one of them.
        const Transfer& t = *running->Of();
        if (t.status == 0 && !t.cancelled && running->Lines() == m_lines) m_lines = NewLines();
        const std::lock_guard guard(m_lock);
        m_finished.push_back(running->Of());
        running->Of()->errand.reset();
    }

    CURLM* m_multi;
    LinesPtr m_lines;
    std::mutex m_lock;
    std::vector<TransferPtr> m_starting, m_finished;
    std::vector<std::unique_ptr<Running>> m_running;
};

}  // namespace

static bool g_used = false;  // no thread for programs that ask for nothing

void Transfer::Start(TransferPtr transfer) {
    g_used = true;
    transfer->errand.emplace();
    if (transfer->part) {
        transfer->size = transfer->part->size;
        transfer->progress = transfer->part->Progress();
    }
    Worker::Get().Start(std::move(transfer));
}

void Transfer::Wake() { Worker::Get().Wake(); }

void Transfer::Deliver() {
    if (!g_used) return;
    for (const auto& transfer : Worker::Get().TakeFinished()) transfer->delivered = true;
}
