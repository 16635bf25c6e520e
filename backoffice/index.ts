/**
 * The stand-in for the hosted service: it answers the app's requests from sample data in memory.
 * It serves `npm start` and the tests, and never ships with the app.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { type ApiName, serverice } from '../src/utils/serverice.ts'
import { answers } from './answers.ts'
import { mapServices } from './map.ts'
import { createModel, type Model } from './model.ts'
import { createAlbum } from './pictures.ts'
import { drawQrCode } from './qrCode.ts'
import { type Answer, loosely, type Params, Refuse } from './reply.ts'

const names = new Map(Object.entries(serverice).map(([name, path]) => [path as string, name as ApiName]))

/** The service's page in the storage-location map. */
const storageLocations =
  '<!doctype html><meta charset="utf-8"><h1></h1><script>document.querySelector("h1").textContent = "库位地图 " + location.hash</script>'

/** Puts "list[0][id]" where it belongs. */
function readForm(pairs: Iterable<[string, FormDataEntryValue]>) {
  const params: Params = {}
  for (const [name, value] of pairs) {
    const keys = name.split(/\]?\[|\]/).filter(Boolean)
    const last = keys.pop()!
    let place = params
    keys.forEach((key, depth) => {
      place[key] ??= /^\d+$/.test(keys[depth + 1] ?? last) ? [] : {}
      place = place[key]
    })
    place[last] = value
  }
  return params
}

async function readBody(request: IncomingMessage): Promise<Params> {
  const type = request.headers['content-type'] ?? ''
  const body = new Response(Readable.toWeb(request) as ReadableStream, { headers: { 'content-type': type } })
  if (type.includes('json')) return (await body.json()) as Params
  return readForm((await body.formData()).entries())
}

export function createBackOffice() {
  const model: Model = createModel()
  const pictures = createAlbum()
  const requests: { name: ApiName; params: Params; headers: IncomingMessage['headers'] }[] = []
  const replaced = new Map<ApiName, Answer>()

  async function replyTo(name: ApiName, params: Params) {
    const usual = answers[name]
    const answer = replaced.get(name) ?? usual
    if (!answer) return { status: 404, msg: `演示后台没有此接口：${name}` }
    try {
      const data = await answer(params, model, () => usual?.(params, model, () => undefined))
      return { status: 200, msg: '操作成功', data: data ?? null }
    } catch (refusal) {
      if (refusal instanceof Refuse) return { status: refusal.status, msg: refusal.message, data: refusal.data }
      console.error(name, refusal)
      return { status: 500, msg: '' }
    }
  }

  return {
    model,
    /** Every request, in the order of arrival. */
    requests,
    /** Gives an API another answer, which may wait, refuse, or never come. Without one the usual answer returns. */
    reply(name: ApiName, answer?: Answer) {
      if (answer) replaced.set(name, answer)
      else replaced.delete(name)
    },
    async answer(request: IncomingMessage, response: ServerResponse, next: () => void) {
      const [path, query] = request.url!.split('?')
      if (mapServices[path]) return response.end(JSON.stringify(mapServices[path](new URLSearchParams(query))))
      if (await pictures(path, request, response)) return
      if (path.startsWith('/export/')) {
        response.setHeader('content-type', 'text/plain;charset=UTF-8')
        return response.end(model.exported)
      }
      if (path === '/zqScreen/') return response.end(storageLocations)
      if (path === '/zq/wzfPay/creatRrCode') {
        const [, link] = request.url!.split('contents=')
        response.setHeader('content-type', 'image/svg+xml')
        return response.end(await drawQrCode(decodeURIComponent(link).replace(/~/g, '&')))
      }
      const name = names.get(path)
      if (request.method !== 'POST' || !name) return next()
      const params = await readBody(request)
      requests.push({ name, params, headers: request.headers })
      const reply = await replyTo(name, { ...params, interceptSysUserId: request.headers.interceptsysuserid })
      response.setHeader('content-type', 'application/json;charset=UTF-8')
      response.end(JSON.stringify(reply, loosely))
    },
  }
}
