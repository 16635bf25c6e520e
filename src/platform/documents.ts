import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { FileOpener } from '@capacitor-community/file-opener'
import { openLink } from './apps'
import { isNative } from './device'

/** Brings a document to the phone, under the name that its link gives it, and returns where it lies. */
export async function downloadDocument(url: string) {
  if (!isNative) return url
  const name = decodeURIComponent(new URL(url).pathname).split('/').pop()!
  const { uri: path } = await Filesystem.getUri({ directory: Directory.Cache, path: name })
  await FileTransfer.downloadFile({ url, path })
  return path
}

/** Shows it in the app that the phone has for such documents; a browser, in a tab. */
export const openDocument = (path: string) => (isNative ? FileOpener.open({ filePath: path }) : openLink(path))
