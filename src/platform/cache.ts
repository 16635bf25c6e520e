/** Files that the app can do without: pictures that were shared, packages of new versions, what the web view keeps. */
import { Directory, Filesystem } from '@capacitor/filesystem'

const directory = Directory.Cache

/** Its size in bytes. */
export async function cacheSize(path = ''): Promise<number> {
  const { files } = await Filesystem.readdir({ path, directory })
  const sizes = files.map((file) => (file.type === 'file' ? file.size : cacheSize(`${path}/${file.name}`)))
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/** What is in use stays. */
export async function clearCache() {
  const { files } = await Filesystem.readdir({ path: '', directory })
  await Promise.allSettled(
    files.map(({ name: path, type }) =>
      type === 'file'
        ? Filesystem.deleteFile({ path, directory })
        : Filesystem.rmdir({ path, directory, recursive: true }),
    ),
  )
}
