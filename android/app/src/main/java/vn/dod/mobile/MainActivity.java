package vn.dod.mobile;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
