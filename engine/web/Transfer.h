#pragma once
// One transfer over the network, and the thread that runs all of them. Behind WebRequest.
#include <atomic>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Errand.h"
#include "engine/resource/Resources.h"

struct Transfer {
    // What is asked for. Nobody changes it after Start.
    std::string address;
    bool headersOnly = false;
    bool posts = false;
    std::string body, contentType;
    std::string toFile;
    double seconds = 30;
    uint64_t limit = 0;
    uint32_t checksum = 0;

    // For both threads.
    std::atomic<float> progress = 0;
    std::atomic<bool> cancelled = false;

    // What has come of a file that broke off. The next transfer of
    // the same file gets it, and fetches the rest.
    struct Part;
    std::shared_ptr<Part> part;

    // The answer. It belongs to the worker until the transfer
    // is delivered, and to the main thread afterwards.
    bool delivered = false;
    std::optional<Errand> errand;
    std::string error;
    bool hasOtherChecksum = false;
    int status = 0;
    std::string statusLine;
    std::map<std::string, std::string> headers;  // names in lower case
    uint64_t size = 0;                           // bytes that came, or that were too many to come
    double speed = 0;                            // see WebRequest
    Bytes data;

    static void Start(std::shared_ptr<Transfer> transfer);
    static void Wake();     // after `cancelled` was set
    static void Deliver();  // what has finished, on the main thread
};
