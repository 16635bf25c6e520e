import { AppLauncher } from '@capacitor/app-launcher'

/** Opens another app of the phone, or a page, by its link. */
export const openLink = (url: string) => AppLauncher.openUrl({ url })

export const dial = (phone: string) => openLink(`tel:${phone.replace(/[^\d+*#,;-]/g, '')}`)
