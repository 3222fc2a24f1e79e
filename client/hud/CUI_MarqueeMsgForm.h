#pragma once
// A strip of the main screen through which the server's announcements scroll, each twice. There are two of
// them, for the map and for fights; a running text can move from one to the other.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class Label;
class Panel;

class CUI_MarqueeMsgForm final : public Component {
public:
    void CreateObjForNormal() { CreateObj("MarqueeMsgParent"); }
    void CreateObjForFight() { CreateObj("MarqueeMsgParentForFight"); }

    void Play() { SetMarqueeEnable(true); }  // takes the next text as soon as the present one is through
    void ResetData();                        // stops, and forgets the text that runs
    void ChangeShowObj(Ref<CUI_MarqueeMsgForm> other);  // takes over its text, where it is; Play follows

    bool mbMarqueeEnable() const { return m_runs; }

    void OnFrame() override;

private:
    void CreateObj(std::string_view name);
    void SetMarqueeEnable(bool enable);
    void SetMsg(const std::string& text);
    void ResetToBeginning();
    void HandleMarqueeMsg();
    void MoveMarqueeMsg();
    bool IsArrival() const;

    Ref<Panel> m_strip;
    Ref<Label> m_text;
    bool m_runs = false;
    int m_passesLeft = 0;
    float m_sinceStep = 0;  // seconds
};
