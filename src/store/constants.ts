import { version as number } from '../../package.json'

/** The app's version, as the update check sends it and the user reads it. */
export const version = `v${number}`
