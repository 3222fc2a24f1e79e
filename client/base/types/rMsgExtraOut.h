#pragma once
#include <string>

enum class E_MsgSyntaxExtraKind { None, PlaySEB, BigFace };

// What the marks of a message ask for besides its text: a sound, or a face to show.
struct rMsgExtraOut {
    E_MsgSyntaxExtraKind Kind = E_MsgSyntaxExtraKind::None;
    std::string Detail;
};
