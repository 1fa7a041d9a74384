/**
 * Turns a card's named size into CSS. A table gives each size a width, a height and a least height
 * for both orientations, and sizeStyle combines one entry with a width rule and a height rule. The
 * pixels become rem, so the card grows with the text, and heights are capped by the room its
 * surface leaves.
 */
export type PeekSize = 'xs' | 'sm' | 'md' | 'lg' | 'xl'
export type PeekOrientation = 'portrait' | 'landscape'

/** In pixels at the usual text size; a card grows with the text. */
interface PeekCardSize {
  readonly width: number
  readonly height: number
  readonly minHeight: number
}

const box = (width: number, height: number, minHeight: number): PeekCardSize => ({ width, height, minHeight })

export const PEEK_CARD_SIZES: Readonly<Record<PeekSize, Readonly<Record<PeekOrientation, PeekCardSize>>>> = {
  xs: { portrait: box(240, 300, 200), landscape: box(360, 200, 160) },
  sm: { portrait: box(280, 360, 240), landscape: box(440, 260, 200) },
  md: { portrait: box(340, 420, 280), landscape: box(520, 320, 240) },
  lg: { portrait: box(400, 520, 340), landscape: box(640, 400, 300) },
  xl: { portrait: box(480, 620, 400), landscape: box(760, 480, 360) },
}

/** The height that a floating surface leaves for its card. */
export const PEEK_ROOM_VAR = '--orvek-peek-room'

export const PIXELS_PER_REM = 16
const FORM_WIDTH_PX = 448

export type PeekWidthRule = 'size' | 'fill' | 'form'
export type PeekHeightRule = 'fit' | 'content' | 'fixed'

/**
 * For example, 340 pixels become 21.25rem.
 */
const rem = (pixels: number) => `${pixels / PIXELS_PER_REM}rem`
/**
 * Where no surface sets the variable, the viewport's height is the cap.
 */
const withinRoom = (pixels: number) => `min(${rem(pixels)}, var(${PEEK_ROOM_VAR}, 100dvh))`

/**
 * "fixed" sets the height outright, "fit" keeps it between the least and the full height, and
 * "content" drops the lower bound. A medium portrait card under "fit" thus runs from 17.5rem to
 * 26.25rem, room permitting.
 */
export function sizeStyle(size: PeekCardSize, width: PeekWidthRule, height: PeekHeightRule) {
  return {
    ...(width === 'fill'
      ? { width: '100%', maxWidth: '100%' }
      : { width: rem(width === 'form' ? FORM_WIDTH_PX : size.width), maxWidth: 'calc(100vw - 16px)' }),
    ...(height === 'fixed'
      ? { height: withinRoom(size.height) }
      : {
          maxHeight: withinRoom(size.height),
          minHeight: height === 'content' ? undefined : withinRoom(size.minHeight),
        }),
  }
}
