package com.zelvora.app;

import android.bluetooth.BluetoothAdapter;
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

    /** Heard of, and not yet that it is on again. */
    private boolean wentOff;

    EndedLinks(BridgeActivity activity) {
        this.activity = activity;
    }

    /**
     * Bluetooth goes on or off. That it is on again may be heard late, when the first links stand; but an app that has
     * slept may hear of nothing else.
     */
    @Override
    public void onReceive(Context context, Intent intent) {
        int state = intent.getIntExtra(BluetoothAdapter.EXTRA_STATE, BluetoothAdapter.ERROR);
        boolean goesOff = state == BluetoothAdapter.STATE_TURNING_OFF || state == BluetoothAdapter.STATE_OFF;
        boolean haveEnded = goesOff || !wentOff;
        wentOff = state != BluetoothAdapter.STATE_ON;
        Bridge bridge = activity.getBridge();
        // On the thread that all plugins share, none of them is at work meanwhile.
        if (bridge != null && haveEnded) bridge.execute(() -> forget(bridge));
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
