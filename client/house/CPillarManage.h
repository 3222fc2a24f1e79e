#pragma once
// The posts of which the owner builds inner walls on the two plain storeys. He changes them here first, and
// the server hears of all changes together when he has said yes to them.
#include <optional>

#include "client/base/app/CBaseManage.h"
#include "client/base/rules/FloorPlan.h"

class CPillarUtensil;
class PacketReader;

enum class E_PillarWorkMode { None, Add, Del, Move };

class CPillarManage final : public CBaseManage {
public:
    const PostBits& Posts(int storey) const;

    E_PillarWorkMode mEWorkMode() const { return m_EWorkMode; }
    bool IsEditing() const { return m_EWorkMode != E_PillarWorkMode::None; }
    void SetMode(E_PillarWorkMode eMode);  // None asks whether the changes are to stay
    void StopEditing();                    // and takes them back without a question

    // Cells of the floor, on the storey that is being edited.
    bool AddOne(TPoint cell);
    bool DelOne(TPoint cell);
    bool MoveOne(TPoint from, TPoint to);
    bool CarriesPiece(TPoint cell) const;

    void RevData(PacketReader& in);
    void RevAdjustPillar(PacketReader& in);
    void ResetOnLogout() override;

private:
    struct Edit {
        int storey;
        uint16_t tool;  // the furniture with which it was begun
        PostBits before;
    };
    void ConformChange();
    void ShowTempPillar(bool shown);

    std::array<PostBits, 2> m_PillarBitAryList;
    std::optional<Edit> m_edit;  // lasts until the question is answered
    E_PillarWorkMode m_EWorkMode = E_PillarWorkMode::None;
    Ref<CPillarUtensil> m_TempPillarObj;  // is dragged to where a new one is to stand
};
