import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { isNative } from './device'
import { dataUrlOf, download } from './files'

/** Opens the share sheet of the phone for a picture. In a browser it is downloaded. */
export async function sharePicture(picture: Blob, name: string) {
  if (!isNative) return download(picture, name)
  const { uri } = await Filesystem.writeFile({
    directory: Directory.Cache,
    path: name,
    data: await dataUrlOf(picture),
  })
  await Share.share({ files: [uri] }).catch((error) => {
    if (error.message !== 'Share canceled') throw error
  })
}
