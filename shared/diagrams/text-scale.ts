export const USUAL_TEXT_PX = 16

/** How much larger the person has set all text. */
export const textScale = (): number =>
  typeof document === 'undefined'
    ? 1
    : Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / USUAL_TEXT_PX || 1
