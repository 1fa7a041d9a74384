import type { ComponentProps, MouseEvent } from 'react'

const TAKES_FOCUS = 'textarea, input, [contenteditable]:not([contenteditable=false]), [data-press-takes-focus]'

function keepFocusInText(event: MouseEvent): void {
  if (!(event.target as Element).closest(TAKES_FOCUS)) event.preventDefault()
}

/** What lies around a text: a press there leaves the keyboard in the text. */
export function FocusKeeper(props: ComponentProps<'div'> & { [name: `data-${string}`]: unknown }) {
  // biome-ignore lint/a11y/noStaticElementInteractions: nothing is pressed here; the buttons in it are.
  return <div {...props} onMouseDown={keepFocusInText} />
}
