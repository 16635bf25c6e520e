/** Receipt printers with Bluetooth. */

import { BleClient } from '@capacitor-community/bluetooth-le'
import { createQueue } from '@/shell/queue'
import { delay } from '@/utils/timing'

export interface Printer {
  id: string
  name: string
}

let initialized: Promise<void> | undefined

/** Requests access to Bluetooth and returns its state. */
export async function openBluetooth(): Promise<'on' | 'off' | 'denied' | 'unsupported'> {
  initialized ??= BleClient.initialize({ androidNeverForLocation: true }) // a second call disconnects the printer on iOS
  try {
    await initialized
  } catch (error) {
    initialized = undefined
    const { message } = error as Error
    if (/denied/i.test(message)) return 'denied'
    return /radio/i.test(message) ? 'off' : 'unsupported'
  }
  return (await BleClient.isEnabled()) ? 'on' : 'off'
}

/** Runs `handler` once, when the user switches Bluetooth on. */
export const whenBluetoothIsOn = (handler: () => void) =>
  BleClient.startEnabledNotifications((isOn) => {
    if (!isOn) return
    stopNotifications()
    handler()
  })
export const stopNotifications = () => BleClient.stopEnabledNotifications()

/** Calls `onFound` for every named device nearby, also repeatedly for the same one, until `stopFinding` is called. */
export const findPrinters = (onFound: (printer: Printer) => void) =>
  BleClient.requestLEScan({ allowDuplicates: true }, ({ device, localName }) => {
    const name = device.name || localName
    if (name) onFound({ id: device.deviceId, name })
  })
export const stopFinding = () => BleClient.stopLEScan()

/** Connecting, printing and disconnecting run one after the other, so that receipts are complete and never mixed. */
const inTurn = createQueue()

export async function connectPrinter(id: string) {
  try {
    await inTurn(async () => {
      await BleClient.getDevices([id]) // required for printers that were found before the app was restarted
      await BleClient.connect(id)
    })
  } catch (error) {
    throw new Error(/timeout/i.test((error as Error).message) ? '连接蓝牙超时，请稍候重试！' : '连接蓝牙失败！')
  }
}
export const disconnectPrinter = (id: string) => inTurn(() => BleClient.disconnect(id))

/** Returns a function that sends data to a connected printer: 20 bytes every 20 ms, slow enough for all printers. */
export async function findWriter(id: string) {
  for (const service of await BleClient.getServices(id)) {
    const target = service.characteristics.find(({ properties }) => properties.write || properties.writeWithoutResponse)
    if (!target) continue
    const method = target.properties.write ? 'write' : 'writeWithoutResponse'
    return (bytes: Uint8Array) =>
      inTurn(async () => {
        for (let start = 0; start < bytes.length; start += 20) {
          const slice = bytes.slice(start, start + 20)
          await BleClient[method](id, service.uuid, target.uuid, new DataView(slice.buffer))
          await delay(20)
        }
      })
  }
}
