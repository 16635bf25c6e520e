import { Media } from '@capacitor-community/media'
import { isAndroid, isNative } from './device'
import { dataUrlOf, download } from './files'

/** Android only lets apps save pictures to an album of their own. Returns its id and creates it if necessary. */
async function getAppAlbum() {
  const name = 'Velmora'
  const identifier = `${(await Media.getAlbumsPath()).path}/${name}`
  const { albums } = await Media.getAlbums()
  if (!albums.some((album) => album.identifier === identifier)) await Media.createAlbum({ name })
  return identifier
}

/** Saves a picture to the photo album. In a browser it is downloaded. */
export async function savePicture(picture: Blob, name: string) {
  if (!isNative) return download(picture, name)
  await Media.savePhoto({ path: await dataUrlOf(picture), ...(isAndroid && { albumIdentifier: await getAppAlbum() }) })
}
