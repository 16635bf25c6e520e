/** The app's version, as the update check sends it and the user reads it. */
export const version = 'v1.1.70'
