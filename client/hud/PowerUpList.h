#pragma once
// What helps the player for a while: a button on the main screen as long
// as there is any, and behind it a list with the times that are left.
// The server is asked for them; whoever gets an answer hands its text to Tell.
#include <string>
#include <vector>

#include "client/base/types/E_PowerType.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"

class Grid;
class Widget;

class PowerUpList final : public CSingleView<PowerUpList> {
public:
    static bool IsAsked();  // the player waits for the times
    // Shows the text as a line of the list while he does, else as a short message.
    static void Tell(E_PowerType ePowerType, const std::string& showMsg);
    static bool HasAny();
    void ShowPowerUpList();
    void ClosePoweUpList();

private:
    struct Line {
        E_PowerType type;
        std::string text;
    };

    void OnCreate() override;
    void OnFrame() override;
    void AddLine(E_PowerType ePowerType, const std::string& showMsg);
    void StayOpen();
    void MakeWay();  // for a window that comes in front
    void Show(SceneObject& row, const Line& line);
    void EnableExpDB();
    void ChangeBody();
    void GoToTrain();

    Ref<SceneObject> m_button, m_panel;
    Ref<Widget> m_background;
    Ref<Grid> m_grid;
    Rows m_rows;
    std::vector<Line> m_lines;
    Watch<bool> m_fights;
    bool m_isAsked = false;  // from the tap on the button until the list closes
};
