#pragma once
// Where the data of a map decoration lie in their file.
#include "client/base/data/TableText.h"

class RecordLayout;

struct OneWMG {
    TableText Name;  // a tab or a form feed, the decoration's number, a full stop, and what follows
    int32_t Position, Size;

    std::string ID() const;  // the number; nothing for another name

    static const RecordLayout& Layout();
};
