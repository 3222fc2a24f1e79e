#pragma once
// Asks how many: of a stack that is moved, or of an article that is bought. It closes without an answer when
// what it asks about has changed, and whenever a form with item cells opens or closes.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Question.h"

class CBaseThing;
class TextInput;

class CUI_ThrowOrDropNumForm final : public CBaseForm {
public:
    void SetMoveToWhitchGrid(int source, int destination);  // within the bag; sends the move
    // For other moves: `chosen` gets a number from 1 to `most`.
    void AskQuantity(int most, Subject about, Action<int> chosen);
    static int MostToMove(const CBaseThing& source, const CBaseThing& destination);

    // With the price, for a store. `more` hears how many
    // the player wants beyond those that he has chosen already.
    void LinkAppearBlackOne(uint16_t item, int chosenSoFar, Action<int> more);

    void Disappear() override;
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_ThrowOrDropNum"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void Open(Subject about, Action<int> answer);
    int Stepped(int step) const;  // the typed number, one more or less
    void Step(int step);
    void StepPurchase(int step);
    void DoConfirmSetQuant();
    void Answer(int number);

    Ref<TextInput> Input_Quant;
    Subject m_about;
    Action<int> m_answer;
    int m_most = 0;
    bool m_isMove = false;   // the buttons then go on to a full stack, and tell when they can't
    uint16_t m_article = 0;  // 0 for a move
    int m_byteItemIniQuant = 0, m_wanted = 0;
};
