interface KeyFacts {
  readonly isComposing?: boolean
  readonly keyCode?: number
}

/** The key code of whatever an input method handles. */
const IME_KEY_CODE = 229

/**
 * Whether the key (of a DOM or a React event) belongs to an input method, and so is never Enter, Escape, Tab or
 * an arrow. WebKit reports the key that ends a composition after the composition's end; only its code gives it away.
 */
export function isImeKey(event: KeyFacts & { readonly nativeEvent?: KeyFacts }): boolean {
  const { isComposing, keyCode } = event.nativeEvent ?? event
  return isComposing === true || keyCode === IME_KEY_CODE
}

/**
 * Whether an `input` event leaves a text that its composition's end has yet to settle. Before a composition begins, WebKit
 * deletes what is selected.
 */
export const isComposedInput = (event: { readonly isComposing?: boolean; readonly inputType?: string }): boolean =>
  event.isComposing === true || event.inputType === 'deleteByComposition'

/** Of a DOM event. WebKitGTK knows Tab by its name only without Shift; React mends that for its own events. */
export const isTabKey = ({ key, code }: { readonly key: string; readonly code: string }): boolean =>
  key === 'Tab' || (key === 'Unidentified' && code === 'Tab')
