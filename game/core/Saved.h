#pragma once

#include "engine/base/Json.h"
#include "game/core/Modules.h"

// A member that is loaded and saved with its module, as a JSON document of its own:
//
//   class GoodsManager : public Singleton<GoodsManager>, public ISaveLoad {
//       Saved<std::map<std::string, int>> counts{*this, "Main_Goods"};
//
// It reads like a pointer: `*counts`, `counts->size()`. Without a document it is a fresh value, or the one named behind
// the key. What can't be read of a document is put aside (SaveDataManager::KeepAside), and the rest counts.
template <class T, JsonStyle style = JsonStyle::Full>
class Saved;

// The part without types.
class SavedDocument {
public:
    SavedDocument(ISaveLoad& module, std::string key);
    SavedDocument(const SavedDocument&) = delete;

    // Both are called by the module.
    void Load(const ISaveLoad& module);
    void Save() const;

protected:
    ~SavedDocument() = default;
    virtual void Reset() = 0;
    virtual void Read(const Json& json) = 0;
    virtual Json Write() const = 0;

private:
    std::string key;
    bool isLoaded = false; // before that there is nothing to save, whoever asks
};

template <class T, JsonStyle style>
class Saved final : public SavedDocument {
public:
    Saved(ISaveLoad& module, std::string key, T start = {})
        : SavedDocument(module, std::move(key)), start(std::move(start)) {
        value = this->start;
    }

    T& operator*() { return value; }
    const T& operator*() const { return value; }
    T* operator->() { return &value; }
    const T* operator->() const { return &value; }

private:
    void Reset() override { value = start; }
    void Read(const Json& json) override { ReadValue(json, value); }
    Json Write() const override { return WriteValue(value, style); }

    T start, value;
};
