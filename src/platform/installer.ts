import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { FileOpener } from '@capacitor-community/file-opener'

/** Downloads a new version of the app and returns the path of the file. */
export async function downloadPackage(url: string, onProgress: (percent: number) => void) {
  const { uri: path } = await Filesystem.getUri({ directory: Directory.Cache, path: 'update.apk' })
  const listener = await FileTransfer.addListener('progress', ({ bytes, contentLength }) =>
    onProgress(contentLength ? Math.floor((bytes / contentLength) * 100) : 0),
  )
  try {
    await FileTransfer.downloadFile({ url, path, progress: true })
    return path
  } finally {
    void listener.remove()
  }
}

/** Only HTTPS protects the download: Android would also install a package with another app id. */
export const installPackage = (filePath: string) =>
  FileOpener.open({ filePath, contentType: 'application/vnd.android.package-archive' })
