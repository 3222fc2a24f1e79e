#pragma once
// A post on the floor. It takes taps only while the owner removes or moves posts.
#include "client/house/TGdUtensil.h"

class CPillarUtensil final : public TGdUtensil {
public:
    void Stand(TPoint cell);
    void Offer(TPoint cell);  // a translucent one, of which a copy stays where it is dropped
    void OnFrame() override;

private:
    void PressDo() override;
    void ClickDo() override {}
    void DragStartDo() override;
    void DragDo() override;
    void DragEndDo() override;
    TPoint Home() const { return {rdFur.X, rdFur.Y}; }

    bool m_isOffer = false;
};
