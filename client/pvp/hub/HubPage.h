#pragma once
// A page of the activity hub. It is a part of the page's own object in Form_Activity.xml, finds its children
// below that object in OnCreate, and ends with the hub's copy of the template: what must last belongs to a
// manager. The hub shows and hides the object. A page that the template lacks has no tab.
#include "client/base/ui/CBaseView.h"

enum class E_Page { Info = 1, Member, Choose, Activity, CooperateFight, exchange };

class HubPage : public CBaseView {
public:
    virtual E_Page Page() const = 0;
    virtual bool Offered() const { return true; }  // whether its tab shows; asked when the hub opens
    virtual void OnAppearDo() {}                   // it has come into view: fill it in
    virtual void OnLeave() {}                      // another page is chosen, or the hub closes
};
