export interface Clipboard {
  /** Rejects when the device does not allow it. */
  write(text: string): Promise<void>;
}

/** The plugin loads with the first copy. */
export const deviceClipboard: Clipboard = {
  write: async (text) => {
    const { Clipboard: plugin } = await import('@capacitor/clipboard');
    await plugin.write({ string: text });
  },
};
