/** What is typed counts once its field is left. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()

/** The same for a number only: who is writing a text goes on with it. */
export const leaveNumber = () => (document.activeElement as HTMLElement | null)?.inputMode === 'decimal' && leaveField()
