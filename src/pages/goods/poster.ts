/** A poster of goods with a QR code that opens them, to be shared with customers. */
import { showToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { sharePicture } from '@/platform/share'
import { request } from '@/service/api'
import { withTimeout } from '@/service/http'
import { decodePicture } from '@/service/pictures'
import { noPicture } from '@/shell/icons'
import { userInfo } from '@/store/user'
import { shareRunning } from '@/utils/timing'
import type { GoodsRow } from './goods'

type PosterGoods = Pick<GoodsRow, 'goodsId' | 'goodsName' | 'goodsUnit' | 'salePrice' | 'saleNum' | 'imageUrl'>

/** Loads an image as data: a canvas with images of other hosts can't be exported. Returns undefined if that fails. */
const loadImage = (link: string) =>
  withTimeout(fetch(link).then((response) => response.blob()))
    .then(decodePicture)
    .catch(() => undefined)

/** The placeholder in grey, with a margin. */
const noPictureDrawing = noPicture.replace('currentColor', '#9ba6b6').replace('0 0 256 256', '-128 -128 512 512')
const noPictureLink = `data:image/svg+xml,${encodeURIComponent(noPictureDrawing)}`

async function loadPictures({ goodsId, imageUrl }: PosterGoods) {
  const { companyId, dock: isDock, id: searchUserId } = userInfo()
  const code = await loadImage(
    await request('getGoodsUrlQrcode', { companyId, isDock, searchUserId, goodsId, packId: 0 }),
  )
  return { code, picture: code && (await loadImage(imageUrl || noPictureLink)) }
}

/** All positions are relative to the width of the phone's screen. */
function draw(goods: PosterGoods, code: HTMLImageElement, picture: HTMLImageElement) {
  const width = screen.width
  const canvas = document.createElement('canvas')
  canvas.width = 0.9 * width * devicePixelRatio
  canvas.height = 1.5 * width * devicePixelRatio
  const context = canvas.getContext('2d')!
  context.scale(devicePixelRatio, devicePixelRatio)
  context.fillStyle = '#fff'
  context.fillRect(0, 0, 0.9 * width, 1.5 * width)

  const texts: [text: string, x: number, y: number, size: number, colour: string][] = [
    [goods.goodsName, 0.03 * width, 1.255 * width - 95, 17, '#353535'],
    [`单位:${goods.goodsUnit ?? ''}`, 0.03 * width, 1.33 * width - 95, 13, '#b2b2b2'],
    ['￥', 0.03 * width, 1.43 * width - 95, 16, '#eb2f2f'],
    [String(goods.salePrice ?? ''), 0.07 * width, 1.43 * width - 95, 24, '#eb2f2f'],
    [`已售${goods.saleNum ?? 0}件`, 0.03 * width, 1.55 * width - 95, 13, '#b2b2b2'],
    ['长按识别小程序查看商品', 0.23 * width, 1.52 * width - 22, 13, '#b2b2b2'],
  ]
  for (const [text, x, y, size, colour] of texts) {
    context.font = `${size}px sans-serif`
    context.fillStyle = colour
    context.fillText(text, x, y)
  }
  context.fillStyle = '#e6e6e6'
  context.fillRect(0, 1.6 * width - 105.5, 0.9 * width, 1)
  context.drawImage(code, 0.63 * width, 1.3 * width - 95, 0.24 * width, 0.24 * width)
  context.drawImage(picture, 0, 0, 0.9 * width, 0.9 * width)
  return new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!)))
}

/** Draws the poster and opens the system's share sheet with it. */
export const sharePoster = shareRunning(async (goods: PosterGoods) => {
  const { code, picture } = await whileLoading('生成中,请稍后...', loadPictures(goods))
  if (!code) return
  if (!picture) return showToast('分享图片生成失败！')
  await sharePicture(await draw(goods, code, picture), `${goods.goodsId}.png`)
})
