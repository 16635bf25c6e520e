import { Media } from '@capacitor-community/media'
import { isAndroid, isNative } from './device'
import { dataUrlOf, download } from './files'

/** Android keeps what an app saves in an album of the app's own. */
async function ownAlbum() {
  const name = 'Velmora'
  const identifier = `${(await Media.getAlbumsPath()).path}/${name}`
  const { albums } = await Media.getAlbums()
  if (!albums.some((album) => album.identifier === identifier)) await Media.createAlbum({ name })
  return identifier
}

/** Saves a picture to the photo album; a browser downloads it. */
export async function savePicture(picture: Blob, name: string) {
  if (!isNative) return download(picture, name)
  await Media.savePhoto({ path: await dataUrlOf(picture), ...(isAndroid && { albumIdentifier: await ownAlbum() }) })
}
