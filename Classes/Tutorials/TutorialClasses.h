#pragma once

#include <initializer_list>
#include <memory>
#include <string>

class TutorialBase;

// Which class a tutorial is made as, by its id. Each class says so in one line of its source file:
//
//     const TutorialClass<FoyerTutorial> foyerClass{"FOYER"};
//
// An id that ends in "*" stands for all that contain what comes before, unless another class has them spelt out.
class TutorialClasses {
public:
    using Creator = std::unique_ptr<TutorialBase> (*)();

    static void add(const std::string& id, Creator creator);
    // One of its steps alone, where no class has the id.
    static std::unique_ptr<TutorialBase> create(const std::string& id);
};

template <class Tutorial> struct TutorialClass {
    TutorialClass(std::initializer_list<const char*> ids) {
        for (const char* id : ids) TutorialClasses::add(id, []() -> std::unique_ptr<TutorialBase> { return std::make_unique<Tutorial>(); });
    }
};
