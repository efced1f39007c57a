#pragma once

#include "engine/text/TextLayout.h"

#include <string>
#include <string_view>
#include <vector>

struct Font;

// How a stretch of text looks once its tags have had their say.
struct TextLook {
    TextStyle style;
    const Font* font = nullptr;
    float alpha = 1;
    bool slanted = false;
    int link = -1;                    // of RichText::links
    const Picture* picture = nullptr; // shown in place of the one letter of this stretch
    Color pictureTint;
};

// A text without its tags, and what they said. Players write texts too, so what isn't a proper tag stays as it is.
//
//   <color=#C23F35>, <color=red>, <#C23F35>, <size=70%>, <size=30>, <font="Main">, <material="Outline">, <i>, <u>, <s>
//   <alpha=#00>       hides what follows but leaves it its place, until </alpha> or the next one
//   <br>              a new line
//   <sprite name=Coin>, <sprite=3>, <sprite index=3 color=#FFFFFF80>
//   <link="shop">     can be asked for by place
//
// Each lasts until its closing tag, or to the end.
struct RichText {
    struct Stretch {
        size_t end; // the byte behind its last
        TextLook look;
    };
    // Inline pictures are letters for private use, so that lines don't break between a number and its icon.
    static constexpr std::string_view pictureLetter = "\uE000";
    std::string text;
    std::vector<Stretch> stretches; // at least one
    std::vector<std::string> links;

    // Reads a text anew into the same memory: labels that change every frame don't ask for more.
    void Read(std::string_view source, const TextStyle& style);

private:
    bool ReadTag(std::string_view tag, const TextLook& plain);
    bool Apply(std::string_view tag, TextLook& look, const TextLook& plain);
    void AppendPicture(std::string_view tag);
    void Append(std::string_view part, const TextLook& look);

    std::string clean;
    TextLook look;
    std::vector<std::string_view> open; // tags that still last, the oldest first
    bool lookChanged = false;
};

// A text that shows as it is written, whatever tags seem to stand in it: for what players write.
std::string AsWritten(std::string_view text);
