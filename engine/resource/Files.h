#pragma once
// Files and folders of the program, by the conventions of the desktop.
#include <optional>
#include <span>
#include <stop_token>
#include <string>
#include <string_view>

#include "engine/resource/Resources.h"

namespace Files {

std::string DataFolder();                              // what must be kept
std::string CacheFolder();                             // what can be fetched again
void SetFolders(std::string data, std::string cache);  // for tests and --data

std::optional<Bytes> Read(const std::string& path);
std::optional<std::string> ReadText(const std::string& path);
// Through a temporary name, so that a reader sees the old file or the new one. Makes missing folders. False
// when the disk refuses.
enum class Readers { Owner, Everybody };  // on this machine
bool Write(const std::string& path, std::span<const uint8_t> bytes, Readers readers = Readers::Owner);
bool Write(const std::string& path, std::string_view text, Readers readers = Readers::Owner);
bool Exists(const std::string& path);
void Remove(const std::string& path);  // a folder with all that is in it

// While one client has it, others who want it for a file of the same folder wait, if only for two seconds. So
// nobody replaces what another one has written since he read the file.
class Turn {
public:
    explicit Turn(const std::string& file);
    ~Turn();
    Turn(const Turn&) = delete;

private:
    int m_folder = -1;
};

// A name from outside that is to lie within a folder: relative, without "..", backslashes or control
// characters.
bool IsSafeName(std::string_view name);
// Unpacks those files of a zip that have an ending into a folder, overwriting, and removes the zip. Refuses
// entries that would leave the folder, and more bytes than `room`, from which it takes what it has unpacked.
// Told to stop, it does so at once and says nothing.
bool Unzip(const std::string& archive, const std::string& folder, std::string_view ending, uint64_t& room,
           std::stop_token stop = {});

// Downloads leave this many bytes of a disk to others. What has begun may take up half of them, and archives
// leave twice as many, so that there is always room for single files.
inline uint64_t leftToOthers = 200 << 20;
// That can be written there; no end of them when the disk doesn't tell.
uint64_t FreeBytes(const std::string& folder);

}  // namespace Files
