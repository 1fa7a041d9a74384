// How quick hands and eyes are, and how steady.

/** The two halves of a double press come within this time. */
export const DOUBLE_PRESS_MS = 400

/** A finger does not come down twice on the same point, nor does a hand that trembles. */
export const DOUBLE_PRESS_PX = 12

/** Nobody sees sooner that something else has come under the pointer, and holds back the press. */
export const SEEN_AFTER_MS = 400

/** Longer than between the presses of a fast hand. Whoever has paused for so long means the next one for what is there. */
export const CALM_MS = 500

/** Nobody writes or presses on for longer without having seen where it goes. */
export const BLIND_MS = 1000

/** For so long what a page does may come of a press in it, also when it asks its server first. The engine says the same. */
export const PRESS_LASTS_MS = 5000
