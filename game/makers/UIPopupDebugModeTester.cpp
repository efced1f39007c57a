/*
 * Fills one popup with either of two lists: the tools for the current scene, or the choices for a
 * gap in some words. Both end up as lines, Search picks from them those to be shown, and Fill
 * turns each of these into a button. A tap on a choice runs the words with the gap filled in.
 * Whether the popup is asking depends on nothing but whether it holds open words, so Ask sets
 * these before it searches.
 */
#include "game/makers/UIPopupDebugModeTester.h"

#include "engine/base/Content.h"
#include "engine/text/Characters.h"
#include "engine/ui/Image.h"
#include "game/core/SceneManager.h"
#include "game/makers/UIDebugButton.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDebugModeTester, list, search, state, Search, Clear)

// What belongs together, and the scenes in which it works; without any it works everywhere.
struct ToolGroup {
    RECORD(ToolGroup)
    std::string name;
    std::vector<std::string> scenes;
    // Its order is that of the list on the screen.
    OrderedMap<std::string, std::string> tools; // what each one is called, and its words
};
MEMBERS(ToolGroup, name, scenes, tools)

// The place of what is to be chosen: "?quest" in "quest ?quest; home".
static std::string Asked(const std::string& words) {
    const size_t at = words.find('?');
    // Letters alone belong to the name, so a semicolon or a blank ends it. In "quest ?quest; home"
    // it begins at 6 and ends before 12. There has to be a question mark in the words.
    size_t end = at + 1;
    while (end < words.size() && std::isalpha(uint8_t(words[end]))) ++end;
    return words.substr(at, end - at);
}

void UIPopupDebugModeTester::Ask(const std::string& title, const std::string& words) {
    UIManager::Instance()->OpenPopup<UIPopupDebugModeTester>([&](auto& popup) {
        popup.SetTitle(title);
        popup.open = words;
        // Throws out the tools that ShowTools lists, so that nothing but choices is left to tap.
        popup.lines.clear();
        for (auto& choice : Choices::Get(Asked(words).substr(1))())
            popup.lines.push_back(
                {choice.value + (choice.name.empty() ? "" : "  " + choice.name), choice.value, choice.picture});
        popup.Search();
    });
}

void UIPopupDebugModeTester::Initialization() {
    // Has to be there before ShowTools, whose Search already sets the count of the list. The index
    // is one of shown, not of lines.
    list->fill = [this](SceneObject& item, int index) { Fill(item, shown[size_t(index)]); };
    ShowTools();
    // In front of lessons and films, too.
    if (auto lists = UIManager::Instance()->MessageRoot()->Find("DebugMode/Lists")) object->SetParent(lists);
    StartRoutine(TellState());
    search->Begin(); // whoever sits at a keyboard just writes
}

void UIPopupDebugModeTester::ShowTools() {
    const std::string scene = SceneManager::Instance()->CurrentScene();
    for (auto& group : Content::Read<std::vector<ToolGroup>>(Content::Path("makers", "tools.json"))) {
        if (!group.scenes.empty() && !std::ranges::count(group.scenes, scene)) continue;
        // A line without words is a heading; Search and Fill tell it by that.
        lines.push_back({group.name});
        for (auto& [name, does] : group.tools) lines.push_back({name, does});
    }
    Search();
}

void UIPopupDebugModeTester::Search() {
    const std::string wanted = InSmallLetters(search->Text());
    shown.clear();
    std::string group;
    for (auto& line : lines) {
        // Headings come before their tools, so the group's name can count as part of each tool's
        // text. Looking for a group thus finds all of its tools, though the heading itself is left
        // out while something is written.
        if (line.does.empty()) group = line.name;
        const std::string text = open.empty() ? group + line.name + line.does : line.name;
        if (wanted.empty() || (!line.does.empty() && InSmallLetters(text).find(wanted) != std::string::npos))
            shown.push_back(line);
    }
    // What he has written becomes an answer when no choice matches it, for instance a number that
    // isn't listed.
    if (!open.empty() && shown.empty()) shown.push_back({search->Text(), search->Text()});
    list->SetCount(int(shown.size()));
    list->object->GetAbove<ScrollView>()->SetPosition(list->PositionOf(0));
}

void UIPopupDebugModeTester::Clear() {
    search->SetText("");
    search->Begin();
    Search();
}

// Sets everything about the item, also what the line lacks, because the list uses its items again
// for other lines.
void UIPopupDebugModeTester::Fill(SceneObject& item, const Line& line) {
    auto& button = *item.Get<UIDebugButton>();
    item.name = button.name = line.name; // so plays can tap it
    button.does = line.does;
    // With "Q_002_01" chosen, "quest ?quest; home" becomes "quest Q_002_01; home". Only the first
    // gap is filled; if there is another, the tap on this button asks for that one.
    if (!open.empty()) button.does = std::string(open).replace(open.find('?'), Asked(open).size(), line.does);
    const bool isHeading = line.does.empty();
    item.Find("Heading")->SetActive(isHeading);
    item.Find("Tool")->SetActive(!isHeading);
    for (Label* label : item.AllBelow<Label>()) label->text = line.name;
    item.Find("Tool/Picture")->Get<Image>()->picture = line.picture.empty() ? nullptr : Pictures::Find(line.picture);
}

Routine UIPopupDebugModeTester::TellState() {
    // Counts real seconds, so it doesn't hang on the speed of the game's own time.
    for (;; co_await RealSeconds(1)) {
        Words none;
        std::vector<std::string> texts;
        for (auto query : {"clock", "quest", "playtime"}) texts.push_back(Query::Get(query)(none));
        state->text = fmt::format("{}   {}   played {}", texts[0], texts[1], texts[2]);
    }
}
