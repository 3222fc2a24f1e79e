#pragma once
// The files by which the client finds its way on the download server.
#include <filesystem>

class Packer;

// What lies in the content's folder "control" is served as it is; what the client must know before it has
// asked a server ships with it, too.
void PackControlFiles(Packer& packer, const std::filesystem::path& content);

// Lists all bundles that are served: their versions and checksums, and once more for those who fetch them
// all. The answer is the number of those whose name another one has, too; each is printed. All versions are
// others when another text is mixed in.
int ListBundles(const std::filesystem::path& out, std::string_view mixedIn = {});
