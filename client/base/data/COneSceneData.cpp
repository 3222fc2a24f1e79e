/*
 * Describes the rows of SceneData.dat, from a scene's name and music to its links, fight pictures
 * and dungeon limits. The single function ties these columns to the members of COneSceneData and
 * does no reading itself. Its result is built on the first call and shared by later ones.
 */
#include "client/base/data/COneSceneData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

// T is the struct whose members the FIELD entries name; without the alias they would have to spell
// out the type.
const TableFormat& COneSceneData::Format() {
    using T = COneSceneData;
    // Besides the name and key of the table, this format is given the name "ID" with a number,
    // where formats such as that of Item.Dat pass empty braces. The name is plain text and has to
    // be changed by hand if the member is renamed. MarkAry and ToSceneAry are one entry each, so
    // all eleven elements of the first come before the second; LayerId likewise covers its four
    // pictures, and the three offsets follow as separate members. The list runs in the sequence of
    // the struct and leaves out no member.
    static const TableFormat format("SceneData.dat", TableKeys::Scene, {"ID", 4}, {FIELD(ID),
                                                                                   FIELD(Name, 21),
                                                                                   FIELD(LandType),
                                                                                   FIELD(BusinessType),
                                                                                   FIELD(MusicName, 8),
                                                                                   FIELD(LimitType),
                                                                                   FIELD(IsOpen),
                                                                                   FIELD(SpecialType),
                                                                                   FIELD(MarkAry),
                                                                                   FIELD(ToSceneAry),
                                                                                   FIELD(LayerId),
                                                                                   FIELD(Layer1OffSet),
                                                                                   FIELD(Layer2OffSet1),
                                                                                   FIELD(Layer2OffSet2),
                                                                                   FIELD(SceneLightId),
                                                                                   FIELD(IsDupMis),
                                                                                   FIELD(IsOrg),
                                                                                   FIELD(SpareByte3),
                                                                                   FIELD(SpareByte4),
                                                                                   FIELD(SpareByte5),
                                                                                   FIELD(DupMark),
                                                                                   FIELD(DupLimitLv),
                                                                                   FIELD(DupLimitTime),
                                                                                   FIELD(DupEnterX),
                                                                                   FIELD(DupEnterY),
                                                                                   FIELD(SpareInt1),
                                                                                   FIELD(SpareInt2),
                                                                                   FIELD(SpareInt3),
                                                                                   FIELD(SpareInt4),
                                                                                   FIELD(SpareInt5)});
    // The same object is returned each time, so references to it stay good until the program ends.
    return format;
}
