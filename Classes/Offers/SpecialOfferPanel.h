#pragma once

#include "Classes/Offers/SOffersManagerListener.h"
#include "engine/scene/Node.h"

// A special offer as a child of its view shows it, in a window or on a banner: amounts, badge and the time left.
// Its "btn_action" takes the offer's pack.
class SpecialOfferPanel : private SOffersManagerListener {
public:
    // In place of the one before. Null where the view has no such child.
    engine::Node* build(const SOfferObject& offer, const std::string& name, engine::Node* parent);
    void cleanup();
    engine::Node* getNode() const { return node_.get(); }
    static void printTimeOnLabel(engine::Node* panel, const SOfferObject& offer); // none for an offer that doesn't end

private:
    void onSOffersManagerObjectCalcTimeChanged(SOfferObject* offer, double, double) override { printTimeOnLabel(node_.get(), *offer); }

    engine::WeakPtr<engine::Node> node_;
};
