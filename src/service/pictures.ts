import { type Mode, userInfo } from '@/store/user'
import { post, type ServiceReply } from './http'

/** The picture is too large, or the service hasn't stored it. The message is for the user. */
export class UploadError extends Error {}

/** The largest file that the service accepts, in bytes. */
const maxSize = 2097152

const uploads = { dock: '/zq/goods/uploadGoodsImg', alone: '/zq/goodsInfoAlone/uploadGoodsImgAlone' }

/** Loads a picture so that a canvas can draw it. */
export async function decodePicture(file: Blob) {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src))
  return picture
}

/** Scales the width and height of a picture. The copy gets a different name. */
async function shrink(file: File, scale: number, quality: number) {
  const picture = await decodePicture(file)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.naturalWidth * scale)
  canvas.height = Math.round(picture.naturalHeight * scale)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, file.type, quality))
  return new File([small!], file.name.replace(/\.(png|jpg)/i, '2222$&'), { type: small!.type })
}

/** Uploads a picture and returns its URL. `typeName` tells the service what the picture is for. */
export async function uploadPicture(picture: File, mode: Mode, typeName?: string) {
  const file = picture.size > 1048576 ? await shrink(picture, 0.4, 0.1) : picture
  if (file.size > maxSize) throw new UploadError('上传图片不能超过10M')
  return send(file, mode, typeName)
}

/** Like `uploadPicture`, for pictures that have to stay legible, such as a stamp on a delivery note. */
export async function uploadProof(picture: File) {
  const file = picture.size > maxSize ? await shrink(picture, 0.6, 0.7) : picture
  if (file.size > maxSize) throw new UploadError('上传图片不能超过2M')
  return send(file, 'alone')
}

async function send(file: File, mode: Mode, typeName = '商品'): Promise<string> {
  const form = new FormData()
  form.append('file', file)
  form.append('companyId', userInfo().companyId)
  form.append('typeName', typeName)
  const { status, msg, data } = (await post(uploads[mode], form)) as ServiceReply
  if (status !== 200) throw new Error(msg)
  if (!data) throw new UploadError('上传图片失败！')
  return data
}
