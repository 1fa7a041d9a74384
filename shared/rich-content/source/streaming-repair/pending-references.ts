import { isInCode, isInFence, lastLineStart, type RepairHandler } from './places'
import { rewriteFullReferenceLinks } from './tails'

const DEFINITION = /^ {0,3}\[([^\]]+)\]:/
const DEFINITIONS = new RegExp(DEFINITION, 'gm')

export const pendingReferenceDefinition: RepairHandler = {
  name: 'orvek-pending-reference-definition',
  priority: 5,
  handle(text) {
    const start = lastLineStart(text)
    return DEFINITION.test(text.slice(start)) && !isInFence(text, start) ? text.slice(0, start) : text
  },
}

const FOOTNOTE = /\[\^([^\]\s]+)\](?!:)/g

const normalised = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase()

function definedIn(text: string): ReadonlySet<string> {
  const labels = [...text.matchAll(DEFINITIONS)].filter(({ index }) => !isInFence(text, index))
  return new Set(labels.map(([, label = '']) => normalised(label)))
}

/**
 * Links by name mostly come before their addresses, and notes after all else. Until then a link shows as its words, and the
 * number of a note not at all.
 */
export const pendingReferenceUses: RepairHandler = {
  name: 'orvek-pending-reference-uses',
  priority: 6,
  handle(text) {
    if (!text.includes('][') && !text.includes('[^')) return text
    const defined = definedIn(text)
    const linked = rewriteFullReferenceLinks(text, ({ whole, bang, label, reference, start }) => {
      if (defined.has(normalised(reference)) || isInCode(text, start)) return whole
      return bang ? '' : label
    })
    return linked.replace(FOOTNOTE, (whole, id: string, at: number) =>
      defined.has(normalised(`^${id}`)) || isInCode(linked, at) ? whole : '',
    )
  },
}
