import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { FileOpener } from '@capacitor-community/file-opener'
import { openLink } from './apps'
import { isNative } from './device'

/** Downloads a document under the file name in its URL and returns its path. A browser keeps the URL. */
export async function downloadDocument(url: string) {
  if (!isNative) return url
  const name = decodeURIComponent(new URL(url).pathname).split('/').pop()!
  const { uri: path } = await Filesystem.getUri({ directory: Directory.Cache, path: name })
  await FileTransfer.downloadFile({ url, path })
  return path
}

/** Opens a document in the app for its file type. A browser opens a tab. */
export const openDocument = (path: string) => (isNative ? FileOpener.open({ filePath: path }) : openLink(path))
