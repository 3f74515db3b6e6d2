#pragma once

class PrivacyPolicyProviderListener {
public:
    virtual ~PrivacyPolicyProviderListener() = default;

    // May destroy the provider.
    virtual void onPrivacyPolicyAccept() {}
};
