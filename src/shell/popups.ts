import { Popup } from 'vant'

// The system's back key closes a popup before it closes the screen below.
Object.assign(Popup.props, { closeOnPopstate: { type: Boolean, default: true } })

/** Whether a going back now is for an open popup, which then closes itself. One that fades away is closed. */
export const closesPopup = () =>
  [...document.querySelectorAll('.van-overlay:not(.van-fade-leave-active)')].some(
    (overlay) => overlay.getClientRects().length && !overlay.closest('.covered'),
  )
