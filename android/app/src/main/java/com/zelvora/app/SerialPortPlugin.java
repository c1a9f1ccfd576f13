package com.zelvora.app;

import android.annotation.SuppressLint;
import android.bluetooth.BluetoothManager;
import android.bluetooth.BluetoothSocket;
import android.util.Base64;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.IOException;
import java.io.InputStreamReader;
import java.io.Reader;
import java.nio.charset.StandardCharsets;
import java.util.UUID;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/**
 * Classic Bluetooth with one paired device at a time. All plugins share one thread, so whatever waits for the device
 * has its own.
 */
@CapacitorPlugin(name = "SerialPort")
public class SerialPortPlugin extends Plugin {

    private static final UUID SERIAL_PORT = UUID.fromString("00001101-0000-1000-8000-00805F9B34FB");

    private final ExecutorService writer = Executors.newSingleThreadExecutor();
    private volatile BluetoothSocket socket;

    /** Calls back with nothing once the link stands, then with each text that arrives, and last with an error. */
    @SuppressLint("MissingPermission") // The page has asked for it to list the paired devices.
    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void open(PluginCall call) {
        release();
        try {
            BluetoothSocket link = getContext()
                .getSystemService(BluetoothManager.class)
                .getAdapter()
                .getRemoteDevice(call.getString("address"))
                .createRfcommSocketToServiceRecord(SERIAL_PORT);
            socket = link;
            call.setKeepAlive(true);
            new Thread(() -> follow(link, call)).start();
        } catch (IOException | RuntimeException error) {
            call.reject(error.toString());
        }
    }

    /** Takes Base64. */
    @PluginMethod
    public void write(PluginCall call) {
        BluetoothSocket link = socket;
        writer.execute(() -> {
            try {
                link.getOutputStream().write(Base64.decode(call.getString("text"), Base64.DEFAULT));
                call.resolve();
            } catch (IOException | RuntimeException error) {
                call.reject(error.toString());
            }
        });
    }

    @PluginMethod
    public void close(PluginCall call) {
        release();
        call.resolve();
    }

    @Override
    protected void handleOnDestroy() {
        release();
        writer.shutdown();
    }

    @SuppressLint("MissingPermission")
    private void follow(BluetoothSocket link, PluginCall call) {
        String end = "The device ended the link";
        try (link) {
            link.connect();
            call.resolve();
            Reader reader = new InputStreamReader(link.getInputStream(), StandardCharsets.UTF_8);
            char[] part = new char[1024];
            for (int length; (length = reader.read(part)) >= 0; ) {
                call.resolve(new JSObject().put("text", new String(part, 0, length)));
            }
        } catch (IOException | RuntimeException error) {
            end = error.toString();
        }
        call.setKeepAlive(false);
        call.reject(end);
    }

    private void release() {
        if (socket == null) return;
        try {
            socket.close();
        } catch (IOException error) {
            // It is gone already.
        }
        socket = null;
    }
}
