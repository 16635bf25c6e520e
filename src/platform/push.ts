import { App } from '@capacitor/app'
import { PushNotifications } from '@capacitor/push-notifications'
import { whenFree } from '@/shell/cover'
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

let registered: Promise<string> | undefined

/** What the push service knows this installation by, empty where push is off. The phones' services have no app key. */
export async function pushClient() {
  if (!isOn) return { clientId: '', appId: '', appKey: '' }
  registered ??= register().catch((error) => {
    registered = undefined
    throw error
  })
  return { clientId: await registered, appId: (await App.getInfo()).id, appKey: '' }
}

let clicked: (() => void) | undefined

/** Runs when the user taps a notification, in place of what was to run before. */
export function onNotificationClick(run: () => void) {
  if (isOn && !clicked)
    PushNotifications.addListener('pushNotificationActionPerformed', () => whenFree(() => clicked?.()))
  clicked = run
}
