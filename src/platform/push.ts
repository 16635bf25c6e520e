import { App } from '@capacitor/app'
import { PushNotifications } from '@capacitor/push-notifications'
import { whenUnlocked } from '@/shell/overlays'
import { isNative } from './device'

const isOn = isNative && import.meta.env.VITE_PUSH === 'on'

async function register(): Promise<string> {
  await PushNotifications.requestPermissions()
  return new Promise((resolve, reject) => {
    PushNotifications.addListener('registration', ({ value }) => resolve(value))
    PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error)))
    PushNotifications.register().catch(reject)
  })
}

let registration: Promise<string> | undefined

/** Identifies this installation for push messages. Empty if push is off. The phones' services have no `appKey`. */
export async function pushClient() {
  if (!isOn) return { clientId: '', appId: '', appKey: '' }
  registration ??= register().catch((error) => {
    registration = undefined
    throw error
  })
  return { clientId: await registration, appId: (await App.getInfo()).id, appKey: '' }
}

let clickHandler: (() => void) | undefined

/** Sets the handler for taps on notifications. It replaces an earlier one. */
export function onNotificationClick(handler: () => void) {
  if (isOn && !clickHandler)
    PushNotifications.addListener('pushNotificationActionPerformed', () => whenUnlocked(() => clickHandler?.()))
  clickHandler = handler
}
