/** What pages tell the desktop process without wanting an answer. */
export interface Tells {
  /** Ctrl+J or Cmd+J was typed on a company's page. */
  'shortcut:chat': []
}

interface KeyCombination {
  readonly key: string
  readonly control: boolean
  readonly meta: boolean
  readonly shift: boolean
  readonly alt: boolean
}

/** Ctrl+J or Cmd+J, also with Caps Lock on. The desktop process and the screens bridge both watch for it. */
export function isChatKey({ key, control, meta, shift, alt }: KeyCombination): boolean {
  return (control || meta) && !shift && !alt && key.toLowerCase() === 'j'
}
