#pragma once

#include "game/blocks/GridPoint.h"

#include <optional>
#include <sstream>
#include <string>

// What the components of a block have saved: a text for each, by the name of the class that wrote it.
struct ComponentSaveData {
    OrderedMap<std::string, std::string> Data;

    void Merge(const ComponentSaveData& other) {
        for (auto& [component, text] : other.Data) Data[component] = text;
    }

    // A line of what a component has saved. What isn't there, or can't be read, is none.
    template <class T>
    std::optional<T> Read(const std::string& component, int line = 0) const {
        if (!Data.contains(component)) return {};
        std::istringstream lines(Data.at(component));
        std::string text;
        for (int i = 0; i <= line; i++)
            if (!std::getline(lines, text)) return {};
        return TryFromText<std::optional<T>>(text).value_or(std::nullopt);
    }
};

// A saved block. The two values about quests are for those who read saved boards without building the blocks.
struct BlockSaveData {
    RECORD(BlockSaveData)
    std::string BlockID;
    bool QuestAndMaterialState = false;
    int QuestAndMaterialPriority = 0;
    ComponentSaveData Components;
};

// A saved block and where it stands on its board.
struct BlockOnGridSaveData : BlockSaveData {
    ::GridPoint GridPoint;
};

// Saved boards also come with "componentSaveData" in place of "Data", and "gridPoint" in place of "GridPoint".
void to_json(Json& json, const ComponentSaveData& data);
void from_json(const Json& json, ComponentSaveData& data);
void to_json(Json& json, const BlockOnGridSaveData& data);
void from_json(const Json& json, BlockOnGridSaveData& data);
