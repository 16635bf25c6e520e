import { type PrintJob, receiptOf } from '@/trade/documents/receipt'
import { expect, test } from './app.ts'

/** The printed text, without control codes. */
const paper = (bytes: Uint8Array) => {
  const commands = /\p{Cc}@|\p{Cc}[aE!]\p{Cc}/gu
  return new TextDecoder('gbk').decode(bytes).replace(commands, '').trimEnd()
}

const goods = {
  goodsName: '五常稻花香大米 10kg',
  barcode: '6901234567892',
  goodsPrice: 128.6,
  goodsNum: '2袋',
  subAmt: 257.2,
}
const order = {
  type: 1,
  userName: '鲜又多生活超市',
  sheetNo: 'XS2025051800326',
  orderTime: '2025-05-18 09:32:17',
  totalNum: 2,
  totalAmt: 275.2,
  remark: '送后门',
  orderDetail: [goods, { goodsName: '竹筷', barcode: '', goodsPrice: 9, goodsNum: '2包', subAmt: 18 }],
} satisfies PrintJob
const rule = '-'.repeat(32)
const receipt = `订货单

客户名称 :鲜又多生活超市
订单号：XS2025051800326
下单日期：2025-05-18 09:32:17
${rule}
商品名称  单价   数量   小计金额
${rule}
五常稻花香大米 10kg(6901234567892)
        128.6   2袋   257.2

竹筷()
        9   2包   18
${rule}
合计数量：2
合计金额：275.2
备注： 送后门
${rule}`

test('each kind of document has its receipt; control characters are removed', () => {
  expect(paper(receiptOf(order))).toBe(receipt)

  const beginnings: [object, string][] = [
    [{ isAlone: true }, '配送单\n\n客户名称 :鲜又多'],
    [{ type: 3, isAlone: true }, '批发单\n\n客户名称 :鲜又多'],
    [{ type: 4 }, '退货单\n\n客户名称 :鲜又多'],
    [{ type: 5 }, '采购单\n\n供应商:鲜又多'],
    [{ userName: '鲜\x1b@又\n多' }, '订货单\n\n客户名称 :鲜@又多'],
    [{ userName: undefined }, '订货单\n\n客户名称 :\n订单号：'],
    [{ type: 2, ondutySheetNo: 'B7' }, '批发交班单\n\n班次编号：B7\n当班时间：\n'],
  ]
  for (const [change, beginning] of beginnings) {
    expect(paper(receiptOf({ ...order, ...change } as PrintJob)).slice(0, beginning.length)).toBe(beginning)
  }
  expect(receiptOf({ ...order, type: 6 } as unknown as PrintJob)).toHaveLength(0)
})

/**
 * Simulates Bluetooth with a printer and headphones nearby. Their connections and received data are kept in `received`.
 */
function simulateBluetooth() {
  const received: (string | number[])[] = []
  const device = (id: string, name: string, write: boolean) => {
    const characteristic = {
      uuid: '0000ff02-0000-1000-8000-00805f9b34fb',
      properties: { write },
      getDescriptors: async () => [],
      writeValueWithResponse: async (value: DataView) => received.push([...new Uint8Array(value.buffer ?? value)]),
    }
    const service = {
      uuid: '0000ff00-0000-1000-8000-00805f9b34fb',
      getCharacteristics: async () => [characteristic],
      getCharacteristic: async () => characteristic,
    }
    const gatt = {
      connect: async () => received.push(`connect ${id}`),
      disconnect: () => received.push(`disconnect ${id}`),
      getPrimaryServices: async () => [service],
      getPrimaryService: async () => service,
    }
    return Object.assign(new EventTarget(), { id, name, gatt })
  }
  const devices = [device('E5:01', '耳机', false), device('AA:02', '小票机:A3', true), device('CC:03', '', true)]
  const bluetooth = Object.assign(new EventTarget(), {
    getAvailability: async () => true,
    getDevices: async () => devices,
    requestLEScan: async () => {
      for (const nearby of [...devices, devices[0]]) {
        bluetooth.dispatchEvent(Object.assign(new Event('advertisementreceived'), { device: nearby }))
      }
      return { active: true, stop: () => received.push('stop') }
    },
  })
  Object.defineProperty(navigator, 'bluetooth', { value: bluetooth })
  Object.assign(window, { received })
}

test('a receipt is printed, and the printer is suggested next time', async ({ app }) => {
  const takeReceived = () => app.page.evaluate('received.splice(0)') as Promise<(string | number[])[]>
  await app.context.addInitScript(simulateBluetooth)
  await app.open('/pages/blueToothPrint/blueToothPrint', { orderInfo: JSON.stringify(order) })
  await app.text('耳机').click()
  await app.page.getByText('该设备无法打印').waitFor()
  await app.button('确定').click()
  expect(await app.button('打印').isVisible()).toBe(false)

  await app.text('小票机:A3').click()
  await app.button('打印').click()
  await app.pause()
  await app.button('打印').click()
  await app.page.goBack() // pending jobs are printed first
  await app.page.waitForFunction(`received.at(-1) === 'disconnect AA:02'`)
  const events = await takeReceived()
  expect(events.filter((event) => typeof event === 'string')).toEqual([
    'stop',
    'connect E5:01',
    'disconnect E5:01',
    'connect AA:02',
    'disconnect AA:02',
  ])
  const slices = events.filter((event) => typeof event !== 'string')
  expect(Math.max(...slices.map((slice) => slice.length))).toBe(20)
  expect(paper(Uint8Array.from(slices.flat()))).toBe(`${receipt}\n\n\n\n${receipt}`)

  await app.page.goto(`${app.host}/#/pages/blueToothPrint/blueToothPrint`)
  await app.text('小票机：A3').click()
  await app.page.waitForFunction(`received.includes('connect AA:02')`)
})
