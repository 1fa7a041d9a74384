/**
 * Sent by the window layer on a frame in which the person has just pressed something. A page can't see that by itself, and
 * what the frame says is its author's word. A page that sends it on its document finds out whether it is told: then the
 * event is cancelled.
 */
export const FRAME_PRESS_EVENT = 'orvek-frame-press'
