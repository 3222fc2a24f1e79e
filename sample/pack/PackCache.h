#pragma once
// What slow jobs have made, by the sum of their sources,
// so that all builds and checkouts of a machine draw a thing once.
#include "sample/pack/Packer.h"

namespace PackCache {

// What `make` makes, from the folder if it has that. Other packers who want the same wait meanwhile.
Packer::Output Get(const std::filesystem::path& folder, uint64_t key,
                   const std::function<Packer::Output()>& make);

void DropOld(const std::filesystem::path& folder);

}  // namespace PackCache
