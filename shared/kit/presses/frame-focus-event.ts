/**
 * Sent by the window layer on the page's document when something in one of its frames gets the keyboard. The engine shows a field
 * that gets it, and scrolls the page for that when it draws next.
 */
export const FRAME_FOCUS_EVENT = 'orvek-frame-focus'
