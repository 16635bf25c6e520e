import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { FileOpener } from '@capacitor-community/file-opener'

/** Brings a new version of the app to the phone and returns where it lies. */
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

/** The system installs only what is signed with the certificate of the running app. */
export const installPackage = (filePath: string) =>
  FileOpener.open({ filePath, contentType: 'application/vnd.android.package-archive' })
