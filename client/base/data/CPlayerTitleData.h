#pragma once
// The titles above the players' heads: a coloured text, a picture or an animation.
#include <map>

#include "client/base/data/CDataBehaviour_Text.h"

enum class E_PlayetTitleType : uint8_t { None, Text, Pic, Ani };

class CPlayerTitleData final : public CDataBehaviour_Text {
public:
    CPlayerTitleData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "PlayerTitleData"; }
    size_t Count() const override { return m_titles.size(); }

    // With its colour only texts have one. Without it, what stands behind the first colour mark.
    std::string GetTitle(uint8_t index, bool useColor) const;
    bool isPic(uint8_t index) const { return Find(index).TitleType == E_PlayetTitleType::Pic; }
    bool isAni(uint8_t index) const { return Find(index).TitleType == E_PlayetTitleType::Ani; }
    std::string GetAtlasName(uint8_t index) const { return Find(index).AtlasName; }
    int GetFPS(uint8_t index) const { return Find(index).FramRate; }

private:
    struct COnePlayerTitleData {
        E_PlayetTitleType TitleType = E_PlayetTitleType::None;
        std::string Title;
        std::string AtlasName;  // of an animation
        int FramRate = 0;
    };
    const COnePlayerTitleData& Find(uint8_t index) const;
    void Clear() override { m_titles.clear(); }
    void ReadLine(std::string_view line) override;

    std::map<uint8_t, COnePlayerTitleData> m_titles;
};
