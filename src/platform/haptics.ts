import { Haptics } from '@capacitor/haptics'
import { isNative } from './device'

/** One short knock that the finger feels. */
export const vibrate = () => void (isNative && Haptics.impact())
