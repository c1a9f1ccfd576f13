/** How a web view names the files of the phone. */
const FILE_MARK = '/_capacitor_file_';

/** A picture of the app in the device's viewer, which can share it. */
export async function openPicture(address: string): Promise<void> {
  const { FileOpener } = await import('@capacitor-community/file-opener');
  const filePath = `file://${decodeURIComponent(address.slice(address.indexOf(FILE_MARK) + FILE_MARK.length))}`;
  await FileOpener.open({ filePath, contentType: 'image/jpeg' });
}
