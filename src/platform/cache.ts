/** The cache directory: shared pictures, downloaded updates, and the cache of the web view. */
import { Directory, Filesystem } from '@capacitor/filesystem'

const directory = Directory.Cache

/** Size in bytes. */
export async function cacheSize(path = ''): Promise<number> {
  const { files } = await Filesystem.readdir({ path, directory })
  const sizes = files.map((file) => (file.type === 'file' ? file.size : cacheSize(`${path}/${file.name}`)))
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/** Deletes all files that aren't in use. */
export async function clearCache() {
  const { files } = await Filesystem.readdir({ path: '', directory })
  await Promise.all(
    files.map(({ name: path, type }) =>
      (type === 'file'
        ? Filesystem.deleteFile({ path, directory })
        : Filesystem.rmdir({ path, directory, recursive: true })
      ).catch(() => {}),
    ),
  )
}
