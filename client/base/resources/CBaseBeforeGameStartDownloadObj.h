#pragma once
// Base of the managers whose data is one text file of the server, without which nobody can log in.
#include <string>

#include "client/base/resources/COneDownloadRec.h"
#include "engine/core/Component.h"

class CBaseBeforeGameStartDownloadObj : public Component {
public:
    virtual std::string MyDownloadFileName() const = 0;
    virtual E_TextKind DataUseKind() const = 0;
    // False when the text is of no use; the player is then asked whether to fetch it again.
    virtual bool DoLoadFromDownload(const COneDownloadRec& record) = 0;

    bool DoCallDownload();  // false when it can't be asked for now

protected:
    // What goes beyond so many lines is logged and left out: the login waits for all that they ask for.
    std::string_view FirstLines(std::string_view text, int most) const;
};
