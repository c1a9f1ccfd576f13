package com.zelvora.app;

import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import com.getcapacitor.Bridge;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.Logger;
import com.getcapacitor.Plugin;
import java.lang.reflect.Field;
import java.util.Map;

/**
 * Many a phone does not report the links that end with Bluetooth itself. The Bluetooth plugin would take them for
 * standing ever after, and not connect those instruments again before the app is started anew.
 */
class EndedLinks extends BroadcastReceiver {

    private final BridgeActivity activity;

    EndedLinks(BridgeActivity activity) {
        this.activity = activity;
    }

    /** Bluetooth goes on or off. */
    @Override
    public void onReceive(Context context, Intent intent) {
        Bridge bridge = activity.getBridge();
        // On the thread that all plugins share, none of them is at work meanwhile.
        if (bridge != null) bridge.execute(() -> forget(bridge));
    }

    /** The plugin has no call for it. */
    private void forget(Bridge bridge) {
        try {
            Plugin bluetooth = bridge.getPlugin("BluetoothLe").getInstance();
            Field devices = bluetooth.getClass().getDeclaredField("deviceMap");
            devices.setAccessible(true);
            ((Map<?, ?>) devices.get(bluetooth)).clear();
        } catch (ReflectiveOperationException | RuntimeException error) {
            Logger.error("The Bluetooth plugin keeps its old links", error);
        }
    }
}
