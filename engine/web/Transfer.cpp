#include "engine/web/Transfer.h"

#include <curl/curl.h>
#include <fcntl.h>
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

namespace {

using TransferPtr = std::shared_ptr<Transfer>;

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
    explicit Running(TransferPtr transfer) : m_transfer(std::move(transfer)), m_curl(curl_easy_init()) {
        Transfer& t = *m_transfer;
        std::string address = Printable(t.address);
        if (address.starts_with("file:")) address.resize(std::min(address.find('?'), address.size()));
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_URL, address.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https,file");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_DEFAULT_PROTOCOL, "none");  // "Data/Item.Dat" names no host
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
            CURLOPT_XFERINFOFUNCTION,
            +[](void* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
                const auto& transfer = static_cast<Running*>(self)->m_transfer;
                if (total > 0)
                    transfer->progress = std::min(1.0f, static_cast<float>(now) / static_cast<float>(total));
                return transfer->cancelled ? 1 : 0;
            });
        Set(CURLOPT_XFERINFODATA, this);
        Set(CURLOPT_ERRORBUFFER, m_error);
        if (t.headersOnly) Set(CURLOPT_NOBODY, 1L);
        if (t.posts) {
            Set(CURLOPT_POST, 1L);
            Set(CURLOPT_POSTFIELDS, t.body.data());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(t.body.size()));
            m_headers = curl_slist_append(nullptr, ("Content-Type: " + t.contentType).c_str());
            m_headers = curl_slist_append(m_headers, "Expect:");
            Set(CURLOPT_HTTPHEADER, m_headers);
        }
    }
    ~Running() {
        CloseFile();
        curl_easy_cleanup(m_curl);
        curl_slist_free_all(m_headers);
    }
    Running(const Running&) = delete;

    CURL* Handle() const { return m_curl; }
    const TransferPtr& Of() const { return m_transfer; }

    void Finish(CURLcode code) {
        Transfer& t = *m_transfer;
        long status = 0;
        curl_easy_getinfo(m_curl, CURLINFO_RESPONSE_CODE, &status);
        t.status = static_cast<int>(status);
        if (t.cancelled)
            t.error = "cancelled";
        else if (code == CURLE_FILE_COULDNT_READ_FILE)
            t.status = 404;
        else if (code != CURLE_OK && t.error.empty()) {
            t.error = *m_error ? m_error : curl_easy_strerror(code);
            if (t.status < 400) t.status = 0;  // it broke off
        } else if (t.status == 0)
            t.status = 200;  // a file
        if (t.status == 404)
            t.error = "404 Not Found";
        else if (t.status >= 400)
            t.error = t.statusLine;
        t.hasOtherChecksum = t.error.empty() && t.checksum && t.checksum != m_checksum;
        if (t.hasOtherChecksum)
            t.error = fmt::format("has the checksum {} instead of {}", m_checksum, t.checksum);
        if (t.error.empty() && !t.toFile.empty()) KeepFile();
        if (!t.error.empty()) t.data = {};  // the text of an error page is no answer
        t.size = m_taken;
        t.progress = 1;
    }

private:
    template <class V>
    void Set(CURLoption option, V value) {
        curl_easy_setopt(m_curl, option, value);
    }

    size_t Take(std::span<const uint8_t> bytes) {
        Transfer& t = *m_transfer;
        m_taken += bytes.size();
        if (m_taken > t.limit) {
            t.error = fmt::format("the answer is larger than {} bytes", t.limit);
            return 0;
        }
        m_checksum = static_cast<uint32_t>(crc32_z(m_checksum, bytes.data(), bytes.size()));
        if (t.toFile.empty()) {
            t.data.insert(t.data.end(), bytes.begin(), bytes.end());
            return bytes.size();
        }
        if (!m_file && !OpenFile()) return 0;
        return std::fwrite(bytes.data(), 1, bytes.size(), m_file);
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

    // A file has no name while it is written, so that only a whole one ever bears its own,
    // and half a one goes with the program however that ends.
    // Where the file system can't do so, it has another name meanwhile.
    bool OpenFile() {
        std::error_code ignored;
        const std::string& path = m_transfer->toFile;
        const auto folder = std::filesystem::absolute(path, ignored).parent_path();
        std::filesystem::create_directories(folder, ignored);
        int file = open(folder.c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, 0600);
        if (file < 0) file = mkstemp((m_path = path + ".XXXXXX").data());
        m_file = file < 0 ? nullptr : fdopen(file, "wb");
        if (!m_file) m_transfer->error = fmt::format("{} can't be written: {}", path, std::strerror(errno));
        return m_file;
    }
    void KeepFile() {
        if (!m_file && !OpenFile()) return;
        const char* path = m_transfer->toFile.c_str();
        const auto name = [&] {
            if (!m_path.empty()) return std::rename(m_path.c_str(), path) == 0;
            unlink(path);
            const std::string open = fmt::format("/proc/self/fd/{}", fileno(m_file));
            return linkat(AT_FDCWD, open.c_str(), AT_FDCWD, path, AT_SYMLINK_FOLLOW) == 0;
        };
        // On disk before it has its name, or a power cut could leave an empty one.
        if (std::fflush(m_file) != 0 || fdatasync(fileno(m_file)) != 0 || !name())
            m_transfer->error = fmt::format("{} can't be written: {}", path, std::strerror(errno));
    }
    void CloseFile() {
        if (!m_file) return;
        std::fclose(m_file);
        if (!m_path.empty()) unlink(m_path.c_str());
    }

    TransferPtr m_transfer;
    CURL* m_curl;
    curl_slist* m_headers = nullptr;
    char m_error[CURL_ERROR_SIZE] = {};
    uint64_t m_taken = 0;
    uint32_t m_checksum = 0;
    std::FILE* m_file = nullptr;
    std::string m_path;
};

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
                m_running.push_back(std::make_unique<Running>(std::move(transfer)));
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
        const std::lock_guard guard(m_lock);
        m_finished.push_back(running->Of());
        running->Of()->errand.reset();
    }

    CURLM* m_multi;
    std::mutex m_lock;
    std::vector<TransferPtr> m_starting, m_finished;
    std::vector<std::unique_ptr<Running>> m_running;
};

}  // namespace

static bool g_used = false;  // no thread for programs that ask for nothing

void Transfer::Start(TransferPtr transfer) {
    g_used = true;
    transfer->errand.emplace();
    Worker::Get().Start(std::move(transfer));
}

void Transfer::Wake() { Worker::Get().Wake(); }

void Transfer::Deliver() {
    if (!g_used) return;
    for (const auto& transfer : Worker::Get().TakeFinished()) transfer->delivered = true;
}
