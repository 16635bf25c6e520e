import { PushNotifications } from '@capacitor/push-notifications'
import { isNative } from './device'

const isOn = isNative && import.meta.env.VITE_PUSH === 'on'

/** What the push service knows this device by; empty where push is off. */
export async function pushClient(): Promise<{ clientId: string }> {
  if (!isOn) return { clientId: '' }
  return new Promise((resolve, reject) => {
    PushNotifications.addListener('registration', ({ value }) => resolve({ clientId: value }))
    PushNotifications.addListener('registrationError', reject)
    PushNotifications.requestPermissions().then(() => PushNotifications.register(), reject)
  })
}

/** Runs when the user taps a notification. */
export function onNotificationClick(run: () => void) {
  if (isOn) PushNotifications.addListener('pushNotificationActionPerformed', run)
}
