import { type Mode, userInfo } from '@/store/user'
import { post, type ServiceReply } from './request'

/** The service can't take a picture, or hasn't kept it. The user reads why. */
export class PictureRefusal extends Error {}

const uploads = { dock: '/zq/goods/uploadGoodsImg', alone: '/zq/goodsInfoAlone/uploadGoodsImgAlone' }

/** A picture as a canvas takes it. */
export async function decodePicture(file: Blob) {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src))
  return picture
}

/** Two fifths of the width and the height, under a name that tells the copy from the picture itself. */
async function shrink(file: File) {
  const picture = await decodePicture(file)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.naturalWidth * 0.4)
  canvas.height = Math.round(picture.naturalHeight * 0.4)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, file.type, 0.1))
  return new File([small!], file.name.replace(/\.(png|jpg)/i, '2222$&'), { type: small!.type })
}

/** Sends a picture to the service, which gives its link. `typeName` tells it what the picture is for. */
export async function uploadPicture(picture: File, mode: Mode, typeName = '商品'): Promise<string> {
  const file = picture.size > 1048576 ? await shrink(picture) : picture
  if (file.size > 2097152) throw new PictureRefusal('上传图片不能超过10M')
  const form = new FormData()
  form.append('file', file)
  form.append('companyId', userInfo().companyId)
  form.append('typeName', typeName)
  const { status, msg, data } = (await post(uploads[mode], form)) as ServiceReply
  if (status !== 200) throw new Error(msg)
  if (!data) throw new PictureRefusal('上传图片失败！')
  return data
}
