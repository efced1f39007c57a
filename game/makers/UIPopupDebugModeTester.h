#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/RecyclingList.h"
#include "game/makers/Words.h"
#include "game/ui/UIPopupBase.h"

// A list of things to tap, with a field to look for them: the tools of content/makers/tools.json that work in this
// scene, or what one of them asks for, such as all blocks. What has been written there counts as an answer as well.
class UIPopupDebugModeTester : public UIPopupBase {
    COMPONENT(UIPopupDebugModeTester, UIPopupBase)

public:
    static void Ask(const std::string& title, const std::string& words);
    bool IsAsking() const { return !open.empty(); } // the first tap is the answer

private:
    struct Line {
        std::string name, does; // a heading does nothing
        std::string picture;
    };

    void Initialization() override;
    void ShowTools();
    void Search();
    void Clear();
    void Fill(SceneObject& item, const Line& line);
    Routine TellState();

    Ref<RecyclingList> list;
    Ref<InputField> search;
    Ref<Label> state; // where the player is
    std::string open; // the words that lack something
    std::vector<Line> lines, shown;
};
