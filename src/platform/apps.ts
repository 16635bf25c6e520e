import { AppLauncher } from '@capacitor/app-launcher'

/** Opens a web page, or another app by its URL scheme. */
export const openLink = (url: string) => AppLauncher.openUrl({ url })

export const dial = (phone: string) => openLink(`tel:${phone.replace(/[^\d+*#,;-]/g, '')}`)
