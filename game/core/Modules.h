#pragma once

#include <vector>

class SavedDocument;

// What a scene manager may keep: feature managers, records and scene objects that others find through it.
class IManagerModule {
public:
    virtual ~IManagerModule() = default;
};

// A module with progress of its own, which is what stands in its `Saved` members (Saved.h).
class ISaveLoad : public virtual IManagerModule {
public:
    ISaveLoad() = default;
    ISaveLoad(const ISaveLoad&) = delete;

    virtual void Save();
    // Brings it to what is saved, whatever it held before, and to its beginnings if nothing is. It comes with each
    // scene, and when the server has replaced the progress.
    virtual void Load();

protected:
    // The members have just been loaded.
    virtual void Loaded() {}

private:
    friend SavedDocument;
    std::vector<SavedDocument*> saved;
};

// A module with something to do once it is loaded. It may rely on those that stand before it in the scene's list.
class IInitialization : public virtual IManagerModule {
public:
    virtual void Initialization() = 0;
};
