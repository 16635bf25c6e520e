import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'

const uploads = ['/zq/goods/uploadGoodsImg', '/zq/goodsInfoAlone/uploadGoodsImgAlone']
const folder = '/pictures/'

const sign = '?sign=a%2Bb'

/** Stores uploaded pictures and serves them at the returned address, but only with its unchanged signature. */
export function createAlbum() {
  const pictures: File[] = []
  return async (path: string, request: IncomingMessage, response: ServerResponse) => {
    const isSigned = request.url!.replace('&w=240&h=240', '').endsWith(sign)
    const picture = path.startsWith(folder) && isSigned && pictures[Number(path.slice(folder.length))]
    if (picture) {
      response.setHeader('content-type', picture.type)
      response.end(Buffer.from(await picture.arrayBuffer()))
    } else if (uploads.includes(path)) {
      const headers = { 'content-type': request.headers['content-type']! }
      const form = await new Response(Readable.toWeb(request) as ReadableStream, { headers }).formData()
      const data = `http://${request.headers.host}${folder}${pictures.push(form.get('file') as File) - 1}${sign}`
      response.end(JSON.stringify({ status: 200, msg: '上传成功', data }))
    } else return false
    return true
  }
}
