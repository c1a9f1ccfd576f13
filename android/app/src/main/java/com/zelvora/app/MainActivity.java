package com.zelvora.app;

import android.app.AlertDialog;
import android.bluetooth.BluetoothAdapter;
import android.content.BroadcastReceiver;
import android.content.Intent;
import android.content.IntentFilter;
import android.os.Bundle;
import android.os.Handler;
import android.os.Looper;
import android.os.Process;
import android.webkit.WebSettings;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;
import io.capawesome.capacitorjs.plugins.foregroundservice.AndroidForegroundService;

public class MainActivity extends BridgeActivity {

    /** ms: long enough for what the page has just handed to the database. */
    private static final int LAST_WRITES = 1000;

    /** Whoever opens the app again at once does so before the one that he has left is gone. */
    private static int open;

    private final BroadcastReceiver endedLinks = new EndedLinks(this);

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        // When the system brings back an app that it had ended, it hands over the link that once opened it again:
        // the results in it would go into whatever project is active now.
        boolean fromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (savedInstanceState != null || fromHistory) setIntent(new Intent(Intent.ACTION_MAIN));
        registerPlugin(OtherAppsPlugin.class);
        registerPlugin(SerialPortPlugin.class);
        open++;
        super.onCreate(savedInstanceState);
        registerReceiver(endedLinks, new IntentFilter(BluetoothAdapter.ACTION_STATE_CHANGED));
        EdgeToEdge.enable(this);
        if (getBridge() != null) limitTextSize(getBridge().getWebView().getSettings());
        if (getBridge() != null && !getBridge().isMinimumWebViewInstalled()) askForNewerWebView();
    }

    /**
     * The system spares a process that has measured behind other apps. It would go on holding the processor awake and
     * the probes connected, which then show themselves to nobody, not even to this app when it is opened again.
     */
    @Override
    public void onDestroy() {
        super.onDestroy();
        unregisterReceiver(endedLinks);
        open--;
        if (!isFinishing() || open > 0) return;
        stopService(new Intent(this, AndroidForegroundService.class));
        new Handler(Looper.getMainLooper()).postDelayed(() -> {
            if (open == 0) Process.killProcess(Process.myPid());
        }, LAST_WRITES);
    }

    /** The web view follows the phone's text size, which goes up to 200 %: there, numbers would be cut. */
    private void limitTextSize(WebSettings settings) {
        settings.setTextZoom(Math.max(100, Math.min(settings.getTextZoom(), 150)));
    }

    /** In an older one the page stays blank, or fails in the middle of a test. */
    private void askForNewerWebView() {
        new AlertDialog.Builder(this)
            .setTitle("Update Needed")
            .setMessage("Open the Play Store, update \"Android System WebView\" and \"Chrome\", then start Zelvora again.")
            .setPositiveButton("OK", null)
            .show();
    }
}
