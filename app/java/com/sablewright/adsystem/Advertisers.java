package com.sablewright.adsystem;

import java.util.Map;

public class Advertisers extends AdModule<Void> {
    public Advertisers(Communicator communicator, Map<Integer, Object> parameters) { super(communicator, null); }
}
