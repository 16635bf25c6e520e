import { type Mode, userInfo } from '@/store/user'
import { post, type ServiceReply } from './request'

/** The service can't take a picture, or hasn't kept it. The user reads why. */
export class PictureRefusal extends Error {}

/** So many bytes the service takes. */
const most = 2097152

const uploads = { dock: '/zq/goods/uploadGoodsImg', alone: '/zq/goodsInfoAlone/uploadGoodsImgAlone' }

/** A picture as a canvas takes it. */
export async function decodePicture(file: Blob) {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src))
  return picture
}

/** A share of the width and the height, under a name that tells the copy from the picture itself. */
async function shrink(file: File, share: number, quality: number) {
  const picture = await decodePicture(file)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.naturalWidth * share)
  canvas.height = Math.round(picture.naturalHeight * share)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, file.type, quality))
  return new File([small!], file.name.replace(/\.(png|jpg)/i, '2222$&'), { type: small!.type })
}

/** Sends a picture to the service, which gives its link. `typeName` tells it what the picture is for. */
export async function uploadPicture(picture: File, mode: Mode, typeName?: string) {
  const file = picture.size > 1048576 ? await shrink(picture, 0.4, 0.1) : picture
  if (file.size > most) throw new PictureRefusal('上传图片不能超过10M')
  return send(file, mode, typeName)
}

/** The same for what has to stay legible, such as a stamp on a delivery note. */
export async function uploadProof(picture: File) {
  const file = picture.size > most ? await shrink(picture, 0.6, 0.7) : picture
  if (file.size > most) throw new PictureRefusal('上传图片不能超过2M')
  return send(file, 'alone')
}

async function send(file: File, mode: Mode, typeName = '商品'): Promise<string> {
  const form = new FormData()
  form.append('file', file)
  form.append('companyId', userInfo().companyId)
  form.append('typeName', typeName)
  const { status, msg, data } = (await post(uploads[mode], form)) as ServiceReply
  if (status !== 200) throw new Error(msg)
  if (!data) throw new PictureRefusal('上传图片失败！')
  return data
}
