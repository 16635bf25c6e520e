import { Haptics } from '@capacitor/haptics'
import { isNative } from './device'

/** A single short tap. */
export const vibrate = () => void (isNative && Haptics.impact())
