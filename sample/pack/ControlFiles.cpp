/*
 * Copies the control folder to the served files, with two of its files shipped as well, and writes
 * the lists of the bundles found in the output. The copying is a job that the packer runs, while
 * the listing works at once on what lies in the output folder when it is called.
 */
#include "sample/pack/ControlFiles.h"

#include <fmt/format.h>
#include <zlib.h>

#include <set>

#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"

namespace fs = std::filesystem;

void PackControlFiles(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "control";
    if (!fs::exists(folder)) return;
    packer.Add("control", {folder}, [=] {
        Packer::Output output;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (!entry.is_regular_file()) continue;
            // With forward slashes on every system, which the comparison with the shipped names
            // relies on.
            const std::string name = fs::relative(entry.path(), folder).generic_string();
            const auto file = Files::Read(entry.path().string()).value_or(Packer::Bytes());
            output["served/Android/" + name] = file;
            for (const char* shipped : {"Data/DownloadUrlPath.txt", "Data/SERVER.INI.txt"})
                if (name == shipped) output["shipped/" + name] = file;
        }
        return output;
    });
}

int ListBundles(const fs::path& out, std::string_view mixedIn) {
    const auto mask = crc32_z(0, reinterpret_cast<const Bytef*>(mixedIn.data()), mixedIn.size());
    // The folder must exist, or the iterator throws.
    const fs::path served = out / "served/Android";
    // Sorted, so that the lists don't depend on the order in which the file system names its
    // entries.
    std::set<fs::path> bundles;
    for (const auto& entry : fs::recursive_directory_iterator(served))
        if (entry.path().extension() == ".bundle") bundles.insert(entry.path());
    std::string versions, all;
    std::set<std::string> names;
    int doubled = 0;
    // A copy, because the extension is cut off below, after the file has been read.
    for (fs::path bundle : bundles) {
        const auto file = Files::Read(bundle.string()).value_or(Packer::Bytes());
        const auto checksum = crc32_z(0, file.data(), file.size());
        bundle.replace_extension();
        // Any other number is another version, so it may as well follow from the content.
        if (!names.insert(bundle.filename().string()).second) {
            fmt::print(stderr, "{}: versions are listed by name, and there is another one of this name\n",
                       bundle.string());
            ++doubled;
        }
        // The shift comes before the "or". It leaves 31 bits, which fit a signed int, and the last
        // bit set keeps the version from being 0: 12 becomes 6, then 7. The checksum behind the
        // slashes is the plain one, without the mixed-in text.
        versions +=
            fmt::format("{};{}//{}\n", bundle.filename().string(), (checksum ^ mask) >> 1 | 1, checksum);
        all += fs::relative(bundle, served).generic_string() + "\n";
    }
    versions += "*;0 // there is nothing else\n";
    Files::Write((served / "Data/PackagesVersion.txt").string(), versions, Files::Readers::Everybody);
    Files::Write((served / "AllFileList.txt").string(), all, Files::Readers::Everybody);
    return doubled;
}
