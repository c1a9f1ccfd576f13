package com.zelvora.app;

import android.content.Intent;
import android.net.Uri;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Opens another app whose scheme the web view takes for no address, such as one with an underscore. */
@CapacitorPlugin(name = "OtherApps")
public class OtherAppsPlugin extends Plugin {

    @PluginMethod
    public void open(PluginCall call) {
        Uri address = Uri.parse(call.getString("address", ""));
        try {
            getActivity().startActivity(new Intent(Intent.ACTION_VIEW, address));
            call.resolve();
        } catch (RuntimeException error) {
            // None is there, or it may not be opened from outside.
            call.reject("No app opens this address");
        }
    }
}
