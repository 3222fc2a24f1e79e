#pragma once
// Requests over http and https. They run in the background, 20 and more at once; results appear at the
// start of a frame. Certificates are always checked.
#include <memory>
#include <string>

#include "engine/resource/Resources.h"

class WebRequest;
using WebRequestPtr = std::shared_ptr<WebRequest>;  // dropping the last one cancels a running request

class WebRequest {
public:
    struct Options {
        double seconds = 30;       // without any progress
        uint64_t limit = 8 << 20;  // bytes of the answer; no text needs more
        uint32_t checksum = 0;     // CRC-32 that the answer must have; 0 when it isn't known
        std::string toFile;        // streams the answer there instead of keeping it
        WebRequestPtr former;      // that failed for the same file: if it broke off, only the rest is fetched
        std::string contentType;   // of a POST
    };
    static WebRequestPtr Get(std::string address, Options options);
    static WebRequestPtr Get(std::string address) { return Get(std::move(address), Options()); }
    static WebRequestPtr Head(std::string address);
    static WebRequestPtr Post(std::string address, std::string body, Options options);
    // Goes on by itself; nobody needs to keep it.
    static void PostAndForget(std::string address, std::string body);
    // A bundle that is kept on disk: the version held is served
    // from there, another one is fetched and replaces it.
    static WebRequestPtr GetBundle(std::string address, int version, Options options);
    static WebRequestPtr GetBundle(std::string address, int version) {
        return GetBundle(std::move(address), version, Options());
    }
    // Answers at once. A file that can't be read, or has another checksum, is removed.
    static WebRequestPtr BundleOnDisk(std::string path, uint32_t checksum);

    virtual ~WebRequest() = default;
    virtual bool Done() const = 0;
    virtual float Progress() const = 0;  // 0..1
    // Empty when all went well. An answer of 404 gives "404 Not Found", other refusals likewise.
    virtual const std::string& Error() const = 0;
    virtual bool HasOtherChecksum() const = 0;  // an error, too: it came whole, but isn't what was expected
    virtual int Status() const = 0;             // 0 when nobody answered, or the answer broke off
    virtual std::string Header(std::string_view name) const = 0;
    // Bytes that came, also into a file, or that were too many to come; none when it was kept.
    virtual uint64_t Size() const = 0;
    // Bytes a second from the first one on, however far the server is; 0 when too few came to tell.
    virtual double Speed() const = 0;
    virtual const Bytes& Data() const = 0;
    virtual std::string Text() const = 0;
    virtual BundlePtr TakeBundle() = 0;  // opened at the first call, the same one afterwards
    virtual TexturePtr GetTexture() const = 0;
    virtual void Cancel() = 0;
    virtual uint64_t Id() const = 0;  // never given out twice
};

namespace BundleCache {
bool Ready();
bool HasRoom();  // else nothing new is kept
bool Has(std::string_view address, int version, uint32_t checksum);
void Drop(std::string_view address);  // one entry, for instance when what it holds can't be read
bool Clear();
}  // namespace BundleCache

namespace Web {
std::string Escape(std::string_view text);  // for a part of a query
// The network of a hotel or a train answers with a page of its own, whatever is asked for.
bool IsPage(std::string_view text);
// Opens http and https addresses in the player's browser; others are refused and logged. At most five in ten
// seconds.
bool OpenInBrowser(std::string_view address);
bool UsesMobileNetwork();  // where large downloads may cost money
void BeginFrame();         // hands over what finished
}  // namespace Web
