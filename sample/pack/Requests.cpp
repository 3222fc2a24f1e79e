// The sheet against which the server checks requests goes along with the rest of its files.
#include "engine/resource/Files.h"
#include "sample/pack/Sources.h"

namespace {

const PackStep kRequests{[](Packer& packer, const std::filesystem::path& content) {
    const auto sheet = content / "requests.txt";
    if (!std::filesystem::exists(sheet)) return;  // other servers need none
    packer.Add("requests", {sheet}, [sheet] {
        return Packer::Output{
            {"served/Android/Data/Requests.txt", Files::Read(sheet.string()).value_or(Packer::Bytes())}};
    });
}};

}  // namespace
