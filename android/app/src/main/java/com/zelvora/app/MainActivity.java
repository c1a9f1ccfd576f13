package com.zelvora.app;

import android.app.AlertDialog;
import android.content.Intent;
import android.os.Bundle;
import android.webkit.WebSettings;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        // When the system brings back an app that it had ended, it hands over the link that once opened it again:
        // the results in it would go into whatever project is active now.
        boolean fromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (savedInstanceState != null || fromHistory) setIntent(new Intent(Intent.ACTION_MAIN));
        registerPlugin(OtherAppsPlugin.class);
        registerPlugin(SerialPortPlugin.class);
        super.onCreate(savedInstanceState);
        EdgeToEdge.enable(this);
        if (getBridge() != null) limitTextSize(getBridge().getWebView().getSettings());
        if (getBridge() != null && !getBridge().isMinimumWebViewInstalled()) askForNewerWebView();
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
