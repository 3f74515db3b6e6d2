#pragma once

#include "engine/core/RefCounted.h"

#include <string>

// A special offer while it runs.
class SOfferObject : public engine::RefCounted {
public:
    const std::string& getOfferID() const { return offerID_; }

private:
    std::string offerID_;
};
