/*
 * Describes the entry that locates a decoration's data, and cuts its number out of the name.
 */
#include "client/base/data/OneWMG.h"

#include "client/base/data/TableFormat.h"

const RecordLayout& OneWMG::Layout() {
    using T = OneWMG;
    static const RecordLayout layout{FIELD(Name, 21, false), FIELD(Position), FIELD(Size)};
    return layout;
}

std::string OneWMG::ID() const {
    const std::string_view name = Name.Big5();
    // For a tab followed by "34." the stop is at 3, and substr(1, 2) gives "34".
    const size_t stop = name.find('.');
    const bool marked = name.find_first_of("\t\f") != name.npos;
    return marked && stop != name.npos && stop >= 2 ? std::string(name.substr(1, stop - 1)) : std::string();
}
