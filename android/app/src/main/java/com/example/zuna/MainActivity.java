package com.example.zuna;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
