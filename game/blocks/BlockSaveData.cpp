/*
 * Converts saved blocks to and from JSON, with the cell beside the block's own fields in one flat
 * object.
 */
#include "game/blocks/BlockSaveData.h"

MEMBERS(BlockSaveData, BlockID, QuestAndMaterialState, QuestAndMaterialPriority, Components)

template <class T>
static void ReadEither(const Json& json, const char* name, const char* otherName, T& value) {
    // The first name wins if both are there; with neither, the value stays as it was.
    for (auto key : {name, otherName})
        if (json.contains(key)) return ReadValue(json[key], value);
}

void to_json(Json& json, const ComponentSaveData& data) { json = {{"Data", WriteValue(data.Data)}}; }

void from_json(const Json& json, ComponentSaveData& data) { ReadEither(json, "Data", "componentSaveData", data.Data); }

void to_json(Json& json, const BlockOnGridSaveData& data) {
    // This assignment replaces the whole object, so the cell can only be added after it.
    json = WriteValue<BlockSaveData>(data);
    json["GridPoint"] = WriteValue(data.GridPoint);
}

void from_json(const Json& json, BlockOnGridSaveData& data) {
    ReadValue<BlockSaveData>(json, data);
    ReadEither(json, "GridPoint", "gridPoint", data.GridPoint);
}
