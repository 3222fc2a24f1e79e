#pragma once
// Base of the forms that make one item of two: one gives its look, the other its values. Both are dragged
// from the bag or tapped there twice, and a third cell shows what will come of them.
#include "client/base/net/PendingRequest.h"
#include "client/craftforms/CraftForm.h"

class PacketReader;

class MergeForm : public CraftForm {
public:
    enum Place { Look, Values };

    void SetFormTypeThenOpen(int toolSlot);
    void Drop(int slot, Place place);  // an item of the bag, in place of what lay there
    void RevResult(PacketReader& in);

protected:
    static constexpr int kNotWith = 72245, kOtherKind = 72246;
    struct Texts {
        int lookIsGiven, done, failed;
    };

    MergeForm(gLockConst::SelectedKind lock, uint8_t messageKind, Texts texts);

    virtual std::string WhyNot(const CThing& thing, Place place) const = 0;  // empty to take it
    virtual std::pair<int, int> Captions() const = 0;                        // of the look and of the values
    virtual void ShowOutcome() = 0;  // these two with both items there
    virtual void Confirm() = 0;
    virtual void ApplyResult(PacketReader&) {}

    std::string NotWithThisTool() const;
    Things AllThings() const;
    const ItemSlot& OtherThan(Place place) const { return place == Look ? m_values : m_look; }
    void DoSewing();

    ItemSlot m_tool, m_look, m_values;

private:
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnSlotsChange() override;
    void OnConfirmDo();
    void PutWhereItFits(int slot);
    void Put(int slot, Place place, bool ask);

    gLockConst::SelectedKind m_lock;
    uint8_t m_messageKind;
    Texts m_texts;
    PendingRequest m_request;
};
