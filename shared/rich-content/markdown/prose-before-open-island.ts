import { KIND_KEY } from '@quendal/rich-content/kind-key'

// Blanks may match in one place only, or a line of many marks would be tried in endlessly many ways.
const FENCE_OPENER = /^[ \t]*(?:(?:>|[-*+][ \t]|\d{1,9}[.)][ \t])[ \t]*)*(?:`{3,}|~{3,})/m
const KIND = new RegExp(`"${KIND_KEY}"\\s*:`)
const KIND_START = `{"${KIND_KEY}"`

/** Where the value begins that the text holds or is about to. */
function kindStart(text: string): number {
  const key = text.search(KIND)
  if (key !== -1) return text.lastIndexOf('{', key)
  const brace = text.lastIndexOf('{')
  const isShort = brace !== -1 && text.length - brace <= 1000
  return isShort && KIND_START.startsWith(text.slice(brace).replace(/\s+/g, '')) ? brace : -1
}

/** What of an arriving text is prose for sure: all before its first code or value of some kind. */
export function proseBeforeOpenIsland(text: string): string {
  const cuts = [text.search(FENCE_OPENER), kindStart(text)].filter((at) => at !== -1)
  return text.slice(0, Math.min(text.length, ...cuts))
}
