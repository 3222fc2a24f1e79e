/*
 * Finds a served file in whichever form it has, bundled or plain, and turns it into tables that
 * are read once per type, kept, and lent to the rules on demand.
 */
#include "sample/server/PackedFiles.h"

#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "engine/core/Text.h"
#include "engine/resource/Files.h"

namespace {

// The pointer is null, but shared_ptr still runs its deleter when the last copy goes, and that
// puts the former table back. Overlapping loans have to end in reverse order, and the files must
// outlive them.
template <class T>
std::shared_ptr<void> Lend(PackedFiles& files, Ref<T>& place) {
    return {nullptr, [&place, former = std::exchange(place, &files.Table<T>())](void*) { place = former; }};
}

}  // namespace

PackedFiles::PackedFiles(std::string served) : m_served(std::move(served)) {}
PackedFiles::~PackedFiles() = default;

std::optional<Bytes> PackedFiles::Data(const std::string& name) const {
    const std::string path = m_served + "/Android/Data/" + name;
    // A bundle wins over the plain file, and that over the one with ".txt"; a bundle that doesn't
    // open isn't made up for by the others.
    if (!Files::Exists(path + ".bundle")) return Files::Read(Files::Exists(path) ? path : path + ".txt");
    const BundlePtr bundle = Bundle::OpenFile(path + ".bundle");
    return bundle ? bundle->Data(LastPart(name)) : std::nullopt;
}

CDataBehaviour& PackedFiles::Load(std::type_index type, std::shared_ptr<CDataBehaviour> table) {
    auto file = Data(table->DataFileName());
    // This throws before anything is stored, so a later call tries again.
    if (!file || !table->Load(std::move(*file)))
        throw std::runtime_error(fmt::format("{} has no good table {}", m_served, table->DataFileName()));
    return *(m_tables[type] = std::move(table));
}

PackedFiles::Loan PackedFiles::LendToRules() {
    return {Lend(*this, DataMgrs::FormulaData),
            Lend(*this, DataMgrs::ItemData),
            Lend(*this, DataMgrs::NpcData),
            Lend(*this, DataMgrs::SceneData),
            Lend(*this, DataMgrs::SkillData),
            Lend(*this, DataMgrs::TrafficSettingDataMgr),
            Lend(*this, DataMgrs::FurnitureSettingDataMgr)};
}
