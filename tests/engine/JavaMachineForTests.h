#pragma once

#include "engine/host/JavaMachine.h"

// One process has one virtual machine: all tests share it.
inline void startJava() {
    engine::java::start({});
}
