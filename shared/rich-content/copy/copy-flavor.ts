import { readSessionKnob } from '@quendal/auth/session-knob'

/** How rich content is written to the clipboard. */
export type CopyFlavor = 'markdown' | 'text' | 'formatted'

export const COPY_FLAVOR_LABELS: Readonly<Record<CopyFlavor, string>> = {
  markdown: 'Copy as Markdown',
  text: 'Copy content',
  formatted: 'Copy formatted',
}
export const COPY_FOR_AI_LABEL = 'Copy for AI'

/** What the person has chosen to copy unless they say otherwise. */
export function defaultCopyFlavor(): CopyFlavor {
  const chosen = readSessionKnob({ feature: 'copy', key: 'default_flavor' })
  return chosen === 'text' || chosen === 'formatted' ? chosen : 'markdown'
}

export const copyFlavorLabel = (prefix = 'Copy', flavor = defaultCopyFlavor()): string =>
  `${prefix}: ${COPY_FLAVOR_LABELS[flavor]}`
