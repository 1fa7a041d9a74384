// What a framed page and the page around it say to each other. The target is always "*", since a framed page has no
// origin that could be named; each side looks at the window that a message comes from instead.

export const FRAME_SIZE = 'orvek:frame:size'
export const FRAME_CANVAS = 'orvek:frame:canvas'
export const FRAME_SCHEME = 'orvek:frame:scheme'
export const FRAME_OPEN_FOREIGN = 'orvek:frame:open-foreign'
/** A link inside an inline frame leads to a place that only the page around it can scroll to. */
export const FRAME_REVEAL = 'orvek:frame:reveal'
/** The page in the frame goes, perhaps to make room for another one. */
export const FRAME_LEFT = 'orvek:frame:left'

/** A framed page asks by which campaign the person came. Only pages that know it answer. */
export const FIRST_TOUCH_ASK = 'orvek:first-touch:ask'
export const FIRST_TOUCH = 'orvek:first-touch'
/** The page wanted something from a site that it may not reach. */
export const FRAME_BLOCKED = 'orvek:frame:blocked'

export type ColorScheme = 'light' | 'dark'

export type FrameMessage =
  | { readonly type: typeof FRAME_SIZE | typeof FRAME_CANVAS; readonly nonce: string; readonly height: number }
  | { readonly type: typeof FRAME_SCHEME; readonly scheme: ColorScheme }
  | { readonly type: typeof FRAME_OPEN_FOREIGN; readonly url: string }
  | { readonly type: typeof FRAME_REVEAL; readonly top: number }
  | { readonly type: typeof FRAME_LEFT }
  | { readonly type: typeof FRAME_BLOCKED; readonly site: string }

/** What any framed page tells and asks, whoever frames it. */
export type FramedPageMessage =
  | { readonly type: 'orvek-html-page:height'; readonly height: number }
  | {
      readonly type: 'orvek-html-page:error'
      readonly kind: 'error' | 'rejection'
      readonly message: string
      readonly source: string
      readonly line: number
      readonly column: number
    }
  | { readonly type: typeof FIRST_TOUCH_ASK }
  | { readonly type: typeof FIRST_TOUCH; readonly host: string; readonly tags: Readonly<Record<string, unknown>> }
