/** A receipt printer over Bluetooth. */
import { BleClient } from '@capacitor-community/bluetooth-le'
import { createTurns } from '@/shell/turns'

export interface Printer {
  id: string
  name: string
}

let opened: Promise<void> | undefined

/** Asks for the phone's Bluetooth and says whether it can be used. */
export async function openBluetooth(): Promise<'on' | 'off' | 'denied' | 'unsupported'> {
  opened ??= BleClient.initialize({ androidNeverForLocation: true }) // a second time would part an iPhone from its printer
  try {
    await opened
  } catch (error) {
    opened = undefined
    const { message } = error as Error
    if (/denied/i.test(message)) return 'denied'
    return /radio/i.test(message) ? 'off' : 'unsupported'
  }
  return (await BleClient.isEnabled()) ? 'on' : 'off'
}

/** Runs once when the user switches Bluetooth on. */
export const whenBluetoothIsOn = (run: () => void) =>
  BleClient.startEnabledNotifications((on) => {
    if (!on) return
    stopWaiting()
    run()
  })
export const stopWaiting = () => BleClient.stopEnabledNotifications()

/** Reports every named device nearby, again and again, until the search is stopped. */
export const findPrinters = (found: (printer: Printer) => void) =>
  BleClient.requestLEScan({ allowDuplicates: true }, ({ device, localName }) => {
    const name = device.name || localName
    if (name) found({ id: device.deviceId, name })
  })
export const stopFinding = () => BleClient.stopLEScan()

/** Connecting, printing and parting wait for each other, so that no receipt is cut short or mixed with another. */
const inTurn = createTurns()

export async function connectPrinter(id: string) {
  try {
    await inTurn(async () => {
      await BleClient.getDevices([id]) // a phone knows a printer of an earlier day only after this
      await BleClient.connect(id)
    })
  } catch (error) {
    throw new Error(/timeout/i.test((error as Error).message) ? '连接蓝牙超时，请稍候重试！' : '连接蓝牙失败！')
  }
}
export const disconnectPrinter = (id: string) => inTurn(() => BleClient.disconnect(id))

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** Looks for where a connected printer takes its data, and returns what sends it there: 20 bytes every 20 ms, which any printer keeps up with. */
export async function findWriter(id: string) {
  for (const service of await BleClient.getServices(id)) {
    const target = service.characteristics.find(({ properties }) => properties.write || properties.writeWithoutResponse)
    if (!target) continue
    const way = target.properties.write ? 'write' : 'writeWithoutResponse'
    return (bytes: Uint8Array) =>
      inTurn(async () => {
        for (let start = 0; start < bytes.length; start += 20) {
          const slice = bytes.slice(start, start + 20)
          await BleClient[way](id, service.uuid, target.uuid, new DataView(slice.buffer))
          await pause(20)
        }
      })
  }
}
