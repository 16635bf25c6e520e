/**
 * Stand-in for the hosted service: answers the app's requests from sample data in memory. Used by `npm start` and the
 * tests, never part of the app.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { type ApiName, endpoints } from '../src/service/endpoints.ts'
import { answers } from './answers.ts'
import { mapServices } from './map.ts'
import { createModel, type Model } from './model.ts'
import { createAlbum } from './pictures.ts'
import { drawQrCode } from './qrCode.ts'
import { type Answer, ErrorReply, type Params, toServiceValue } from './reply.ts'

const apiNames = new Map(Object.entries(endpoints).map(([name, path]) => [path as string, name as ApiName]))

/** The service's web page with the map of storage locations. */
const locationMapPage =
  '<!doctype html><meta charset="utf-8"><h1></h1><script>document.querySelector("h1").textContent = "库位地图 " + location.hash</script>'

/** Converts names such as "list[0][id]" to nested objects. */
function parseForm(pairs: Iterable<[string, FormDataEntryValue]>) {
  const params: Params = {}
  for (const [name, value] of pairs) {
    const keys = name.split(/\]?\[|\]/).filter(Boolean)
    const last = keys.pop()!
    let target = params
    keys.forEach((key, depth) => {
      target[key] ??= /^\d+$/.test(keys[depth + 1] ?? last) ? [] : {}
      target = target[key]
    })
    target[last] = value
  }
  return params
}

async function readBody(request: IncomingMessage): Promise<Params> {
  const type = request.headers['content-type'] ?? ''
  const body = new Response(Readable.toWeb(request) as ReadableStream, { headers: { 'content-type': type } })
  if (type.includes('json')) return (await body.json()) as Params
  return parseForm((await body.formData()).entries())
}

export function createBackOffice() {
  const model: Model = createModel()
  const pictures = createAlbum()
  const requests: { name: ApiName; params: Params; headers: IncomingMessage['headers'] }[] = []
  const overrides = new Map<ApiName, Answer>()

  async function replyTo(name: ApiName, params: Params) {
    const defaultAnswer = answers[name]
    const answer = overrides.get(name) ?? defaultAnswer
    if (!answer) return { status: 404, msg: `演示后台没有此接口：${name}` }
    try {
      const data = await answer(params, model, () => defaultAnswer?.(params, model, () => undefined))
      return { status: 200, msg: '操作成功', data: data ?? null }
    } catch (error) {
      if (error instanceof ErrorReply) return { status: error.status, msg: error.message, data: error.data }
      console.error(name, error)
      return { status: 500, msg: '' }
    }
  }

  async function answer(request: IncomingMessage, response: ServerResponse, next: () => void) {
    const [path, query] = request.url!.split('?')
    if (mapServices[path]) return response.end(JSON.stringify(mapServices[path](new URLSearchParams(query))))
    if (await pictures(path, request, response)) return
    if (path.startsWith('/export/')) {
      response.setHeader('content-type', 'text/plain;charset=UTF-8')
      return response.end(model.exported)
    }
    if (path === '/zqScreen/') return response.end(locationMapPage)
    if (path === '/zq/wzfPay/creatRrCode') {
      const [, link] = request.url!.split('contents=')
      response.setHeader('content-type', 'image/svg+xml')
      return response.end(await drawQrCode(decodeURIComponent(link).replace(/~/g, '&')))
    }
    const name = apiNames.get(path)
    if (request.method !== 'POST' || !name) return next()
    const params = await readBody(request)
    requests.push({ name, params, headers: request.headers })
    const reply = await replyTo(name, { ...params, interceptSysUserId: request.headers.interceptsysuserid })
    response.setHeader('content-type', 'application/json;charset=UTF-8')
    response.end(JSON.stringify(reply, toServiceValue))
  }

  return {
    model,
    /** All requests, in the order of arrival. */
    requests,
    /** Replaces the answer of an API; it may wait, throw or never resolve. Without `answer`, restores the default. */
    reply(name: ApiName, answer?: Answer) {
      if (answer) overrides.set(name, answer)
      else overrides.delete(name)
    },
    /** Ignores requests that the browser cancels while it sends them. */
    answer: (...exchange: Parameters<typeof answer>) =>
      answer(...exchange).catch((error) => {
        if (exchange[0].complete) throw error
      }),
  }
}
